#pragma once
// Players who are struck light up in red for a moment and give way, the own one too.
#include "game/avatar/avatar.h"
#include "game/combat/combat_controller.h"
#include "game/view/moment.h"

namespace game {

class Wounds {
public:
    explicit Wounds(const CombatController& combat) : combat_(combat) {}

    void read(double seconds);  // after each update of the world
    void update(const Moment& now);
    Jolt jolt(std::string_view actor_id, double seconds) const;

private:
    struct Wound {
        std::size_t actor;  // digest of the id
        double at;          // seconds of the game
        engine::Vec3 place, from;
        engine::Vec2 way{};  // on the screen, in pixels of the art
    };
    const CombatController& combat_;
    std::vector<Wound> fresh_;
};

}  // namespace game
