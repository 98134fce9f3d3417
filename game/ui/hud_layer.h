#pragma once
// What a feature shows over the world: controls that stand where HudSpace tells, in its pixels.
#include "engine/ui/ui.h"
#include "game/ui/hud_space.h"

namespace game {

class HudLayer {
public:
    static constexpr int order = 2;  // of the canvas

    explicit HudLayer(engine::Ui& ui) : layer_(ui.add<engine::Layer>(order)), canvas_(layer_->add()) {}
    void lay_out(const HudSpace& space) {
        canvas_.set_scale(space.scale);
        canvas_.place({0, 0, space.size.x, space.size.y});
    }
    engine::Control& canvas() { return canvas_; }

private:
    engine::Owned<engine::Layer> layer_;
    engine::Control& canvas_;
};

}  // namespace game
