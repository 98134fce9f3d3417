/*
 * Merges the equipment tables into one Outfit for an actor, and keeps the weapons from the
 * fighters' states beside them. read() rebuilds the whole map when the sum of the table revisions
 * changes, so an actor whose rows are gone loses his outfit. References and views handed out by
 * of() and weapon() don't outlast such a rebuild.
 */
#include "game/live/outfits.h"

#include <algorithm>

#include "game/combat/held_weapons.h"

namespace game {

// A weapon entry that isn't text becomes an empty name, which still counts as known.
Outfits::Fighter::Fighter(const Row& row) : actor_id(row["actorId"].text()) {
    if (const engine::JsonValue held = row.document("state")["loadout"]["weapon"]) weapon = held.text().value_or("");
}

void Outfits::read(const Tables& tables) {
    // Before the early return below, because the fighters' table has no part in that sum.
    fighters_.read(tables);
    const Table &armor = tables["world_armor_v1"], &sabers = tables["world_equipment"], &guns = tables["world_guns"],
                &formal = tables["world_formal_davoz_equipment_v1"], &mounts = tables["world_mounts_v1"];
    const std::uint64_t revisions =
        armor.revision() + sabers.revision() + guns.revision() + formal.revision() + mounts.revision();
    if (std::exchange(revisions_, revisions) == revisions) return;
    outfits_.clear();
    const auto outfit = [this](std::string_view actor) -> Outfit& { return outfits_[std::string(actor)]; };
    const auto of = [&](const Row& row) -> Outfit& { return outfit(row["actorId"].text()); };
    for (const Row& row : armor) of(row).armor_mask = row["armorMask"].integer();
    each_held_weapon(tables, [&](std::string_view actor, std::string_view kind) { outfit(actor).weapon = kind; });
    for (const Row& row : mounts) of(row).mount = {row["mounted"].boolean(), std::string(row["kind"].text())};
    for (const Row& row : formal) {
        std::vector<std::string>& worn = of(row).formal_kinds;
        // A second row for the same actor replaces the kinds instead of adding to them.
        worn.clear();
        row["kinds"].each([&](const WireValue& kind) { worn.emplace_back(kind.text()); });
    }
}

const Outfit& Outfits::of(std::string_view actor_id) const {
    // Static, so that the reference for an unknown actor stays valid.
    static const Outfit plain;
    const auto known = outfits_.find(actor_id);
    return known == outfits_.end() ? plain : known->second;
}

std::string_view Outfits::weapon(std::string_view actor_id) const {
    const auto fighter = std::ranges::find(fighters_, actor_id, &Fighter::actor_id);
    // An empty name wins here too: the outfit is asked when the state says nothing.
    if (fighter != fighters_.end() && fighter->weapon) return *fighter->weapon;
    return of(actor_id).weapon;
}

}  // namespace game
