#include "local_world/rules/fighter_state.h"

#include "engine/base/json.h"

namespace local_world {
namespace {

struct Text {
    std::string json;
};

// An object as text. To build it as engine::Json first took a tenth of a crowd's beat.
class Object {
public:
    struct Member {
        Member(const char* name, const std::string& value) : Member(name, Text{engine::write_json(value)}) {}
        Member(const char* name, const char* value) : Member(name, std::string(value)) {}
        Member(const char* name, const Object& value) : Member(name, Text{value.text()}) {}
        template <class Number>
        Member(const char* name, Number value) : Member(name, Text{fmt::to_string(value)}) {}
        Member(const char* name, const Text& value) : text(fmt::format("\"{}\":{}", name, value.json)) {}

        std::string text;
    };

    Object(std::initializer_list<Member> members) {
        for (const Member& member : members) add(member);
    }
    void add(const Member& member) { (members_ += members_.empty() ? "" : ",") += member.text; }
    std::string text() const { return "{" + members_ + "}"; }

private:
    std::string members_;
};

Object point(const Point& place) { return {{"x", place.x}, {"y", place.y}, {"z", place.z}}; }

}  // namespace

std::string fighter_state(const Fighter& fighter, const game::FightBook& book) {
    const game::FightBook::Timing& timing = book.timing();
    const auto whole = [](double value) { return static_cast<std::int64_t>(std::ceil(value)); };
    Object state = {{"health", whole(fighter.health)},
                    {"hp", whole(fighter.health)},
                    {"maxHealth", whole(fighter.max_health)},
                    {"guard", fighter.guard},
                    {"staggerUntil", fighter.stagger_until},
                    {"recoverAt", fighter.recover_at},
                    {"burstUntil", fighter.burst_until},
                    {"sequence", fighter.sequence},
                    {"loadout", Object{{"weapon", fighter.gear.weapon}}}};
    if (fighter.hurt_until > fighter.settled_at)
        state.add({"hurtFreeze", Object{{"until", fighter.hurt_until}, {"clip", "combat_stagger"}, {"time", 0.1}}});
    if (fighter.fell_at) {
        const std::int64_t end = fighter.alive() ? fighter.stagger_until : fighter.recover_at;
        state.add({"reaction", Object{{"seq", fighter.sequence},
                                      {"startedAt", fighter.fell_at},
                                      {"fallUntil", fighter.fell_at + timing.fall},
                                      {"riseAt", std::max(fighter.fell_at + timing.fall, end - timing.get_up)},
                                      {"endAt", end}}});
    }
    if (!fighter.flights.empty()) {
        std::string flights;
        for (const Fighter::Flight& flight : fighter.flights)
            flights += (flights.empty() ? "" : ",") +
                       Object{{"abilityId", flight.strike.ability->id},
                              {"origin", point({flight.path.from.x, flight.path.from.y + chest, flight.path.from.z})},
                              {"direction", point({std::sin(flight.path.yaw), 0, std::cos(flight.path.yaw)})},
                              {"range", flight.path.reach},
                              {"speed", flight.speed},
                              {"travelled", flight.travelled},
                              {"launchedAt", flight.launched_at},
                              {"expiresAt", flight.launched_at + std::lround(1000 * flight.path.reach / flight.speed)}}
                           .text();
        state.add({"projectiles", Text{"[" + flights + "]"}});
    }
    if (fighter.action) {
        const Fighter::Action& action = *fighter.action;
        const game::Strike& strike = action.strike;
        Object out = {{"seq", action.seq},
                      {"skill", action.verb},
                      {"abilityId", strike.ability->id},
                      {"variantId", strike.variant->id},
                      {"environment", strike.in_air() ? "air" : "ground"},
                      {"combo", strike.combo},
                      {"startedAt", action.started_at},
                      {"activeAt", action.started_at + strike.move->active_at},
                      {"activeEnd", action.started_at + strike.move->active_end},
                      {"endAt", action.end_at},
                      {"yaw", action.yaw},
                      {"dx", std::sin(action.yaw)},
                      {"dz", std::cos(action.yaw)},
                      {"weaponKind", fighter.gear.weapon},
                      {"combatFlowRevision", 1}};
        if (action.hit_at) {
            out.add({"hitConfirmed", true});
            out.add({"hitAt", action.hit_at});
            out.add({"freezeUntil", action.freeze_until});
        }
        if (const std::string limb(strike.limb_clip()); !limb.empty())
            out.add({"resolvedVariant", Object{{"hitMotionRevision", 3}, {"hitMotionClip", limb}}});
        state.add({"action", out});
    }
    return state.text();
}

std::string own_state(const std::string& state, const Fighter& fighter, const game::FightBook::Resources& has) {
    const Object left = {{"mana", static_cast<std::int64_t>(fighter.mana)},
                         {"maxMana", has.mana},
                         {"stamina", fighter.stamina},
                         {"maxStamina", has.stamina},
                         {"energy", fighter.energy},
                         {"gcdUntil", fighter.action ? fighter.action->end_at : 0},
                         {"regenAt", fighter.spent_at + has.rest_ms},
                         {"updatedAt", fighter.told_at}};
    return state.substr(0, state.size() - 1) + "," + left.text().substr(1);
}

}  // namespace local_world
