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
    virtual void forget_news() {}                                             // everybody has heard

    // For one game: all rows; what has changed since it last heard; the rows about those who come and go. The last two
    // are added to what is there.
    virtual Bytes rows_for(const Viewer&) const { return {}; }
    virtual void news_for(const Viewer&, RowGroup&) const {}
    virtual void rows_about(const Passage&, const Viewer&, RowGroup&) const {}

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
        const auto found = slots_.find(key);
        return found != slots_.end() && found->second.now ? &found->second.now->row : nullptr;
    }

    // In place of the row with the same key, if there is one.
    void put(Row row) {
        WireWriter wire, own;
        row.write(wire);
        if constexpr (two_faced) row.write_for_owner(own);
        const auto at = slot(row.key());
        const std::optional<Stored>& now = at->second.now;
        if (now && now->wire == wire.written() && now->own_wire == own.written()) return;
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
        const bool changed = ended_ < news_.size();
        for (; ended_ < news_.size(); ++ended_) {
            Past& past = news_[ended_];
            Slot& slot = past.at->second;
            past.until = slot.since = number;
            if (!past.stored || !slot.now || past.stored->wire != slot.now->wire) slot.same_since = number;
        }
        return changed;
    }

    void undo() override {
        for (; news_.size() > ended_; news_.pop_back()) {
            Past& past = news_.back();
            past.at->second.now = std::move(past.stored);
            past.at->second.since = past.since;
            if (past.since == 0) forget(past.at);
        }
    }

    void forget_news() override {
        for (const Past& past : news_) {
            const Slot& slot = past.at->second;
            if (!slot.now && slot.since == past.until) forget(past.at);
        }
        news_.clear();
        ended_ = 0;
    }

    Bytes rows_for(const Viewer& viewer) const override {
        Bytes out;
        for (const auto& [key, slot] : slots_) {
            if (!viewer.sees(slot.about())) continue;
            const ByteView row = face(slot.now, viewer);
            out.insert(out.end(), row.begin(), row.end());
        }
        return out;
    }

    void news_for(const Viewer& viewer, RowGroup& rows) const override {
        for (const Past& past : news_) {
            if (!viewer.sees(past.about) || viewer.heard < past.since || viewer.heard >= past.until) continue;
            const Slot& slot = past.at->second;
            if (slot.same_since <= viewer.heard && !owns(slot, viewer)) continue;
            const ByteView was = face(past.stored, viewer), is = face(slot.now, viewer);
            if (!was.empty()) rows.deletes.push_back(was);
            if (!is.empty()) rows.inserts.push_back(is);
        }
    }

    void rows_about(const Passage& passage, const Viewer& viewer, RowGroup& rows) const override {
        const auto add_each = [&](const std::vector<BeingRef>& beings, std::vector<ByteView>& out) {
            for (const BeingRef& being : beings)
                if (being->number < about_.size() && about_[being->number] && about_[being->number]->now)
                    out.push_back(face(about_[being->number]->now, viewer));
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
        std::size_t about = nobody;
        std::optional<Stored> stored;        // nothing: there was no such row
        std::uint64_t since = 0, until = 0;  // the transactions that began and ended it
    };
    static constexpr std::uint64_t under_way = std::numeric_limits<std::uint64_t>::max();

    static bool has_row(const std::pair<const Key, Slot>& at) { return at.second.now.has_value(); }
    static bool owns(const Slot& slot, const Viewer& viewer) {
        if constexpr (two_faced) return slot.now && slot.now->row.owner() == viewer.actor;
        return false;
    }

    // Empty where the viewer may not see it.
    static ByteView face(const std::optional<Stored>& stored, const Viewer& viewer) {
        if (!stored) return {};
        if constexpr (private_rows) {
            const std::string& owner = stored->row.owner();
            if (two_faced && owner == viewer.actor) return stored->own_wire;
            if (!two_faced && !owner.empty() && owner != viewer.actor) return {};
        }
        return stored->wire;
    }

    typename Slots::iterator slot(const Key& key) {
        const auto [at, is_new] = slots_.try_emplace(key);
        if constexpr (std::is_same_v<Key, std::string>)
            if (is_new && crowd_) {
                const std::size_t about = (at->second.being = crowd_->being(key))->number;
                if (about_.size() <= about) about_.resize(about + 1);
                about_[about] = &at->second;
            }
        return at;
    }

    void forget(typename Slots::iterator at) {
        if (at->second.being) about_[at->second.about()] = nullptr;
        slots_.erase(at);
    }

    // Takes what is there, unless the transaction has changed it before.
    void remember(typename Slots::iterator at) {
        Slot& slot = at->second;
        if (slot.since == under_way) return;
        news_.push_back({at, slot.about(), std::move(slot.now), std::exchange(slot.since, under_way), under_way});
    }

    Crowd* crowd_;
    Slots slots_;
    std::vector<const Slot*> about_;  // by the numbers of the crowd's beings
    std::vector<Past> news_;          // how rows were, since everybody heard
    std::size_t ended_ = 0;           // of these, by transactions that have ended
};

}  // namespace local_world
