#pragma once
// A column of gold light behind who has reached a new level, a ring on the ground, and rising stars.
#include "engine/canvas/painter.h"

namespace game {

// Pens in logical pixels around the feet, behind the figure and before it. `seconds` after it began; nothing before
// and once it is over.
void draw_level_up(engine::Painter behind, engine::Painter before, double seconds);

}  // namespace game
