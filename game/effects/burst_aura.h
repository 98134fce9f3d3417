#pragma once
// Flames of blossom behind whoever has taken the second form, and petals that circle up around them.
#include "engine/canvas/painter.h"

namespace game {

// Pens in logical pixels around the feet, behind the figure and before it. `seconds` since it began and until it ends.
void draw_burst_aura(engine::Painter behind, engine::Painter before, double seconds, double left, int petals);

}  // namespace game
