#pragma once
// Holds an attack that is pressed while the character takes off or still rises, until it is in the air.
#include "game/fighting/abilities.h"

namespace reserve {

class AttackBuffer {
public:
    struct Jump {
        bool taking_off = false, airborne = false;
        double vertical_speed = 0;
    };
    // The abilities have to outlive it. `patience_ms`: how long an attack waits.
    AttackBuffer(const game::Abilities& abilities, double patience_ms)
        : abilities_(abilities), patience_ms_(patience_ms) {}

    static bool is_attack(std::string_view verb) {
        return verb == "light" || verb == "heavy" || verb == "skill" || verb == "fire" || verb.starts_with("skill:");
    }
    // False: it is to be asked for at once.
    bool hold(std::string_view verb, const Jump& jump, double now, std::string_view target) {
        const bool rises = !jump.airborne && jump.vertical_speed > 0;
        if (!is_attack(verb) || !(jump.taking_off || rises)) return false;
        held_ = {std::string(verb), std::string(target), now + patience_ms_};
        return true;
    }
    // Each frame: the verb to ask for now, or nothing.
    std::optional<std::string> step(const Jump& jump, double now, std::string_view target, bool blocked,
                                    const game::CombatAccess& access) {
        if (!held_) return {};
        const game::Ability* ability = abilities_.resolve(held_->verb, access);
        const bool finds_anybody = ability && (ability->handler == "pulse" || ability->handler == "beam");
        if (now > held_->until || blocked || (held_->target != target && !finds_anybody)) held_.reset();
        if (!held_ || !jump.airborne) return {};
        return std::exchange(held_, std::nullopt)->verb;
    }
    void release() { held_.reset(); }

private:
    struct Held {
        std::string verb, target;
        double until = 0;  // milliseconds of the fight's clock
    };
    const game::Abilities& abilities_;
    const double patience_ms_;
    std::optional<Held> held_;
};

}  // namespace reserve
