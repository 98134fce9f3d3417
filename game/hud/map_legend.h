#pragma once
// What the signs of the map mean: a small button at its rim opens the list, and a press anywhere else closes it.
#include "engine/ui/button.h"
#include "game/ui/hud_layer.h"
#include "game/ui/interface.h"

namespace game {

struct MinimapPolicy;

class MapLegend {
public:
    MapLegend(HudLayer& layer, engine::Control& map, const Interface& interface, const MinimapPolicy& policy);

    void lay_out(const HudSpace& space, engine::Vec2 opener);  // where its middle is, on the map
    void set_open(bool open);
    bool input(const engine::InputEvent& event);  // early; true: Escape closed it

private:
    HudLayer& layer_;
    engine::Button& opener_;
    engine::Control& panel_;
    engine::Control* title_ = nullptr;
    engine::Grid* rows_ = nullptr;
};

}  // namespace game
