#pragma once
// Draws the starting area from the baked files as the game shows it, 1280 × 720, to be looked at.
#include "art/core/bakery.h"
#include "art/core/picture.h"

namespace art::preview {

struct Moment {
    bool night = false;
    double x = 10.5, z = 9.3;  // where the player stands
    int quarter = 0;           // of a turn, that the view is turned by
};
Picture starting_area(Tray& tray, const Moment& moment);

}  // namespace art::preview
