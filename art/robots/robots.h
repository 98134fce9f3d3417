#pragma once
// The company's robots: 24 of four bodies in six colours, and the one at the club's turntables. By day they work in the
// tower.
#include "art/place/models.h"
#include "art/place/stands.h"

namespace art::robots {

enum class Hop { rest, up, down };
inline constexpr int hops = 3, crowd = 24, dj = 24;
extern const char* const names[crowd];

// side: eighths of a circle from the viewer toward the right edge of the picture.
place::Stand draw(int figure, Hop pose, int side, const View& view);

}  // namespace art::robots
