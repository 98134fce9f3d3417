/*
 * Reads a fighter's CombatState at a given time and tells how it moves, turns, looks and tires.
 * CombatClock::phase ranks what is going on, and movement_multiplier, turning and reaction build
 * on it; pose chooses a clip and the second of it to show, with the help of reaction, action_clip,
 * move_seconds and landing_seconds. Nothing here changes the state, so answers follow from the
 * state, the time and what load has read. Times in the state are milliseconds on the same clock as
 * world_ms, while clip times are seconds.
 */
#include "game/combat/combat_clock.h"

#include <algorithm>
#include <cmath>

namespace game {
namespace {

constexpr char clock_file[] = "ports/combat-flow-v1/combat-clock-v2.json";
// Clips keep this fixed pace, while book_.frame_ms() gives the length of a frame of the fight.
constexpr double frames_a_second = 60;  // of the clips

}  // namespace

engine::Result<CombatClock> CombatClock::load(const engine::Package& package) {
    engine::Documents documents(package);
    CombatClock clock;
    clock.book_ = documents.load<FightBook>();
    documents.read(clock_file, [&](const engine::JsonReader& json) {
        const engine::JsonReader policy = json["policy"], pace = policy["movement"];
        clock.guard_ = pace["guardMultiplier"].number();
        clock.startup_ = pace["startupMultiplier"].number();
        clock.active_ = pace["activeMultiplier"].number();
        clock.recovery_ = pace["recoveryMultiplier"].number();
        clock.facing_offset_ = pace["facingOffsetRadians"].number();
        clock.turn_speed_ = pace["turnSpeedRadians"].number();
        for (const auto& clip : policy["animation"]["nativeDuration"].members())
            clock.native_seconds_[clip.key()] = clip.number();
    });
    return documents.done(std::move(clock));
}

const Move* CombatClock::move_for(const CombatAction& action) const {
    return book_.move(action.ability_id, action.variant_id, action.in_air, action.combo);
}

double CombatClock::native_seconds(std::string_view clip) const {
    const auto found = native_seconds_.find(clip);
    return found == native_seconds_.end() ? 1 : found->second;
}

// The order is the ranking: down beats stagger, which beats a hit just taken, and the fighter's
// own action comes after these. Spans include their start but not their end: with active_at 1000
// and active_end 1100, 999 is startup, 1000 active and 1100 recovery.
CombatPhase CombatClock::phase(const CombatState& state, double world_ms) {
    using enum CombatPhase;
    if (!state.alive()) return down;
    if (world_ms < state.stagger_until) return stagger;
    if (state.hurt && world_ms < state.hurt->until) return hitstop;
    if (!state.acts(world_ms)) return state.guard ? guard : ready;
    const CombatAction& action = *state.action;
    if (action.skill == "dodge") return dodge;
    if (world_ms < action.freeze_until.value_or(0)) return hitstop;
    return world_ms < action.active_at ? startup : world_ms < action.active_end ? active : recovery;
}

double CombatClock::movement_multiplier(const CombatState& state, double world_ms) const {
    using enum CombatPhase;
    const CombatPhase phase = CombatClock::phase(state, world_ms);
    if (phase == down || phase == stagger || phase == hitstop) return 0;
    if (phase == guard) return guard_;
    // In the air a move's own multiplier replaces the one of its phase; on the ground it isn't
    // looked at.
    if (state.acts(world_ms) && state.action->in_air)
        if (const Move* move = move_for(*state.action); move && move->movement_multiplier)
            return *move->movement_multiplier;
    return phase == startup ? startup_ : phase == active ? active_ : phase == recovery ? recovery_ : 1;
}

double Turning::clamp(double previous, double next, double seconds) const {
    if (yaw) return *yaw;
    // Kept apart because infinity times 0 seconds would be NaN.
    if (std::isinf(speed)) return next;
    const double limit = speed * std::max(0.0, seconds);
    // Turns the short way round: from 3 to -3 is 0.283 forward, not 6 back, so a limit of 0.1
    // gives 3.1. The result isn't wrapped and may pass pi.
    return previous + std::clamp(std::remainder(next - previous, 2 * engine::pi), -limit, limit);
}

Turning CombatClock::turning(const CombatState& state, double world_ms, bool strikes_hold) const {
    const CombatPhase phase = CombatClock::phase(state, world_ms);
    if (phase == CombatPhase::down || phase == CombatPhase::stagger) return {.speed = 0};
    // A dodge holds its direction even when strikes don't.
    if (!state.acts(world_ms) || (!strikes_hold && state.action->skill != "dodge")) return {};
    if (state.action->yaw) return {.yaw = *state.action->yaw - facing_offset_};
    return {.speed = turn_speed_};
}

std::optional<CombatClock::Pose> CombatClock::reaction(const CombatState& state, double world_ms) const {
    const CombatPhase phase = CombatClock::phase(state, world_ms);
    if (phase != CombatPhase::down && phase != CombatPhase::stagger) return {};
    const FightBook::Timing& timing = book_.timing();
    const bool down = phase == CombatPhase::down;
    const double end = down ? state.recover_at : state.stagger_until,
                 start = end - (down ? timing.down : timing.knocked_down);
    // A state without a reaction gets one counted back from its end: with end 5000, down 3000,
    // fall 500 and get_up 800 it starts at 2000, has fallen by 2500 and rises at 4200.
    const CombatState::Reaction fall = state.reaction.value_or(CombatState::Reaction{.seq = state.sequence,
                                                                                     .started_at = start,
                                                                                     .fall_until = start + timing.fall,
                                                                                     .rise_at = end - timing.get_up,
                                                                                     .end_at = end});
    const bool rising = world_ms >= fall.rise_at;
    const std::string_view clip = rising ? "combat_getup" : "combat_fall";
    const double from = rising ? fall.rise_at : fall.started_at, until = rising ? fall.end_at : fall.fall_until;
    // Between fall_until and rise_at this stays at 1, so the fighter lies in the last picture of
    // the fall. The small floor avoids a division by 0.
    const double part = std::clamp((world_ms - from) / std::max(0.000001, until - from), 0.0, 1.0);
    return Pose{clip, part * native_seconds(clip), fall.seq};
}

std::string_view CombatClock::action_clip(const CombatState& state, double world_ms) const {
    if (!state.acts(world_ms)) return state.guard ? "combat_guard" : "";
    const CombatAction& action = *state.action;
    if (const Move* move = move_for(action)) return move->clip;
    if (action.skill == "dodge") return "combat_roll";
    if (action.skill == "heavy") return "combat_heavy";
    if (action.skill == "skill") return "combat_pulse";
    // combo counts from 0 and has to stay below 4.
    static constexpr std::string_view blows[] = {"combat_jab", "combat_cross", "combat_jab", ""};
    return blows[action.combo];
}

// Moves of a series keep the pace of their clip: the way back takes as long as the recovery does.
double CombatClock::move_seconds(const Move& move, const CombatAction& action, double world_ms) const {
    const double contact = move.startup + move.active, all = contact + move.recovery_whiff;
    if (move.pulse) return std::min(action.elapsed_ms(world_ms) / 1000, all / frames_a_second);
    double frame = action.elapsed_ms(world_ms) / book_.frame_ms();
    // The recovery after a hit is fitted to the clip's way back: with contact 10, recovery_whiff
    // 20 and recovery_hit 10, frame 15 becomes 10 + 5 * 2 = 20, and frame 20 reaches the end at
    // 30.
    if (frame > contact && action.hit_confirmed && move.recovery_hit > 0)
        frame = contact + (frame - contact) * (move.recovery_whiff / move.recovery_hit);
    return std::min(frame, all) / frames_a_second;
}

// Falls faster than the clip, waits with the arms up, and goes on where the feet touch the ground.
double CombatClock::landing_seconds(const CombatAction& action, double world_ms, double native) {
    constexpr double raised = 0.64, hurry = 1.35;
    // Reaches 0.64 after about 474 ms and waits there until landing_at is known.
    if (!action.landing_at) return std::min(raised, std::max(0.0, world_ms - action.started_at) / 1000 * hurry);
    const double rest = std::max(1.0, action.end_at - *action.landing_at);
    // Spreads what is left of the clip from the landing to the end of the action: with native
    // 1.24, halfway shows 0.94.
    return raised + std::clamp((world_ms - *action.landing_at) / rest, 0.0, 1.0) * std::max(0.0, native - raised);
}

std::optional<CombatClock::Pose> CombatClock::pose(const CombatState& state, double world_ms) const {
    // A hurt pose goes before a fall here, though phase ranks them the other way round.
    if (state.hurt && world_ms < state.hurt->until) return Pose{state.hurt->clip, state.hurt->time, state.sequence};
    if (const auto fall = reaction(state, world_ms)) return fall;
    const std::string_view clip = action_clip(state, world_ms);
    if (clip.empty()) return {};
    const double native = native_seconds(clip);
    if (!state.acts(world_ms))  // the guard breathes with everybody's clock
        return Pose{clip, std::fmod(world_ms / 1000, native), state.action ? state.action->seq : state.sequence};

    const CombatAction& action = *state.action;
    const Move* move = move_for(action);
    if (move && (move->pulse || move->chain)) return Pose{clip, move_seconds(*move, action, world_ms), action.seq};
    if (action.hits_landing) return Pose{clip, landing_seconds(action, world_ms, native), action.seq};
    // A move lasts the sum of its frames, with the recovery that fits the outcome, and the clip is
    // stretched over it: 30 frames of 20 ms make 600, so 300 ms shows the middle. Without a move
    // the action's own span serves.
    const double frames =
        move ? move->startup + move->active + (action.hit_confirmed ? move->recovery_hit : move->recovery_whiff) : 0;
    const double duration = frames > 0 ? frames * book_.frame_ms() : action.end_at - action.started_at;
    return Pose{clip, std::min(action.elapsed_ms(world_ms) / std::max(0.000001, duration), 1.0) * native, action.seq};
}

// Works out what is left now from the last stored value, without storing it. Rest counts from the
// later of updated_at and regen_at: with 1000 and 1500, the time 2500 gives one second's worth.
double CombatClock::stamina(const CombatState& state, double world_ms) const {
    if (world_ms < state.updated_at) return state.stamina;
    if (state.guard)
        return std::max(0.0, state.stamina - (world_ms - state.updated_at) / 1000 * book_.resources().guard_drain);
    const double rested = (world_ms - std::max(state.updated_at, state.regen_at)) / 1000;
    return rested > 0 ? std::min(state.max_stamina, state.stamina + rested * book_.resources().stamina_back)
                      : state.stamina;
}

std::string_view CombatClock::jump_refusal(const CombatState& state, double world_ms, bool airborne) const {
    const double left = stamina(state, world_ms);
    // The time of recovery may have passed while the state still shows no health or the old
    // action; such a fighter counts as up. A recover_at of 0 doesn't.
    const bool up_again = world_ms >= state.updated_at && state.recover_at > 0 && world_ms >= state.recover_at;
    // Guarding drains stamina between updates, so the guard can be found broken here before the
    // state says so.
    const bool guard_broken = state.guard && left <= 0 && world_ms >= state.updated_at;
    if (state.health.value_or(0) <= 0 && !up_again) return "Wait until you're back on your feet";
    if (world_ms < state.stagger_until || guard_broken) return "Dizzy. Give it a second";
    if (airborne) return "Land before using this action";
    if (state.hurt && world_ms < state.hurt->until) return "Too early. Press a moment later";
    if (state.acts(world_ms) && !up_again) {
        const CombatAction& action = *state.action;
        double free_at = action.end_at;
        // A confirmed hit with a known move sets its own time for the jump, at least a frame after
        // active_at: with freeze_until 1200, jump_after_hit 50, active_at 1100 and a frame of 16
        // ms that is 1250, whatever end_at says.
        if (action.hit_confirmed && move_for(action)) {
            const double freeze = action.freeze_until.value_or(0);
            free_at = std::max((freeze > 0 ? freeze : action.active_at) + book_.timing().jump_after_hit,
                               action.active_at + book_.frame_ms());
        }
        if (world_ms < free_at) return "Finish this blow first";
    }
    return left < book_.resources().jump ? "Out of breath. Wait a moment" : "";
}

}  // namespace game
