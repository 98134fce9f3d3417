#pragma once
// Tables of the world. A table keeps each row with its bytes on the wire and remembers what a transaction did to
// it, so that telling everyone costs what changed and a refused call leaves no trace.
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "local_world/wire.h"

namespace local_world {

// What one transaction did to one table. A row with an owner is nobody else's business, unless it has another face
// for the others.
struct TableChanges {
    struct Rows {
        Bytes inserts, deletes;
    };
    bool events = false;
    Rows everyone;
    std::map<std::string, Rows> owners;  // by actor id: for that actor alone
    std::map<std::string, Rows> others;  // by actor id: for everyone else
};

class AnyTable {
public:
    explicit AnyTable(std::string_view name) : name_(name) {}
    AnyTable(const AnyTable&) = delete;
    AnyTable& operator=(const AnyTable&) = delete;
    virtual ~AnyTable() = default;

    std::string_view name() const { return name_; }
    virtual bool changed() const { return false; }
    virtual TableChanges take_changes() { return {}; }  // and begin the next transaction
    virtual void undo() {}                              // back to the end of the last transaction
    virtual Bytes rows_for(const std::string& /*actor*/) const { return {}; }

private:
    std::string_view name_;
};

// Row: has key(), write(WireWriter&) and, where rows are private, owner(). A row with write_for_owner(WireWriter&) is
// seen by everyone, and by its owner in that other form.
template <class Row>
class Table final : public AnyTable {
    static constexpr bool two_faced = requires(const Row& row, WireWriter& out) { row.write_for_owner(out); };

    template <class R>
    static std::string owner_of(const R& row) {
        if constexpr (requires { row.owner(); }) return row.owner();
        return {};
    }

public:
    using Key = std::decay_t<decltype(std::declval<const Row&>().key())>;
    using AnyTable::AnyTable;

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
        remember(key, found);
        rows_.insert_or_assign(key, Stored{std::move(row), wire.take(), own.take()});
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

    bool changed() const override { return !before_.empty(); }

    TableChanges take_changes() override {
        TableChanges changes;
        const auto add = [&changes](const Stored& stored, Bytes Stored::*face, Bytes TableChanges::Rows::*side) {
            const std::string owner = owner_of(stored.row);
            if (owner.empty() && face == &Stored::own_wire) return;
            TableChanges::Rows& rows = owner.empty()                        ? changes.everyone
                                       : two_faced && face == &Stored::wire ? changes.others[owner]
                                                                            : changes.owners[owner];
            const Bytes& from = stored.*face;
            (rows.*side).insert((rows.*side).end(), from.begin(), from.end());
        };
        const auto compare = [&](const std::optional<Stored>& before, const Stored* now, Bytes Stored::*face) {
            if (before && now && *before.*face == now->*face) return;
            if (before) add(*before, face, &TableChanges::Rows::deletes);
            if (now) add(*now, face, &TableChanges::Rows::inserts);
        };
        for (const auto& [key, before] : before_) {
            const auto found = rows_.find(key);
            const Stored* now = found == rows_.end() ? nullptr : &found->second;
            compare(before, now, &Stored::wire);
            if constexpr (two_faced) compare(before, now, &Stored::own_wire);
        }
        before_.clear();
        return changes;
    }

    void undo() override {
        for (auto& [key, before] : before_) {
            if (before)
                rows_.insert_or_assign(key, std::move(*before));
            else
                rows_.erase(key);
        }
        before_.clear();
    }

    Bytes rows_for(const std::string& actor) const override {
        Bytes out;
        for (const auto& [key, stored] : rows_) {
            const std::string owner = owner_of(stored.row);
            if (!two_faced && !owner.empty() && owner != actor) continue;
            const Bytes& face = two_faced && owner == actor ? stored.own_wire : stored.wire;
            out.insert(out.end(), face.begin(), face.end());
        }
        return out;
    }

private:
    struct Stored {
        Row row;
        Bytes wire, own_wire;
    };
    using Rows = std::map<Key, Stored>;

    void remember(const Key& key, typename Rows::iterator at) {
        if (before_.contains(key)) return;
        before_.emplace(key, at == rows_.end() ? std::nullopt : std::optional<Stored>(at->second));
    }

    Rows rows_;
    std::map<Key, std::optional<Stored>> before_;  // how this transaction found the rows it touched
};

}  // namespace local_world
