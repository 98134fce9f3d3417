#pragma once
// How long an action has run where the world doesn't count its pauses: a blow that hits stands still at the moment of
// contact, whenever that was, and then leaves out the pause.
#include "game/combat/combat_state.h"

namespace reserve {

inline double elapsed(const game::CombatAction& action, double now, double pause_ms = 0) {
    const double freeze = action.freeze_until.value_or(0);
    if (action.hit_confirmed && now <= freeze) return action.active_at - action.started_at;
    double pause = 0;
    if (action.hit_at)
        pause = std::min(std::max(0.0, now - *action.hit_at), (freeze > 0 ? freeze : *action.hit_at) - *action.hit_at) +
                pause_ms;
    return std::max(0.0, now - action.started_at - pause);
}

}  // namespace reserve
