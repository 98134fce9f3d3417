#pragma once
// What a newcomer may not know yet, said once, when it would help.
#include "game/hud/quickbar.h"

namespace game {

class FirstSteps {
public:
    FirstSteps(const DesignTheme& theme, const CombatController& combat, const Quickbar& quickbar, Toasts& toasts)
        : theme_(theme), combat_(combat), quickbar_(quickbar), toasts_(toasts) {}
    void update(const Moment& now, const Inventory* owned);

private:
    bool stands_still(const Moment& now);

    const DesignTheme& theme_;
    const CombatController& combat_;
    const Quickbar& quickbar_;
    Toasts& toasts_;
    std::optional<engine::Vec2> start_;
    double waits_ = 0;  // seconds
    bool star_is_full_ = false;
    bool knows_own_kind_ = false;  // as the plate names it
    bool knows_walking_ = false, knows_potions_ = false, knows_second_form_ = false;
};

}  // namespace game
