#pragma once
// The ground of a floor as one picture: its tiles, carpets and light, and the shade under everything that stands there.
// What looks otherwise by night lies on it.
#include "art/rooms/plan.h"

namespace art::rooms {

// So far beyond a floor reaches what is left of its walls where they are seen from outside.
inline constexpr double sill = 0.5;

// Row 0 is the far edge.
Picture paint_ground(const Plan& plan, const Area& area);

}  // namespace art::rooms
