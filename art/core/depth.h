#pragma once
// How nearness is stored beside colours: 16 bits, red × 256 + green, and less is nearer. What shades and merges sprites
// reads it as metres from the camera.
#include "art/core/picture.h"
#include "art/core/view.h"

namespace art {

inline constexpr double depth_range = 65534.0 / (8 * 16 * 48);  // metres that 65534 stand for

// `distance`: metres from the camera to the point that the sprite stands on.
int depth_code(int depth, double distance, const View& view);

// The depth page that belongs to coloured(sprite); 0 where nothing is.
Picture depths(const Grid<Pixel>& sprite, double distance, const View& view);

}  // namespace art
