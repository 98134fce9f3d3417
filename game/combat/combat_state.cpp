#include "game/combat/combat_state.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::find;
using engine::integer_or;
using engine::Json;
using engine::number_or;
using engine::text_or;
using engine::Vec3;

namespace {

constexpr double far = 32;  // metres, and metres a second: nothing flies farther or faster

std::optional<double> maybe_number(const Json& json, std::string_view key) {
    const Json* value = find(json, key);
    return value ? engine::as_number(*value) : std::nullopt;
}

std::optional<std::string> maybe_text(const Json& json, std::string_view key) {
    const Json* value = find(json, key);
    if (!value || !engine::as_text(*value)) return {};
    return *engine::as_text(*value);
}

const Json* object(const Json& json, std::string_view key) {
    const Json* value = find(json, key);
    return value && value->is_object() && !value->empty() ? value : nullptr;
}

std::optional<Vec3> maybe_point(const Json& json, std::string_view key) {
    const Json* value = object(json, key);
    if (!value) return {};
    const auto x = maybe_number(*value, "x"), y = maybe_number(*value, "y"), z = maybe_number(*value, "z");
    if (!x || !y || !z) return {};
    return Vec3(*x, *y, *z);
}

// The clip of the limb that hits: one for the whole ability, or one for each step of the series.
std::string clip_of_limb(const Json& action, int combo) {
    const Json* variant = object(action, "resolvedVariant");
    if (!variant || integer_or(action, "combatFlowRevision", 0) != 1 ||
        integer_or(*variant, "hitMotionRevision", 0) != 3)
        return {};
    if (std::string clip = text_or(*variant, "hitMotionClip"); !clip.empty()) return clip;
    const Json* clips = find(*variant, "hitMotionClips");
    if (!clips || !clips->is_array() || clips->size() != 4) return {};
    const std::string* clip = engine::as_text((*clips)[static_cast<std::size_t>(combo)]);
    return clip ? *clip : std::string();
}

}  // namespace

std::optional<CombatAction> CombatAction::read(const Json* json) {
    if (!json) return {};
    const int combo = static_cast<int>(std::clamp<std::int64_t>(integer_or(*json, "combo", 0), 0, 3));
    const std::string id = text_or(*json, "id");  // what an enemy calls its attack
    return CombatAction{.seq = integer_or(*json, "seq", 0),
                        .skill = text_or(*json, "skill"),
                        .ability_id = text_or(*json, "abilityId", id),
                        .variant_id = text_or(*json, "variantId"),
                        .weapon_kind = text_or(*json, "weaponKind"),
                        .in_air = text_or(*json, "environment") == "air",
                        .combo = combo,
                        .started_at = number_or(*json, "startedAt", 0),
                        .active_at = number_or(*json, "activeAt", 0),
                        .active_end = number_or(*json, "activeEnd", 0),
                        .end_at = number_or(*json, "endAt", 0),
                        .hit_at = maybe_number(*json, "hitAt"),
                        .freeze_until = maybe_number(*json, "freezeUntil"),
                        .hit_confirmed = engine::bool_or(*json, "hitConfirmed", false),
                        .hits_landing = text_or(*json, "impactCondition") == "landing",
                        .landing_at = maybe_number(*json, "landingAt"),
                        .yaw = maybe_number(*json, "yaw"),
                        .direction = {number_or(*json, "dx", 0), number_or(*json, "dz", 0)},
                        .beam_length = maybe_number(*json, "beamLength"),
                        .range = maybe_number(*json, "range"),
                        .cone_degrees = maybe_number(*json, "coneDegrees"),
                        .limb_clip = clip_of_limb(*json, combo)};
}

double CombatAction::elapsed(double now) const {
    double pause = 0;
    if (hit_at) pause = std::clamp(now - *hit_at, 0.0, std::max(0.0, freeze_until.value_or(*hit_at) - *hit_at));
    return std::max(0.0, now - started_at - pause);
}

std::optional<Flight> Flight::read(const Json& json) {
    const auto origin = maybe_point(json, "origin"), direction = maybe_point(json, "direction");
    const auto range = maybe_number(json, "range"), speed = maybe_number(json, "speed"),
               travelled = maybe_number(json, "travelled"), launched = maybe_number(json, "launchedAt"),
               expires = maybe_number(json, "expiresAt");
    if (!origin || !direction || !range || !speed || !travelled || !launched || !expires) return {};
    if (*range <= 0 || *range > far || *speed <= 0 || *speed > far || *travelled < 0 || *travelled > *range) return {};
    if (std::abs(direction->length() - 1) >= 0.01) return {};
    return Flight{.ability_id = text_or(json, "abilityId"),
                  .origin = *origin,
                  .direction = *direction,
                  .range = *range,
                  .speed = *speed,
                  .travelled = *travelled,
                  .launched_at = *launched,
                  .expires_at = *expires};
}

double Flight::distance(double now, double ahead_ms) const {
    const double flown = (now - launched_at) * speed / 1000;
    return std::clamp(flown, travelled, std::min(range, travelled + speed * ahead_ms / 1000));
}

CombatState CombatState::read(const Json& json) {
    CombatState state{.health = maybe_number(json, "health"),
                      .max_health = number_or(json, "maxHealth", 100),
                      .mana = number_or(json, "mana", 0),
                      .max_mana = number_or(json, "maxMana", 100),
                      .stamina = number_or(json, "stamina", number_or(json, "maxStamina", 100)),
                      .max_stamina = number_or(json, "maxStamina", 100),
                      .energy = number_or(json, "energy", 0),
                      .guard = engine::bool_or(json, "guard", false),
                      .stagger_until = number_or(json, "staggerUntil", 0),
                      .recover_at = number_or(json, "recoverAt", 0),
                      .regen_at = number_or(json, "regenAt", 0),
                      .burst_until = number_or(json, "burstUntil", 0),
                      .updated_at = number_or(json, "updatedAt", 0),
                      .sequence = integer_or(json, "sequence", 0),
                      .action = CombatAction::read(object(json, "action"))};
    if (const Json* hurt = object(json, "hurtFreeze"))
        state.hurt = Freeze{number_or(*hurt, "until", 0), number_or(*hurt, "time", 0), text_or(*hurt, "clip")};
    if (const Json* fall = object(json, "reaction"))
        state.reaction =
            Reaction{integer_or(*fall, "seq", 0), number_or(*fall, "startedAt", 0), number_or(*fall, "fallUntil", 0),
                     number_or(*fall, "riseAt", 0), number_or(*fall, "endAt", 0)};
    if (const Json* flights = find(json, "projectiles"); flights && flights->is_array())
        for (const Json& said : *flights)
            if (auto flight = Flight::read(said)) state.flights.push_back(*std::move(flight));
    if (const Json* loadout = object(json, "loadout")) {
        state.weapon = maybe_text(*loadout, "weapon");
        state.equipped_skill = maybe_text(*loadout, "equippedSkill");
        state.full_set = engine::bool_or(*loadout, "orvanthFullSet", false);
        if (const Json* owned = find(*loadout, "owned"); owned && owned->is_array()) {
            state.owned.emplace();
            for (const Json& kind : *owned)
                if (const std::string* text = engine::as_text(kind)) state.owned->push_back(*text);
        }
    }
    return state;
}

CombatEnemy::CombatEnemy(const Row& row) : id(row["id"].text()) {
    const Json& json = row.document("state");
    sound = !id.empty() && json.is_object() && !json.empty();
    if (!sound) return;
    name = text_or(json, "name");
    map_id = text_or(json, "mapId");
    position = {number_or(json, "x", 0), number_or(json, "y", 0), number_or(json, "z", 0)};
    rotation = number_or(json, "rotation", 0);
    state = CombatState::read(json);
}

CombatEvent::CombatEvent(const Row& row)
    : id(row["id"].text()),
      kind(row["kind"].text()),
      actor_id(row["actorId"].text()),
      target_id(row["targetId"].text()),
      skill(row["skill"].text()),
      damage(row["damage"].number()),
      at(row["at"].number()),
      position{row["x"].number(), row["y"].number(), row["z"].number()} {}

}  // namespace game
