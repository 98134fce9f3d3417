/*
 * Answers whether a worn outfit can be shown exactly, and with which loadout. The saved inventory
 * is first reduced to what is equipped, then its armour and weapon go through the same check as a
 * direct request, and back and mount are added last. The first obstacle ends the search with a
 * reason in place of a loadout.
 */
#include "extras/reserve/whole_sets.h"

#include <algorithm>

namespace reserve {

using game::ResolvedLoadout;

namespace {

ResolvedLoadout refused(std::string_view reason) { return {.supported = false, .reason = std::string(reason)}; }

}  // namespace

ResolvedLoadout WholeSets::exact_inventory(std::int64_t mask, std::string_view weapon) const {
    if (weapon.empty()) weapon = game::no_item;
    if (!weapons_.contains(weapon)) return refused("Missing weapon bake coverage; inventory unchanged");
    // The mask must equal that of a whole set; a part of one is refused.
    if (std::none_of(sets_.begin(), sets_.end(), [&](const game::ArmorSet& set) { return set.mask == mask; }))
        return refused("Missing partial armor bake coverage; inventory unchanged");
    return {.loadout = {.armor = pieces_of(mask), .weapon = std::string(weapon)}};
}

ResolvedLoadout WholeSets::exact_saved(const game::Inventory& inventory) const {
    const engine::Result<Equipped> worn = equipped(inventory);
    if (!worn) return refused(worn.error());
    // One item of another kind refuses the whole outfit, and the first such item is named.
    if (!worn->others.empty()) {
        const std::string& kind = worn->others.front();
        return refused((catalog_.contains(kind) ? "Missing sprite adapter for " : "Unknown equipped item: ") + kind);
    }
    ResolvedLoadout resolved = exact_inventory(worn->mask, worn->weapon);
    if (!resolved.supported) return resolved;
    if (worn->mount == game::wings) resolved.loadout.back = worn->mount;
    // The ride is tried on the loadout that already has armour, weapon and back.
    if (worn->riding && !ride(resolved.loadout, worn->mount))
        return refused("Missing attachment or mounted pose coverage");
    return resolved;
}

}  // namespace reserve
