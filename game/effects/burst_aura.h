#pragma once
// A ring of light and falling petals about who has taken the second form.
#include "engine/canvas/painter.h"

namespace game {

// In logical pixels around the feet, `seconds` after it began.
void draw_burst_aura(engine::Painter painter, double seconds, int petals);

}  // namespace game
