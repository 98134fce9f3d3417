/*
 * Decides from the last reported state and the present time whether a jump may start. `stamina`
 * carries the reported value forward to now, and `refusal` weighs it together with the stamps of
 * the state. The reasons are tried in a fixed order, and the first that applies is the answer.
 * Neither method changes the state.
 */
#include "game/combat/jump_rules.h"

#include <algorithm>

namespace game {

engine::Result<JumpRules> JumpRules::load(const engine::Package& package) {
    return engine::read_document(package, "jump-v14.json", [](const engine::JsonReader& json) {
        const engine::JsonReader policy = json["policy"], resources = policy["resources"];
        JumpRules rules;
        rules.stamina_regen_ = resources["staminaRegenPerSecond"].number();
        rules.guard_drain_ = resources["guardDrainPerSecond"].number();
        rules.jump_stamina_ = policy["jump"]["stamina"].number();
        rules.frame_ms_ = json["frameMs"].number();
        // Counts in frames, so it needs `frame_ms_` to be read first.
        rules.follow_through_ms_ = json["followThroughFrames"].number() * rules.frame_ms_;
        return rules;
    });
}

double JumpRules::stamina(const CombatState& state, double now) const {
    if (now < state.updated_at) return state.stamina;
    // A raised guard only drains; nothing comes back meanwhile.
    if (state.guard) return std::max(0.0, state.stamina - (now - state.updated_at) / 1000 * guard_drain_);
    // Recovery starts at the later of the report and `regen_at`. With 40 left, 20 a second, a
    // report at 1000 and `regen_at` 2000, time 3500 gives 1.5 seconds and so 70.
    const double rested = (now - std::max(state.updated_at, state.regen_at)) / 1000;
    return rested > 0 ? std::min(state.max_stamina, state.stamina + rested * stamina_regen_) : state.stamina;
}

std::string_view JumpRules::refusal(const CombatState& state, const CombatClock& clock, double now) const {
    const double left = stamina(state, now);
    // Once the time of recovery has passed, the reported health and action are out of date and no
    // longer stand in the way.
    const bool up_again = now >= state.updated_at && state.recover_at > 0 && now >= state.recover_at;
    const bool guard_broken = state.guard && left <= 0 && now >= state.updated_at;
    if (state.health.value_or(0) <= 0 && !up_again) return "Wait until you're back on your feet";
    if (now < state.stagger_until || guard_broken) return "Dizzy. Give it a second";
    if (state.hurt && now < state.hurt->until) return "Too early. Press a moment later";
    if (state.acts(now) && !up_again) {
        const CombatAction& action = *state.action;
        double free_at = action.end_at;
        // A blow that hit frees the fighter after its follow-through, counted from the end of the
        // freeze, or from `active_at` without one. A freeze until 1300 and 200 of follow-through
        // allow a jump at 1500, even if `end_at` is 1800.
        if (action.hit_confirmed && clock.move_for(action)) {
            const double freeze = action.freeze_until.value_or(0);
            free_at =
                std::max((freeze > 0 ? freeze : action.active_at) + follow_through_ms_, action.active_at + frame_ms_);
        }
        if (now < free_at) return "Finish this blow first";
    }
    return left < jump_stamina_ ? "Out of breath. Wait a moment" : "";
}

}  // namespace game
