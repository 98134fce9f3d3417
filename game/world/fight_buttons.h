#pragma once
// Strike, kick, pulse, burst and dash under the right thumb, each with its key.
#include "game/controls/key_bindings.h"
#include "game/ui/glass_button.h"
#include "game/ui/hud_layer.h"
#include "game/ui/interface.h"

namespace game {

class FightButtons {
public:
    FightButtons(engine::Ui& ui, const Interface& interface, const std::function<void(Action)>& press);
    void lay_out(const HudSpace& space);

private:
    struct Place {
        GlassButton& button;
        int column, row;
    };
    HudLayer layer_;
    std::vector<Place> places_;
};

}  // namespace game
