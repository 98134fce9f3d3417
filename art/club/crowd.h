#pragma once
// Who dances in the club, and where.
#include "art/club/club.h"
#include "art/robots/robots.h"

namespace art::club {

using robots::dj;
using robots::Hop;
using robots::hops;
inline constexpr int crowd_size = robots::crowd;

// side: eighths of a circle from the viewer toward the right edge of the picture.
Stand draw_robot(int figure, Hop pose, int side, const View& view);

struct Dancer {
    double x, z;
    int turn;             // eighths that it looks past the door, toward the east
    double delay, lasts;  // seconds from a beat to its hop, and of the hop
};
extern const Dancer dancers[crowd_size];

}  // namespace art::club
