#pragma once
// Tables of the world. A table keeps each row with its bytes on the wire, and how rows were since everybody last heard:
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
    virtual void forget_news(std::uint64_t /*heard*/) {}                      // everybody knows that transaction

    // For one game: all rows; what has changed since it last heard; the rows about those who come and go. The last two
    // are added to what is there.
    virtual Bytes rows_for(const Viewer&) const { return {}; }
    virtual void news_for(const Viewer&, RowGroup&) const {}
    virtual void rows_about(const Passage&, const Viewer&, RowGroup&) const {}

private:
    std::string_view name_;
};

// Row: has key(), write(WireWriter&) and, where rows are private, owner(). A row with write_for_owner(WireWriter&) is
// seen by everyone, and by its owner in that other form. With a crowd, each row is about one of its beings: the owner
// of a private one, else whom the key names. Only games near that being hear of it, and only they are asked.
template <class Row>
class Table final : public AnyTable {
    static constexpr bool private_rows = requires(const Row& row) { row.owner(); };
    static constexpr bool two_faced = requires(const Row& row, WireWriter& out) { row.write_for_owner(out); };
    static constexpr bool secret = private_rows && !two_faced;  // nobody else hears of them

public:
    using Key = std::decay_t<decltype(std::declval<const Row&>().key())>;
    explicit Table(std::string_view name, Crowd* crowd = nullptr) : AnyTable(name), crowd_(crowd) {}

    const Row* find(const Key& key) const {
        const auto found = slots_.find(key);
        return found != slots_.end() && found->second.now ? &found->second.now->row : nullptr;
    }

    // In place of the row with the same key, if there is one.
    void put(Row row) {
        WireWriter wire, own;
        row.write(wire);
        if constexpr (two_faced) row.write_for_owner(own);
        const auto at = slot(row);
        const std::optional<Stored>& now = at->second.now;
        if (now && have_one_owner(now->row, row) && now->wire == wire.written() && now->own_wire == own.written())
            return;
        remember(at);
        at->second.now = Stored{std::move(row), wire.take(), own.take()};
    }

    void erase(const Key& key) {
        const auto found = slots_.find(key);
        if (found == slots_.end() || !found->second.now) return;
        remember(found);
        found->second.now.reset();
    }

    std::size_t size() const { return static_cast<std::size_t>(std::ranges::count_if(slots_, has_row)); }
    const Row& first() const { return std::ranges::find_if(slots_, has_row)->second.now->row; }
    template <class Visit>
    void each(Visit visit) const {
        for (const auto& [key, slot] : slots_)
            if (slot.now) visit(slot.now->row);
    }
    template <class Visit>
    void each_being(Visit visit) const {  // of the crowd
        for (const auto& [key, slot] : slots_)
            if (slot.now) visit(slot.being, slot.now->row);
    }

    bool end_transaction(std::uint64_t number) override {
        for (const std::size_t about : under_way_) {
            std::vector<Past>& news = subjects_[about].news;
            for (auto past = news.rbegin(); past != news.rend() && past->until == not_yet; ++past) {
                Slot& slot = past->at->second;
                past->until = slot.since = number;
                if (!past->stored || !slot.now || !have_one_owner(past->stored->row, slot.now->row) ||
                    past->stored->wire != slot.now->wire)
                    slot.same_since = number;
            }
        }
        const bool changed = !under_way_.empty();
        under_way_.clear();
        return changed;
    }

    void undo() override {
        for (; !under_way_.empty(); under_way_.pop_back()) {
            std::vector<Past>& news = subjects_[under_way_.back()].news;
            Past& past = news.back();
            past.at->second.now = std::move(past.stored);
            past.at->second.since = past.since;
            if (past.since == 0) forget(past.at);
            news.pop_back();
        }
    }

    void forget_news(std::uint64_t heard) override {
        std::erase_if(changed_, [&](std::size_t about) {
            std::vector<Past>& news = subjects_[about].news;
            auto past = news.begin();
            for (; past != news.end() && past->until <= heard; ++past) {
                const Slot& slot = past->at->second;
                if (!slot.now && slot.since == past->until) forget(past->at);
            }
            news.erase(news.begin(), past);
            return news.empty();
        });
    }

    Bytes rows_for(const Viewer& viewer) const override {
        Bytes out;
        const auto add = [&](const Slot& slot) {
            const ByteView row = face(slot.now, viewer);
            out.insert(out.end(), row.begin(), row.end());
        };
        if (secret || !crowd_)
            for (const auto& [key, slot] : slots_) add(slot);
        else
            viewer.each_due([&](std::size_t about, std::uint64_t) {
                if (const Slot* slot = slot_about(about)) add(*slot);
            });
        return out;
    }

    void news_for(const Viewer& viewer, RowGroup& rows) const override {
        if (changed_.empty()) return;
        const auto add = [&](std::size_t about, std::uint64_t heard) {
            if (about >= subjects_.size()) return;
            for (const Past& past : subjects_[about].news) {
                if (heard < past.since || heard >= past.until) continue;
                const Slot& slot = past.at->second;
                if (slot.same_since <= heard && !owns(slot, viewer)) continue;
                const ByteView was = face(past.stored, viewer), is = face(slot.now, viewer);
                if (!was.empty()) rows.deletes.push_back(was);
                if (!is.empty()) rows.inserts.push_back(is);
            }
        };
        if (!crowd_)
            add(nobody, viewer.heard);
        else if (secret)
            add(viewer.self->number, viewer.heard);
        else
            viewer.each_due(add);
    }

    void rows_about(const Passage& passage, const Viewer& viewer, RowGroup& rows) const override {
        if (secret || !crowd_) return;
        const auto add_each = [&](const std::vector<Neighbour>& neighbours, std::vector<ByteView>& out) {
            for (const Neighbour& each : neighbours)
                if (const Slot* slot = slot_about(each.number); slot && slot->now)
                    out.push_back(face(slot->now, viewer));
        };
        add_each(passage.come, rows.inserts);
        add_each(passage.gone, rows.deletes);
    }

private:
    struct Stored {
        Row row;
        Bytes wire, own_wire;
    };
    // Where the row with a key is, or was until everybody has heard that it went.
    struct Slot {
        std::optional<Stored> now;
        BeingRef being;  // whom it is about; null for nobody
        // The transactions that made the row as it is, and as others than its owner see it.
        std::uint64_t since = 0, same_since = 0;

        std::size_t about() const { return being ? being->number : nobody; }
    };
    using Slots = std::map<Key, Slot>;
    struct Past {
        typename Slots::iterator at;
        std::uint64_t since = 0, until = 0;  // the transactions that began and ended it
        std::optional<Stored> stored;        // nothing: there was no such row
    };
    static constexpr std::uint64_t not_yet = std::numeric_limits<std::uint64_t>::max();

    struct Subject {             // one of the crowd, or nobody
        Slot* slot = nullptr;    // of its row, where it has but one
        std::vector<Past> news;  // how its rows were, since everybody heard; the oldest first
    };

    static bool has_row(const std::pair<const Key, Slot>& at) { return at.second.now.has_value(); }
    static bool have_one_owner(const Row& a, const Row& b) {
        if constexpr (private_rows) return a.owner() == b.owner();
        return true;
    }
    static bool owns(const Slot& slot, const Viewer& viewer) {
        if constexpr (two_faced) return slot.now && slot.now->row.owner() == viewer.actor;
        return false;
    }

    // Empty where the viewer may not see it.
    static ByteView face(const std::optional<Stored>& stored, const Viewer& viewer) {
        if (!stored) return {};
        if constexpr (private_rows) {
            const bool own = stored->row.owner() == viewer.actor;
            if (two_faced && own) return stored->own_wire;
            if (secret && !own) return {};
        }
        return stored->wire;
    }

    const Slot* slot_about(std::size_t number) const {
        return number < subjects_.size() ? subjects_[number].slot : nullptr;
    }

    typename Slots::iterator slot(const Row& row) {
        const auto [at, is_new] = slots_.try_emplace(row.key());
        if (!is_new) return at;
        if constexpr (secret) {
            if (crowd_) at->second.being = crowd_->being(row.owner());
        } else if constexpr (std::is_same_v<Key, std::string>) {
            if (crowd_) at->second.being = crowd_->being(row.key());
        }
        const std::size_t about = at->second.about();
        if (subjects_.size() <= about) subjects_.resize(about + 1);
        subjects_[about].slot = &at->second;
        return at;
    }

    void forget(typename Slots::iterator at) {
        subjects_[at->second.about()].slot = nullptr;
        slots_.erase(at);
    }

    // Takes what is there, unless the transaction has changed it before.
    void remember(typename Slots::iterator at) {
        Slot& slot = at->second;
        if (slot.since == not_yet) return;
        std::vector<Past>& news = subjects_[slot.about()].news;
        if (news.empty()) changed_.push_back(slot.about());
        news.push_back({at, std::exchange(slot.since, not_yet), not_yet, std::move(slot.now)});
        under_way_.push_back(slot.about());
    }

    Crowd* crowd_;
    Slots slots_;
    std::vector<Subject> subjects_;       // by number
    std::vector<std::size_t> changed_;    // of them: those with news
    std::vector<std::size_t> under_way_;  // and those with changes of this transaction, one after the other
};

}  // namespace local_world
