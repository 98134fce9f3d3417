/*
 * Turns the world's JSON and table rows into the plain structs that the rest of the fight code
 * works with. A row of an enemy goes through CombatMob to CombatState::read, which hands the
 * nested parts on to the readers of actions and flights. A missing field mostly gets a default or
 * stays empty, while an action or a flight that can't be used is left out as a whole. Stamps stay
 * in the world's milliseconds. Elapsed time and flown distance are worked out on demand from the
 * stamps and the time that the caller passes.
 */
#include "game/combat/combat_state.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "game/fighting/fight_book.h"

namespace game {

using engine::bool_or;
using engine::integer_or;
using engine::JsonValue;
using engine::number_or;
using engine::text_or;
using engine::Vec3;

namespace {

constexpr double far = 32;  // metres, and metres a second: nothing flies farther or faster

// One coordinate that is missing or no number makes the whole point nothing. A zero in its place
// would look like a real position.
std::optional<Vec3> maybe_point(const JsonValue& json) {
    const auto x = json["x"].number(), y = json["y"].number(), z = json["z"].number();
    if (!x || !y || !z) return {};
    return Vec3(*x, *y, *z);
}

// The clip of the limb that hits: one for the whole ability, or one for each step of the series.
std::string clip_of_limb(const JsonValue& action, int combo) {
    const JsonValue variant = action["resolvedVariant"];
    // Only this pair of revisions is read. With any other, or with none, the result is empty and
    // the strike has no limb clip.
    if (integer_or(action, "combatFlowRevision", 0) != 1 || integer_or(variant, "hitMotionRevision", 0) != 3) return {};
    // A single clip for the whole ability goes before the list of steps.
    if (std::string clip = text_or(variant, "hitMotionClip"); !clip.empty()) return clip;
    // The loop runs on after it has found its clip, because `steps` must count the whole list: it
    // is valid only with four entries, one for each combo from 0 to 3. Combo 2 takes the third of
    // four clips; from a list of three it gets nothing, though a third was there.
    int steps = 0;
    std::string chosen;
    for (const JsonValue clip : variant["hitMotionClips"])
        if (steps++ == combo) chosen = clip.text().value_or("");
    return steps == 4 ? chosen : "";
}

}  // namespace

// Anything but an object with at least one field means that no action is going on. Past that check
// an action always comes back, with defaults for what isn't told.
std::optional<CombatAction> CombatAction::read(const JsonValue& json) {
    if (!json.is_object() || json.empty()) return {};
    // The clamp comes before the narrowing to int, so a huge number ends as 3 and can't wrap
    // round. clip_of_limb gets the same clamped step.
    const int combo = static_cast<int>(std::clamp<std::int64_t>(integer_or(json, "combo", 0), 0, 3));
    return CombatAction{.seq = integer_or(json, "seq", 0),
                        .skill = text_or(json, "skill"),
                        .ability_id = text_or(json, "abilityId", text_or(json, "id")),  // an enemy's attack has an "id"
                        .variant_id = text_or(json, "variantId"),
                        .weapon_kind = text_or(json, "weaponKind"),
                        .in_air = text_or(json, "environment") == "air",
                        .combo = combo,
                        .started_at = number_or(json, "startedAt", 0),
                        .active_at = number_or(json, "activeAt", 0),
                        .active_end = number_or(json, "activeEnd", 0),
                        .end_at = number_or(json, "endAt", 0),
                        .hit_at = json["hitAt"].number(),
                        .freeze_until = json["freezeUntil"].number(),
                        .hit_confirmed = bool_or(json, "hitConfirmed", false),
                        .hits_landing = text_or(json, "impactCondition") == "landing",
                        .landing_at = json["landingAt"].number(),
                        .yaw = json["yaw"].number(),
                        .direction = {number_or(json, "dx", 0), number_or(json, "dz", 0)},
                        .beam_length = json["beamLength"].number(),
                        .range = json["range"].number(),
                        .cone_degrees = json["coneDegrees"].number(),
                        .limb_clip = clip_of_limb(json, combo)};
}

// The times of the move are offsets from the press, and `started_at` stays 0; OwnFight::show adds
// the world's time to all four stamps. `seq` stays 0 as well, so a guess can't be matched with the
// world's action by number. Without `hit_at`, elapsed_ms takes off no pause.
CombatAction CombatAction::of(const Strike& strike, std::string_view verb, std::string_view weapon) {
    CombatAction action{.skill = std::string(verb),
                        .ability_id = strike.ability->id,
                        .variant_id = strike.variant->id,
                        .weapon_kind = std::string(weapon),
                        .in_air = strike.in_air(),
                        .combo = strike.combo,
                        .limb_clip = std::string(strike.limb_clip())};
    action.active_at = strike.move->active_at;
    action.active_end = strike.move->active_end;
    action.end_at = strike.move->end_after_miss;
    return action;
}

double CombatAction::elapsed_ms(double world_ms) const {
    double pause = 0;
    // The pause grows from the contact until the freeze ends and then keeps its length. With a
    // start at 1000, a hit at 1200 and a freeze until 1300, world time 1250 gives a pause of 50
    // and 200 elapsed; 1400 gives a pause of 100 and 300 elapsed. The inner max keeps the upper
    // bound from falling below 0, which std::clamp requires. Without a freeze the pause is 0.
    if (hit_at) pause = std::clamp(world_ms - *hit_at, 0.0, std::max(0.0, freeze_until.value_or(*hit_at) - *hit_at));
    return std::max(0.0, world_ms - started_at - pause);
}

std::optional<Flight> Flight::read(const JsonValue& json) {
    const auto origin = maybe_point(json["origin"]), direction = maybe_point(json["direction"]);
    const auto range = json["range"].number(), speed = json["speed"].number(), travelled = json["travelled"].number(),
               launched = json["launchedAt"].number(), expires = json["expiresAt"].number();
    if (!origin || !direction || !range || !speed || !travelled || !launched || !expires) return {};
    // That `travelled` is no more than `range` matters later: Flight::distance uses both as bounds
    // of a clamp, and they must not cross.
    if (*range <= 0 || *range > far || *speed <= 0 || *speed > far || *travelled < 0 || *travelled > *range) return {};
    // The direction must be 1 long, give or take a hundredth, so that metres flown can be
    // multiplied by it to give a place.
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

double Flight::distance(double world_ms, double ahead_ms) const {
    // With speed 10, range 20, 2 metres reported and 100 ms ahead, the bounds are 2 and 3. At 250
    // ms after the launch the result is 2.5; at 500 ms time alone would say 5, but it stops at 3
    // until a new report comes. `ahead_ms` must not be negative, or the bounds would cross.
    const double flown = (world_ms - launched_at) * speed / 1000;
    return std::clamp(flown, travelled, std::min(range, travelled + speed * ahead_ms / 1000));
}

void CombatState::stay_down() {
    // No world time reaches infinity, so the moment of rising never comes. Without a fall there is
    // nothing to hold.
    if (reaction) reaction->rise_at = std::numeric_limits<double>::infinity();
}

// Stamina that isn't told counts as full, while mana and energy count as 0. Health stays empty
// when it isn't told, and alive() then takes it for 100.
CombatState CombatState::read(const JsonValue& json) {
    CombatState state{.health = json["health"].number(),
                      .max_health = number_or(json, "maxHealth", 100),
                      .mana = number_or(json, "mana", 0),
                      .max_mana = number_or(json, "maxMana", 100),
                      .stamina = number_or(json, "stamina", number_or(json, "maxStamina", 100)),
                      .max_stamina = number_or(json, "maxStamina", 100),
                      .energy = number_or(json, "energy", 0),
                      .guard = bool_or(json, "guard", false),
                      .stagger_until = number_or(json, "staggerUntil", 0),
                      .recover_at = number_or(json, "recoverAt", 0),
                      .regen_at = number_or(json, "regenAt", 0),
                      .burst_until = number_or(json, "burstUntil", 0),
                      .updated_at = number_or(json, "updatedAt", 0),
                      .sequence = integer_or(json, "sequence", 0),
                      .action = CombatAction::read(json["action"])};
    // An empty entry leaves the optional unset, so its presence alone tells that there is a
    // freeze. The fall below works the same way.
    if (const JsonValue hurt = json["hurtFreeze"]; !hurt.empty())
        state.hurt = Freeze{number_or(hurt, "until", 0), number_or(hurt, "time", 0), text_or(hurt, "clip")};
    if (const JsonValue fall = json["reaction"]; !fall.empty())
        state.reaction =
            Reaction{integer_or(fall, "seq", 0), number_or(fall, "startedAt", 0), number_or(fall, "fallUntil", 0),
                     number_or(fall, "riseAt", 0), number_or(fall, "endAt", 0)};
    // A flight that doesn't pass its checks is dropped alone; the others keep their order.
    for (const JsonValue said : json["projectiles"])
        if (auto flight = Flight::read(said)) state.flights.push_back(*std::move(flight));
    const JsonValue loadout = json["loadout"];
    state.weapon = loadout["weapon"].text();
    state.equipped_skill = loadout["equippedSkill"].text();
    state.full_set = bool_or(loadout, "orvanthFullSet", false);
    if (const JsonValue owned = loadout["owned"]; owned.is_list()) {
        // Set before the loop, so that an empty list means a fighter who owns nothing, and no list
        // means that nothing is known here.
        state.owned.emplace();
        for (const JsonValue kind : owned)
            if (auto text = kind.text()) state.owned->push_back(*std::move(text));
    }
    return state;
}

CombatMob::CombatMob(const Row& row) : id(row["id"].text()) {
    const JsonValue json = row.document("state");
    sound = !id.empty() && json.is_object() && !json.empty();
    // The remaining members keep their defaults, which look like an enemy at the origin. `sound`
    // is what tells the two apart.
    if (!sound) return;
    name = text_or(json, "name");
    map_id = text_or(json, "mapId");
    position = {number_or(json, "x", 0), number_or(json, "y", 0), number_or(json, "z", 0)};
    rotation = number_or(json, "rotation", 0);
    state = CombatState::read(json);
}

// The texts are views and own nothing. Whoever needs one for longer than the event lives must copy
// it.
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
