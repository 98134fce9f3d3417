#pragma once
// What the player feels: the own figure sways and reddens when hurt, until it falls.
#include "game/avatar/avatar.h"
#include "game/combat/combat_controller.h"
#include "game/view/screen_mapping.h"

namespace game {

class OwnFeedback {
public:
    explicit OwnFeedback(const CombatController& combat) : combat_(combat) {}

    void read(std::string_view self, double seconds);  // after each update of the world
    void update();

    bool dead() const { return dead_; }
    Jolt jolt(double seconds) const;  // of the own figure

private:
    const CombatController& combat_;
    double hurt_at_ = -10;  // seconds of the game
    bool dead_ = false;
};

}  // namespace game
