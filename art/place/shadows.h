#pragma once
// The shadow that a tree throws on the ground, seen from above.
#include "art/core/picture.h"
#include "art/place/models.h"

namespace art::place {

// The way sunlight goes where trees throw their baked shadows; their reader accepts no other.
inline constexpr double mask_sun[3] = {0.3461886, -0.5735764, -0.7424039};

struct ShadowMask {
    Picture picture;                            // white where it is dark
    double x = 0, z = 0, width = 0, depth = 0;  // metres on the ground, from the foot of the tree
};
ShadowMask shadow_of(const Model& tree, const View& view);

}  // namespace art::place
