#pragma once
#include "art/core/bakery.h"

namespace art::place {

// Everything that stands on the meadow at one and three times its size, in all four turns, and the ground from above.
void draw_sheet(Tray& tray);

}  // namespace art::place
