#pragma once
// Whether a fighter may jump now, and why not: its state as it has become since the world wrote it.
#include "game/combat/combat_clock.h"

namespace game {

class JumpRules {
public:
    static engine::Result<JumpRules> load(const engine::Package& package);

    // What the player reads; empty: go on.
    std::string_view refusal(const CombatState& state, const CombatClock& clock, double now) const;
    double stamina(const CombatState& state, double now) const;  // with what came back or drained since

private:
    double stamina_regen_ = 0, guard_drain_ = 0;  // a second
    double jump_stamina_ = 0, follow_through_ms_ = 0, frame_ms_ = 0;
};

}  // namespace game
