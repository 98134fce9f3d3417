#pragma once
// The dark between two places: there at once, and then it lifts.
#include "engine/canvas/painter.h"
#include "game/view/draw_order.h"

namespace game {

class Curtain {
public:
    void fall() { since_ = 0; }
    void update(double dt) { since_ += dt; }
    void draw(const engine::Painter& painter, const engine::Rect& view) const {
        const auto left = static_cast<float>(1 - since_ / lifts_for);
        if (left > 0) painter.on_layer(layer::curtain).rect(view, engine::Color::rgb(0x0b1325).faded(left));
    }

private:
    static constexpr double lifts_for = 0.3;  // seconds
    double since_ = lifts_for;
};

}  // namespace game
