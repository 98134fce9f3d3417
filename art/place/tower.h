#pragma once
// The company tower behind the meadow, a wall for each side. It steps back as it rises, so that the sky shows beside
// it.
#include "art/core/picture.h"
#include "art/core/view.h"

namespace art::place {

struct Facade {
    Picture picture;
    double half_width, height;  // metres
};
Facade paint_front(const View& view);  // with the door
Facade paint_side();                   // the three others

}  // namespace art::place
