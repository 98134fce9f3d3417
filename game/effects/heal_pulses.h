#pragma once
// A heal that the world confirms shows at the feet of who gave it and who got it.
#include "game/combat/combat_controller.h"
#include "game/live/live_controller.h"

namespace game {

class HealPulses {
public:
    HealPulses(const CombatController& combat, const LiveController& live) : combat_(combat), live_(live) {}

    void read(double seconds);  // after each update of the world
    void draw(const engine::Painter& painter, const Moment& now);
    void clear() { pulses_.clear(); }

private:
    struct Pulse {
        std::string actor_id;
        double since;  // seconds of the game
    };

    const CombatController& combat_;
    const LiveController& live_;
    std::vector<Pulse> pulses_;
};

}  // namespace game
