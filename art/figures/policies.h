#pragma once
// The documents above the packages: who is drawn with what, and the chain of digests that the game checks.
#include "art/core/bakery.h"

namespace art {

void write_wearer(Tray& tray);    // before any package: the model, how it moves, and the recipe that all packages name
void write_policies(Tray& tray);  // after all of them

}  // namespace art
