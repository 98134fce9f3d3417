#pragma once
// The glass over the world: a canvas 720 high on every screen, which grows with it.
#include "engine/app/display.h"

namespace game {

struct HudSpace {
    engine::Vec2 size;         // logical pixels
    double scale = 1;          // screen pixels to one of them
    engine::Insets safe_area;  // what notches and bars cover, logical pixels
    bool touch = false;

    static HudSpace of(const engine::Display& display);
    bool upright() const { return size.x < size.y; }
};

}  // namespace game
