#pragma once
// The small things on the ground: tufts that sway, and fallen petals.
#include "art/core/picture.h"

namespace art::place {

// 4 × 4 cells of 32 × 32: a column for each kind, a row for each step of the wind. Tufts stand on the lower edge.
Picture paint_tufts();

// 2 × 2 cells of 128 × 128, each a drift of petals on 2.4 m of ground.
Picture paint_petals();

}  // namespace art::place
