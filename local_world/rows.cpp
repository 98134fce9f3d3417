#include "local_world/rows.h"

#include <algorithm>

namespace local_world {
namespace {

void write_place(WireWriter& out, const Point& place) {
    out.f32(place.x);
    out.f32(place.y);
    out.f32(place.z);
}

}  // namespace

void PlayerRow::write(WireWriter& out) const {
    out.text(actor);
    out.text(name);
    out.text(robot);
    write_place(out, place);
    out.f32(rotation);
    out.f32(speed);
    out.text(clip);
    out.f32(clip_time);
    out.boolean(clip_paused);
    out.u32(motion_revision);
    out.i64(updated_at);
}

void CorrectionRow::write(WireWriter& out) const {
    out.text(actor);
    write_place(out, place);
    out.text(reason);
    out.i64(updated_at);
}

void ChatRow::write(WireWriter& out) const {
    out.u64(id);
    out.text(name);
    out.text(text);
}

void StateRow::write(WireWriter& out) const {
    out.text(actor);
    out.text(state);
}

void CombatActorRow::write(WireWriter& out) const {
    out.text(actor);
    out.text(state);
}

void CombatActorRow::write_for_owner(WireWriter& out) const {
    out.text(actor);
    out.text(own_state);
}

void ArmorRow::write(WireWriter& out) const {
    out.text(actor);
    out.u32(mask);
}

void FlagRow::write(WireWriter& out) const {
    out.text(actor);
    out.boolean(flag);
}

void MountRow::write(WireWriter& out) const {
    out.text(actor);
    out.boolean(mounted);
    out.text(kind);
}

void KindsRow::write(WireWriter& out) const {
    out.text(actor);
    out.u32(static_cast<std::uint32_t>(kinds.size()));
    for (const std::string& kind : kinds) out.text(kind);
}

void MobRow::write(WireWriter& out) const {
    out.text(id);
    write_place(out, place);
    out.f32(rotation);
    out.f32(static_cast<float>(health));
    out.f32(static_cast<float>(max_health));
    out.f32(static_cast<float>(mana));
    out.f32(static_cast<float>(max_mana));
    out.u32(life);
    out.i64(hit_at);
    out.i64(hop_at);
    out.i64(attack_at);
    out.i64(updated_at);
}

void CombatEventRow::write(WireWriter& out) const {
    out.text(id);
    out.text(kind);
    out.text(actor);
    out.text(target);
    out.text(skill);
    out.f64(damage);
    out.i64(at);
    write_place(out, place);
    out.boolean(poise_break);
    out.text(reason);
    out.text(variant);
    out.text(ability);
    out.text(move);
}

void LootRow::write(WireWriter& out, bool reserved_for_me) const {
    out.text(id);
    out.text(kind);
    out.text(rarity);
    out.text(name);
    write_place(out, place);
    out.i64(created_at);
    out.i64(available_at);
    out.i64(protected_until);
    out.i64(expires_at);
    out.boolean(reserved_for_me);
}

WorldTables::WorldTables() {
    all_ = {&players,     &corrections, &combat_actors, &warnings, &combat_events, &mobs,
            &ground_loot, &armor,       &lightsabers,   &guns,     &mounts,        &formal_wear,
            &social,      &sluice,      &king,          &parties,  &general_chat,  &party_chat};
    for (const std::string_view name :
         {"world_character", "world_appearance", "world_chat", "world_trees", "world_objects_v1",
          "world_object_scales_v1", "world_blinks", "world_assets", "world_entity_assets", "world_pets_v2",
          "world_mossvel_coats_v1", "world_landscape_v1", "world_reactions_v1", "world_clubs_v1", "world_services_v1",
          "player_view_preferences_v1"})
        all_.push_back(empty_.emplace_back(std::make_unique<AnyTable>(name)).get());
}

AnyTable* WorldTables::find(std::string_view name) const {
    const auto found = std::ranges::find(all_, name, &AnyTable::name);
    return found == all_.end() ? nullptr : *found;
}

}  // namespace local_world
