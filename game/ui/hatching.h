#pragma once
// Slanted lines over a ground: the heads of a game master's dialogs, and news that aren't good.
#include "engine/canvas/painter.h"

namespace game {

void draw_hatching(engine::Painter painter, const engine::Rect& area, engine::Color color);

}  // namespace game
