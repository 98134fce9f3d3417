#pragma once
// What a feature shows over the world: controls that stand where HudSpace tells, in its pixels.
#include "engine/ui/ui.h"
#include "game/ui/hud_space.h"
#include "game/view/draw_order.h"

namespace game {

class HudLayer {
public:
    enum class WhileEditing : bool { hidden, shown };  // when a game master paints the land

    explicit HudLayer(engine::Ui& ui, WhileEditing then = WhileEditing::hidden)
        : layer_(ui.add<engine::Layer>(layer::hud)), canvas_(layer_->add()), then_(then) {}
    void lay_out(const HudSpace& space) {
        layer_->set_visible(!space.editing || then_ == WhileEditing::shown);
        canvas_.set_scale(space.scale);
        canvas_.place({0, 0, space.size.x, space.size.y});
    }
    void raise() { layer_->ui()->raise(*layer_); }  // above what others show
    engine::Control& canvas() { return canvas_; }

private:
    engine::Owned<engine::Layer> layer_;
    engine::Control& canvas_;
    WhileEditing then_;
};

}  // namespace game
