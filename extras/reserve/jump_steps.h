#pragma once
// A jump with a take-off and a landing that take their time, and blows from the air that dive.
#include "game/combat/combat_state.h"
#include "game/movement/locomotion.h"

namespace reserve {

struct JumpSteps {
    enum class Phase : std::uint8_t { ground, takeoff, air, land };
    Phase phase = Phase::ground;
    double seconds = 0;  // in the phase
    double y = 0, vertical_speed = 0;

    void enter(Phase next) { phase = next, seconds = 0; }  // who finds the floor calls this to land
    void step(const game::Locomotion::Rules& rules, double dt) {
        seconds += dt;
        if (phase == Phase::takeoff && seconds >= rules.takeoff_hold) {
            enter(Phase::air);
            vertical_speed = rules.jump_speed;
        } else if (phase == Phase::air) {
            y += (vertical_speed - rules.gravity * dt / 2) * dt;
            vertical_speed -= rules.gravity * dt;
        } else if (phase == Phase::land && seconds >= rules.landing_duration) {
            enter(Phase::ground);
        }
    }
};

class Dives {
public:
    static engine::Result<Dives> load(const engine::Package& package) {
        return read_document(package, "jump-v14.json", [](const engine::JsonReader& read) {
            Dives dives;
            for (const engine::JsonReader& variant : read["variants"].members())
                dives.speeds_[variant.key()] = variant["speed"].number();
            return dives;
        });
    }
    // The vertical speed that a fighter in the air then has, until the blow has landed.
    double descent(const game::CombatState& state, double vertical_speed, double now) const {
        if (!state.acts(now) || state.action->landing_at) return vertical_speed;
        const auto dive = speeds_.find(state.action->ability_id + "|" + state.action->variant_id);
        return dive == speeds_.end() ? vertical_speed : std::min(vertical_speed, -dive->second);
    }

private:
    std::map<std::string, double> speeds_;  // metres a second downwards, by "ability|variant"
};

}  // namespace reserve
