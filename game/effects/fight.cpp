#include "game/effects/fight.h"

#include "game/effects/aim_marker.h"
#include "game/live/pose_clocks.h"

namespace game {
namespace {

constexpr double transforming = 0.9;  // seconds in which a burst begins; whoever provokes makes the same gesture

std::string_view verb_for(Action action) {
    static constexpr std::pair<Action, std::string_view> verbs[] = {{Action::kick, "skill:kick"},
                                                                    {Action::pulse, "skill"},
                                                                    {Action::burst, "burst"},
                                                                    {Action::guard, "guard"},
                                                                    {Action::dash, "dodge"}};
    const auto found =
        std::find_if(std::begin(verbs), std::end(verbs), [&](const auto& v) { return v.first == action; });
    return found == std::end(verbs) ? "" : found->second;
}

}  // namespace

Fight::Fight(WorldLink world, const WorldClock& clock, LiveController& live, Parts parts)
    : world_(world),
      live_(live),
      find_hulls_([&live](engine::Vec3 from, engine::Vec3 to, HullSweep::Hulls& found) {
          live.contact().find_hulls(from, to, found);
      }),
      combat_(world, clock, std::move(parts.rules), [&live] { live.publish_now(); }),
      attacks_(combat_, live, std::move(parts.attacks)),
      waves_(combat_, live, std::move(parts.waves)),
      heals_(combat_, live),
      wounds_(combat_),
      strikes_hold_(parts.strikes_hold) {
    live.acting = [this](std::string_view actor_id) {
        if (actor_id == world_.actor_id()) combat_.go_on();  // or it would stand at ease between two blows
        return acting(actor_id);
    };
    live.own().may_jump = [this] {
        const std::string_view reason = combat_.jump_refusal();
        return reason.empty() ? request("jump") : combat_.refuse(reason);
    };
}

void Fight::read(const Tables& tables) {
    combat_.read(tables);
    if (combat_.fought()) fought_at_ = seconds_;
    attacks_.read();
    waves_.read();
    heals_.read(seconds_);
    wounds_.read(seconds_);
}

void Fight::lose_world() {
    combat_.lose_world();
    attacks_.clear();
    waves_.clear();
    heals_.clear();
}

void Fight::update(const Moment& now) {
    seconds_ = now.seconds;
    combat_.update(now.dt, stance());
    attacks_.update(now);
    wounds_.update(now);
    const CombatState& own = combat_.own();
    const bool fallen = own.health && *own.health <= 0 && own.max_health > 0;
    if (std::exchange(fallen_, fallen) && !fallen) live_.own().land();  // whoever fell in a jump stands now
}

void Fight::draw(const engine::Painter& painter, const Moment& now, const Seen& seen) {
    attacks_.draw(painter, now, seen.hidden);
    waves_.draw(painter, now);
    heals_.draw(painter, now);
    draw_aim_marker(painter, combat_.rules().aim.policy().marker, seen.aimed, now);
}

std::string_view Fight::aims_at(const Moment& now) const {
    return combat_.aimed_at() && !fallen() && !now.occupied ? std::string_view(combat_.aimed_at()->id) : "";
}

bool Fight::engaged() const { return combat_.mob_within(4); }

bool Fight::hunts() const {
    constexpr double goes_on = 5;  // seconds
    return combat_.aimed_at() || (combat_.mob_within(striking_distance) && seconds_ - fought_at_ < goes_on);
}

std::optional<double> Fight::since_burst(const CombatState& state) const {
    const double left = state.burst_until - combat_.world_ms();
    if (left <= 0) return {};
    return (combat_.rules().book().burst().lasts_ms - left) / 1000;
}

std::optional<double> Fight::since_burst(std::string_view actor_id) const {
    const CombatState* state = state_of(actor_id);
    return state ? since_burst(*state) : std::nullopt;
}

const CombatState* Fight::state_of(std::string_view actor_id) const {
    if (actor_id != world_.actor_id()) return combat_.fighter(actor_id);
    return combat_.known() ? &combat_.own() : nullptr;
}

bool Fight::busy() const {
    return combat_.own().acts(combat_.world_ms()) ||
           since_burst(world_.actor_id()).value_or(transforming) < transforming;
}

CombatController::Stance Fight::stance() const {
    const OwnCharacter& own = live_.own();
    return {.position = own.position(),
            .direction = direction_of(own.rotation()),
            .revision = own.revision(),
            .airborne = own.airborne(),
            .on_foot = own.avatar().loadout().mobility == Mobility::ground,
            .map_id = live_.contact().map_id(),
            .find_hulls = find_hulls_};
}

bool Fight::press(Action action) {
    const OwnCharacter& own = live_.own();
    if (!own.spawned()) return false;
    // Also in the air: it counts when the character lands in a moment.
    if (action == Action::jump) return !combat_.held() && combat_.known() && live_.press(Action::jump);
    if (action == Action::strike) return request(combat_.primary_verb());
    const std::string_view verb = verb_for(action);
    if (verb.empty()) return false;
    if (action == Action::dash && (own.airborne() || own.avatar().loadout().mobility != Mobility::ground)) return false;
    return request(verb);
}

Acting Fight::acting(std::string_view actor_id) const {
    const Jolt jolt = wounds_.jolt(actor_id, seconds_);
    const CombatState* state = state_of(actor_id);
    if (!state) return {.jolt = jolt};
    const CombatClock& clock = combat_.rules().clock;
    const double world_ms = combat_.world_ms();
    Acting acting{.combo = state->action ? state->action->combo : 0, .jolt = jolt};
    if (const auto pose = clock.pose(*state, world_ms)) {
        acting.clip = pose->clip;
        acting.seconds = pose->seconds;
    }
    if (const auto burst = since_burst(*state)) {
        acting.form = Form::burst;
        if (*burst < transforming) acting.transforming = *burst;
    } else if (actor_id == caller_ && acting.clip.empty()) {
        const double since = (world_ms - called_at_) / 1000;
        if (since >= 0 && since < transforming) acting.transforming = since;
    }
    if (actor_id != world_.actor_id()) return acting;
    acting.pace = clock.movement_multiplier(*state, world_ms);
    acting.held = combat_.held();
    acting.paused = combat_.pose_paused();
    acting.turning = clock.turning(*state, world_ms, strikes_hold_);
    acting.dash = combat_.dash();
    return acting;
}

}  // namespace game
