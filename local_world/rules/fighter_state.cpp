#include "local_world/rules/fighter_state.h"

namespace local_world {

using engine::Json;

namespace {

Json point(const Place& place) { return {{"x", place.x}, {"y", place.y}, {"z", place.z}}; }

}  // namespace

Json fighter_state(const Fighter& fighter, const Techniques& techniques) {
    const Techniques::Timing& timing = techniques.timing();
    const auto whole = [](double value) { return static_cast<std::int64_t>(std::ceil(value)); };
    Json state = {{"health", whole(fighter.health)},
                  {"hp", whole(fighter.health)},
                  {"maxHealth", whole(fighter.max_health)},
                  {"guard", fighter.guard},
                  {"staggerUntil", fighter.stagger_until},
                  {"recoverAt", fighter.recover_at},
                  {"burstUntil", fighter.burst_until},
                  {"sequence", fighter.sequence},
                  {"loadout", {{"weapon", fighter.gear.weapon}}}};
    if (fighter.hurt_until > fighter.settled_at)
        state["hurtFreeze"] = {{"until", fighter.hurt_until}, {"clip", "combat_stagger"}, {"time", 0.1}};
    if (fighter.fell_at) {
        const std::int64_t end = fighter.alive() ? fighter.stagger_until : fighter.recover_at;
        state["reaction"] = {{"seq", fighter.sequence},
                             {"startedAt", fighter.fell_at},
                             {"fallUntil", fighter.fell_at + timing.fall},
                             {"riseAt", std::max(fighter.fell_at + timing.fall, end - timing.get_up)},
                             {"endAt", end}};
    }
    if (!fighter.flights.empty()) {
        Json& flights = state["projectiles"] = Json::array();
        for (const Fighter::Flight& flight : fighter.flights)
            flights.push_back({{"abilityId", flight.technique.ability},
                               {"origin", point({flight.from.x, flight.from.y + chest, flight.from.z})},
                               {"direction", point({std::sin(flight.yaw), 0, std::cos(flight.yaw)})},
                               {"range", flight.technique.reach},
                               {"speed", flight.technique.flight_speed},
                               {"travelled", flight.travelled},
                               {"launchedAt", flight.launched_at},
                               {"expiresAt", flight.launched_at + std::lround(1000 * flight.technique.reach /
                                                                              flight.technique.flight_speed)}});
    }
    if (fighter.action) {
        const Fighter::Action& action = *fighter.action;
        const Technique& technique = action.technique;
        Json& out = state["action"] = {{"seq", action.seq},
                                       {"skill", action.verb},
                                       {"abilityId", technique.ability},
                                       {"variantId", technique.variant},
                                       {"environment", technique.environment},
                                       {"combo", technique.combo},
                                       {"startedAt", action.started_at},
                                       {"activeAt", action.started_at + technique.active_at},
                                       {"activeEnd", action.started_at + technique.active_end},
                                       {"endAt", action.end_at},
                                       {"yaw", action.yaw},
                                       {"dx", std::sin(action.yaw)},
                                       {"dz", std::cos(action.yaw)},
                                       {"weaponKind", fighter.gear.weapon},
                                       {"combatFlowRevision", 1}};
        if (action.hit_at) {
            out["hitConfirmed"] = true;
            out["hitAt"] = action.hit_at;
            out["freezeUntil"] = action.freeze_until;
        }
        if (!technique.clip.empty())
            out["resolvedVariant"] = {{"hitMotionRevision", 3}, {"hitMotionClip", technique.clip}};
    }
    return state;
}

Json own_resources(const Fighter& fighter, const Techniques::Resources& has) {
    return {{"mana", static_cast<std::int64_t>(fighter.mana)},
            {"maxMana", has.mana},
            {"stamina", fighter.stamina},
            {"maxStamina", has.stamina},
            {"energy", fighter.energy},
            {"gcdUntil", fighter.action ? fighter.action->end_at : 0},
            {"regenAt", fighter.spent_at + has.rest_msec},
            {"updatedAt", fighter.told_at}};
}

}  // namespace local_world
