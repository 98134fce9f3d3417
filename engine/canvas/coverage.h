#pragma once
#include "engine/canvas/truetype.h"

namespace engine {

// How much of each pixel a glyph covers, 0 to 255. Pixels count from the pen's place on the baseline, y down.
struct Coverage {
    int left = 0, top = 0, width = 0, height = 0;
    Bytes pixels;
};

// Empty when the glyph would be larger than `limit` pixels in either direction.
Coverage cover(const TrueType::Outline& outline, double scale_x, double scale_y, int limit);

}  // namespace engine
