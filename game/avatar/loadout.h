#pragma once
// What a character wears, wields and rides, as far as there are pictures of it.
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "engine/files/files.h"
#include "game/movement/mount_state.h"
#include "game/net/inventory.h"

namespace game {

inline constexpr std::string_view none = "none", wings = "white_levitation_wings", hover_cycle = "futuristic_cycle";

struct Loadout {
    std::string armor{none};  // "none", a named set, or "pieces:" and kinds with "," between
    std::string weapon{none}, back{none};
    std::string mobility = "ground";  // "flight", "cycle"
    friend bool operator==(const Loadout&, const Loadout&) = default;
};

struct ResolvedLoadout {
    bool supported = true;
    Loadout loadout;
    std::string reason;  // why not, or what can't be shown
};

struct ItemPin {
    std::string path, sha256;
    std::size_t raw_bytes = 0;
};
// A piece that can be worn: fitted to every family of movements.
struct ItemKind {
    std::int64_t bit = 0;  // in armour masks; 0: none stands for it
    std::string slot;
    std::map<std::string, ItemPin, std::less<>> packages, occlusion;  // by family
};
struct ItemPolicy {
    std::size_t max_pieces = 0;
    std::int64_t max_decoded_bytes = 0;  // of the pages of one facing
    std::map<std::string, ItemKind, std::less<>> items;

    static engine::Result<ItemPolicy> load(const engine::Package& package);
};

// Turns what the server says into a loadout. Whatever has no pictures is left out and named in the reason.
class LoadoutResolver {
public:
    LoadoutResolver(const ItemPolicy& items, std::set<std::string, std::less<>> weapons,
                    const engine::Package& package);

    ResolvedLoadout resolve_inventory(std::int64_t mask, std::string_view weapon) const;
    ResolvedLoadout resolve_saved(const Inventory& inventory) const;
    ResolvedLoadout resolve_peer(std::int64_t mask, std::string_view weapon,
                                 const std::vector<std::string>& formal_kinds, const MountState& mount) const;

private:
    struct CatalogEntry {
        std::string slot;
        std::int64_t bit = 0;
    };
    const ItemPolicy& items_;
    std::set<std::string, std::less<>> weapons_;
    std::map<std::string, CatalogEntry, std::less<>> catalog_;  // of all item kinds
};

}  // namespace game
