#pragma once
// Draws the starting area from the baked files as the game shows it, 1280 × 720, to be looked at.
#include "art/core/bakery.h"
#include "art/core/picture.h"

namespace art::preview {

// A building's side, as long as its picture is wide: 24 texels a metre.
struct Wall {
    Picture art;
    double x, z;          // of its lower left corner
    double way_x, way_z;  // from there along it, a metre long; its front lies to the right of that
};

struct Guest {
    double x, z;
    Sprite sprite;
};

struct Moment {
    bool night = false;
    double x = 10.5, z = 9.3;  // where the player stands
    int quarter = 0;           // of a turn, that the view is turned by
    std::vector<Wall> walls = {};
    std::vector<Guest> guests = {};
    std::function<std::uint32_t(double x, double z)> marks = {};  // what else lies on the ground; 0 is nothing
};
Picture starting_area(Tray& tray, const Moment& moment);

}  // namespace art::preview
