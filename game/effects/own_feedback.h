#pragma once
// What the player feels: the own figure sways and reddens when hurt, and the screen darkens when it falls.
#include "engine/app/services.h"
#include "engine/ui/containers.h"
#include "engine/ui/ui.h"
#include "game/avatar/avatar.h"
#include "game/combat/combat_controller.h"
#include "game/ui/hud_space.h"
#include "game/view/moment.h"

namespace game {

class OwnFeedback {
public:
    OwnFeedback(engine::Services& services, const CombatController& combat);

    void read(std::string_view self, double seconds);  // after each update of the world
    void update();
    void draw(const engine::Painter& painter, const Moment& now) const;
    void lay_out(const HudSpace& space);

    bool dead() const { return dead_; }
    Jolt jolt(double seconds) const;  // of the own figure

private:
    const CombatController& combat_;
    engine::Owned<engine::Layer> layer_;
    engine::Control& canvas_;
    engine::Column& words_;
    double hurt_at_ = -10;  // seconds of the game
    bool dead_ = false;
};

}  // namespace game
