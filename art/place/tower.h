#pragma once
// The company tower behind the meadow, a wall for each side. It steps back as it rises, so that the sky shows beside
// it.
#include <vector>

#include "art/core/picture.h"

namespace art::place {

inline constexpr double tower_width = 66, tower_depth = 82, tower_height = 40;  // metres

struct Facade {
    Picture picture;
    double half_width, height;  // metres
    struct Ledge {
        double from, to, height;  // from the middle
    };
    std::vector<Ledge> ledges;  // where bushes grow, from left to right
};
Facade paint_front();  // with the door
Facade paint_side();   // the three others

}  // namespace art::place
