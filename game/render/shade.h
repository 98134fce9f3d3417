#pragma once
// The dark spot under a figure in a room, where light comes from everywhere.
#include "engine/canvas/painter.h"
#include "game/view/screen_mapping.h"

namespace game {

// `height`: of what it stands on, metres above the floor.
void draw_shade(const engine::Painter& painter, const ScreenMapping& screen, engine::Vec2 ground, double height = 0);

}  // namespace game
