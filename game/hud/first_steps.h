#pragma once
// What a newcomer may not know yet, said once, when it would help.
#include "game/hud/quickbar.h"

namespace game {

class FirstSteps {
public:
    FirstSteps(const Foreground& front, WorldLink world, const CombatController& combat, const Quickbar& quickbar,
               const KeyBindings& keys)
        : front_(front), world_(world), combat_(combat), quickbar_(quickbar), keys_(keys) {}
    void update(const Moment& now, const Inventory* owned);

private:
    void greet();  // once in a character's life
    bool stands_still(const Moment& now);
    bool chose_keys() const;  // to walk with

    const Foreground& front_;
    const WorldLink world_;
    const CombatController& combat_;
    const Quickbar& quickbar_;
    const KeyBindings& keys_;
    std::optional<engine::Vec2> start_;
    double waits_ = 0;  // seconds
    bool star_is_full_ = false;
    bool greeted_ = false;
    bool knows_walking_ = false, knows_potions_ = false, knows_second_form_ = false;
};

}  // namespace game
