#pragma once
// Rings of gold and rising sparks about who has reached a new level.
#include "engine/canvas/painter.h"

namespace game {

// In logical pixels around the feet, `seconds` after it began; nothing once it is over.
void draw_level_up(engine::Painter painter, double seconds);

}  // namespace game
