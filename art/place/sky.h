#pragma once
// What lies beyond the meadow. Clouds and city are drawn two screen pixels a texel, and a quarter turn of the view
// moves them 512 texels to the right; moon and stars are drawn one screen pixel a texel.
#include "art/core/picture.h"

namespace art::place {

// 512 × 128: the moon (0, 0, 64, 64); four stars of 16 × 16 from (0, 64); far clouds on the horizon (64, 64, 64, 16);
// six sky colours from the top to the horizon, by day from (128, 0), by night from (128, 1); and a belt of clouds that
// repeats sideways (0, 80, 512, 48), in the colours of the day.
Picture paint_sky();

// Three rows of trees in the mist, by day and by night below each other: the farthest first. The game moves each by its
// own distance.
Picture paint_woods(std::uint32_t day_mist, std::uint32_t night_mist);

// 2048 × 256: the skyline all around, standing on the horizon; above by day, below by night.
Picture paint_city();
// The same on an evening, with its windows lit.
Picture paint_evening_city();

}  // namespace art::place
