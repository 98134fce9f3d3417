#pragma once
// Loadouts for figures that have pictures of whole sets only: exactly what is worn, or a refusal.
#include "game/avatar/loadout.h"

namespace reserve {

class WholeSets : public game::LoadoutResolver {
public:
    using LoadoutResolver::LoadoutResolver;
    game::ResolvedLoadout exact_inventory(std::int64_t mask, std::string_view weapon) const;
    game::ResolvedLoadout exact_saved(const game::Inventory& inventory) const;
};

}  // namespace reserve
