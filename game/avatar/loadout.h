#pragma once
// What a character wears, wields and rides, as far as there are pictures of it.
#include <set>
#include <vector>

#include "game/avatar/item_policy.h"
#include "game/net/inventory.h"
#include "game/net/mount_state.h"

namespace game {

inline constexpr std::string_view no_item = "none", wings = "white_levitation_wings", hover_cycle = "futuristic_cycle";

enum class Mobility : std::uint8_t { ground, flight, cycle };

struct Loadout {
    std::vector<std::string> armor;  // the kinds of its pieces, in order
    std::string weapon{no_item}, back{no_item};
    Mobility mobility = Mobility::ground;
    friend bool operator==(const Loadout&, const Loadout&) = default;
};

struct ResolvedLoadout {
    bool supported = true;
    Loadout loadout;
    std::string reason;  // why not, or what can't be shown
};

struct ArmorSet {
    std::string name;
    std::int64_t mask = 0;
};

// Turns what the server says into a loadout.
class LoadoutResolver {
public:
    LoadoutResolver(const ItemPolicy& items, std::set<std::string, std::less<>> weapons, std::vector<ArmorSet> sets,
                    const engine::Package& package);

    // Whatever has no pictures is left out and named in the reason.
    ResolvedLoadout resolve_inventory(std::int64_t mask, std::string_view weapon) const;
    ResolvedLoadout resolve_saved(const Inventory& inventory) const;
    ResolvedLoadout resolve_peer(std::int64_t mask, std::string_view weapon,
                                 const std::vector<std::string>& formal_kinds, const MountState& mount) const;

    std::vector<std::string> pieces_of(std::int64_t mask) const;
    std::vector<std::string> pieces_of(std::string_view set) const;  // none of a set that isn't known
    std::vector<std::string> body_of(const Loadout& loadout) const;  // the pieces that nobody takes off: skin and hair

protected:
    struct CatalogEntry {
        std::string slot;
        std::int64_t bit = 0;
    };
    struct Equipped {
        std::int64_t mask = 0;
        std::string weapon, mount;
        std::vector<std::string> others;  // without a bit
        bool riding = false;
    };
    engine::Result<Equipped> equipped(const Inventory& inventory) const;
    static bool ride(Loadout& loadout, std::string_view mount);  // false: it has no pictures

    const ItemPolicy& items_;
    std::set<std::string, std::less<>> weapons_;
    std::vector<ArmorSet> sets_;                                // the first that fits counts
    std::map<std::string, CatalogEntry, std::less<>> catalog_;  // of all item kinds
};

}  // namespace game
