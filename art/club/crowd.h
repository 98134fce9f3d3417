#pragma once
// Who dances in the club: 24 robots of four bodies in six colours, and the one at the turntables.
#include "art/club/club.h"

namespace art::club {

enum class Hop { rest, up, down };
inline constexpr int hops = 3, crowd_size = 24, dj = 24;

// side: eighths of a circle from the viewer toward the right edge of the picture.
Stand draw_robot(int figure, Hop pose, int side, const View& view);

struct Dancer {
    const char* name;
    double x, z;
    int turn;             // eighths that it looks past the door, toward the east
    double delay, lasts;  // seconds from a beat to its hop, and of the hop
};
extern const Dancer dancers[crowd_size];

}  // namespace art::club
