#pragma once
// Windows in the back wall, through which the low sun throws its patches toward the viewer. Their columns are those of
// the screen.
#include "art/gallery/stage.h"

namespace art::gallery {

struct Opening {
    double left, right, low, high;  // heights in units
    int across, down;               // how many panes
};
using Windows = std::vector<Opening>;

void let_sun_through(Stage& stage, const Windows& windows, Vec3 to_key);
void cut_windows(Canvas& wall, const Windows& windows, Paint frame, Paint edge, const View& view);

}  // namespace art::gallery
