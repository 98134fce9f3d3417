#include "game/live/outfits.h"

namespace game {

void Outfits::apply_snapshot(const Tables& tables) {
    outfits_.clear();
    const auto of = [&](const Row& row, Column actor) -> Outfit& { return outfits_[std::string(row.text(actor))]; };

    const Table& armor = tables["world_armor_v1"];
    const Column armored = armor.column("actorId"), mask = armor.column("armorMask");
    for (const Row& row : armor) of(row, armored).armor_mask = row.integer(mask);

    // A later table knows better about the weapon than an earlier one.
    const Table& equipment = tables["world_equipment"];
    const Column equipped = equipment.column("actorId"), saber = equipment.column("lightsaber");
    for (const Row& row : equipment) of(row, equipped).weapon = row.boolean(saber) ? "lightsaber" : "";
    const Table& combat = tables["world_combat_actors_v1"];
    const Column fighter = combat.column("actorId"), state = combat.column("state");
    for (const Row& row : combat) {
        const engine::Json& json = row.document(state);
        Outfit& outfit = of(row, fighter);
        outfit.health = engine::number_or(json, "health", -1);
        if (const engine::Json* loadout = engine::find(json, "loadout"); loadout && engine::find(*loadout, "weapon"))
            outfit.weapon = engine::text_or(*loadout, "weapon");
    }

    const Table& formal = tables["world_formal_davoz_equipment_v1"];
    const Column wearer = formal.column("actorId"), kinds = formal.column("kinds");
    for (const Row& row : formal) {
        std::vector<std::string>& worn = of(row, wearer).formal_kinds;
        worn.clear();
        row.value(kinds).each([&](const WireValue& kind) { worn.emplace_back(kind.text()); });
    }
}

ResolvedLoadout Outfits::resolve(std::string_view actor_id, const LoadoutResolver& resolver,
                                 const ContactSolver& contact) const {
    static const Outfit plain;
    const auto known = outfits_.find(actor_id);
    const Outfit& outfit = known == outfits_.end() ? plain : known->second;
    const MountState* mount = contact.mount(actor_id);
    return resolver.resolve_peer(outfit.armor_mask, outfit.weapon, outfit.formal_kinds, mount ? *mount : MountState{});
}

double Outfits::health(std::string_view actor_id) const {
    const auto known = outfits_.find(actor_id);
    return known == outfits_.end() ? -1 : known->second.health;
}

}  // namespace game
