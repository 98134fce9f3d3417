#pragma once
// Tables of the world. A table keeps each row with its bytes on the wire, and how it was since everybody last heard:
// so each game learns what is new to it, whenever it asks, and a refused call leaves no trace.
#include <algorithm>
#include <limits>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "local_world/crowd.h"
#include "local_world/messages.h"

namespace local_world {

class AnyTable {
public:
    explicit AnyTable(std::string_view name) : name_(name) {}
    AnyTable(const AnyTable&) = delete;
    AnyTable& operator=(const AnyTable&) = delete;
    virtual ~AnyTable() = default;

    std::string_view name() const { return name_; }
    virtual bool end_transaction(std::uint64_t /*number*/) { return false; }  // true: it has changed something
    virtual void undo() {}                                                    // back to the end of the last one
    virtual void forget_news() {}                                             // everybody has heard

    // For one game: all rows; what has changed since it last heard; the rows about those who come and go.
    virtual Bytes rows_for(const Viewer&) const { return {}; }
    virtual RowGroup news_for(const Viewer&) const { return {}; }
    virtual RowGroup rows_about(const Passage&, const Viewer&) const { return {}; }

private:
    std::string_view name_;
};

// Row: has key(), write(WireWriter&) and, where rows are private, owner(). A row with write_for_owner(WireWriter&) is
// seen by everyone, and by its owner in that other form. With a crowd, each row is about one of its beings, whom its
// key names, and only games near it hear.
template <class Row>
class Table final : public AnyTable {
    static constexpr bool private_rows = requires(const Row& row) { row.owner(); };
    static constexpr bool two_faced = requires(const Row& row, WireWriter& out) { row.write_for_owner(out); };

public:
    using Key = std::decay_t<decltype(std::declval<const Row&>().key())>;
    explicit Table(std::string_view name, Crowd* crowd = nullptr) : AnyTable(name), crowd_(crowd) {}

    const Row* find(const Key& key) const {
        const auto found = rows_.find(key);
        return found == rows_.end() ? nullptr : &found->second.row;
    }

    // In place of the row with the same key, if there is one.
    void put(Row row) {
        WireWriter wire, own;
        row.write(wire);
        if constexpr (two_faced) row.write_for_owner(own);
        const Key key = row.key();
        const auto found = rows_.find(key);
        if (found != rows_.end() && found->second.wire == wire.written() && found->second.own_wire == own.written())
            return;
        const BeingRef about = remember(key, found);
        rows_.insert_or_assign(found, key, Stored{std::move(row), wire.take(), own.take(), about});
    }

    void erase(const Key& key) {
        const auto found = rows_.find(key);
        if (found == rows_.end()) return;
        remember(key, found);
        rows_.erase(found);
    }

    std::size_t size() const { return rows_.size(); }
    const Row& first() const { return rows_.begin()->second.row; }
    template <class Visit>
    void each(Visit visit) const {
        for (const auto& [key, stored] : rows_) visit(stored.row);
    }

    bool end_transaction(std::uint64_t number) override {
        for (auto* changed : changed_) {
            changed->second.past.back().until = number;
            look_up(*changed);
        }
        return !std::exchange(changed_, {}).empty();
    }

    void undo() override {
        for (auto* changed : changed_) {
            auto& [key, news] = *changed;
            if (news.past.back().stored)
                rows_.insert_or_assign(key, std::move(*news.past.back().stored));
            else
                rows_.erase(key);
            news.past.pop_back();
            look_up(*changed);
        }
        changed_.clear();
    }

    void forget_news() override {
        news_.clear();
        news_about_.clear();
    }

    Bytes rows_for(const Viewer& viewer) const override {
        Bytes out;
        for (const auto& [key, stored] : rows_) {
            if (!viewer.sees(stored.about)) continue;
            const ByteView row = face(&stored, viewer);
            out.insert(out.end(), row.begin(), row.end());
        }
        return out;
    }

    RowGroup news_for(const Viewer& viewer) const override {
        RowGroup rows;
        if (!crowd_) {
            for (const auto& [key, news] : news_) add_news(news, viewer, rows);
            return rows;
        }
        if (news_.empty()) return rows;
        const std::size_t most = std::min(news_.size(), viewer.near().size());
        rows.inserts.reserve(most);
        rows.deletes.reserve(most);
        for (const BeingRef& being : viewer.near())
            if (being->number < news_about_.size() && news_about_[being->number])
                add_news(*news_about_[being->number], viewer, rows);
        return rows;
    }

    RowGroup rows_about(const Passage& passage, const Viewer& viewer) const override {
        RowGroup rows;
        if constexpr (std::is_same_v<Key, std::string>) {
            const auto add_each = [&](const std::vector<BeingRef>& beings, std::vector<ByteView>& out) {
                for (const BeingRef& being : beings)
                    if (const auto found = rows_.find(being->id); found != rows_.end())
                        out.push_back(face(&found->second, viewer));
            };
            if (crowd_) add_each(passage.come, rows.inserts);
            if (crowd_) add_each(passage.gone, rows.deletes);
        }
        return rows;
    }

private:
    struct Stored {
        Row row;
        Bytes wire, own_wire;
        BeingRef about;
    };
    struct Past {
        std::optional<Stored> stored;  // nothing: there was no such row
        std::uint64_t until = 0;       // the transaction that ended it
        bool same_to_others = false;   // as it is now
    };
    struct News {
        BeingRef about;
        std::vector<Past> past;
        const Stored* now = nullptr;
    };
    static constexpr std::uint64_t under_way = std::numeric_limits<std::uint64_t>::max();

    // Empty where the viewer may not see it.
    static ByteView face(const Stored* stored, const Viewer& viewer) {
        if (!stored) return {};
        if constexpr (private_rows) {
            const std::string& owner = stored->row.owner();
            if (two_faced && owner == viewer.actor) return stored->own_wire;
            if (!two_faced && !owner.empty() && owner != viewer.actor) return {};
        }
        return stored->wire;
    }

    static void add_news(const News& news, const Viewer& viewer, RowGroup& rows) {
        const auto known = std::ranges::find_if(news.past, [&](const Past& past) { return past.until > viewer.heard; });
        if (known == news.past.end()) return;
        const ByteView was = face(known->stored ? &*known->stored : nullptr, viewer), is = face(news.now, viewer);
        if constexpr (two_faced) {  // perhaps only the other face has changed
            const bool to_owner = news.now && is.data() == news.now->own_wire.data();
            if (to_owner ? std::ranges::equal(was, is) : known->same_to_others) return;
        }
        if (!was.empty()) rows.deletes.push_back(was);
        if (!is.empty()) rows.inserts.push_back(is);
    }

    // Takes what is at this place, unless the transaction has changed it before; whom it is about.
    BeingRef remember(const Key& key, typename std::map<Key, Stored>::iterator at) {
        const auto [entry, is_first] = news_.try_emplace(key);
        News& news = entry->second;
        if constexpr (std::is_same_v<Key, std::string>)
            if (is_first && crowd_) {
                news.about = at == rows_.end() ? crowd_->being(key) : at->second.about;
                if (news_about_.size() <= news.about->number) news_about_.resize(news.about->number + 1);
                news_about_[news.about->number] = &news;
            }
        if (!news.past.empty() && news.past.back().until == under_way) return news.about;
        news.past.push_back({at == rows_.end() ? std::nullopt : std::optional(std::move(at->second)), under_way});
        changed_.push_back(&*entry);
        return news.about;
    }

    void look_up(std::pair<const Key, News>& changed) {
        const auto found = rows_.find(changed.first);
        const Stored* now = changed.second.now = found == rows_.end() ? nullptr : &found->second;
        if constexpr (two_faced)
            for (Past& past : changed.second.past)
                past.same_to_others = now && past.stored && past.stored->wire == now->wire;
    }

    Crowd* crowd_;
    std::map<Key, Stored> rows_;
    std::map<Key, News> news_;                          // of the rows that have changed since everybody heard
    std::vector<const News*> news_about_;               // the same by the numbers of the crowd's beings
    std::vector<std::pair<const Key, News>*> changed_;  // by the transaction under way
};

}  // namespace local_world
