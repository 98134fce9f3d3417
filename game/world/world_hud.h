#pragma once
// What lies over the world at all times: the way into the menu, and the strip that turns the view.
#include "game/controls/turn_strip.h"
#include "game/ui/glass_button.h"
#include "game/ui/hud_layer.h"
#include "game/ui/interface.h"

namespace game {

class WorldHud {
public:
    struct Uses {
        std::function<void()> menu;
        std::function<void(int quarters)> turn;
    };
    WorldHud(engine::Ui& ui, const Interface& interface, TurnStrip::Gesture gesture, const Uses& uses);
    void lay_out(const HudSpace& space);

private:
    HudLayer layer_;
    GlassButton& menu_;
    TurnStrip& turn_;
};

}  // namespace game
