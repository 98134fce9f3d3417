#pragma once
// Pictures of things that stand somewhere, and pages that hold many of them.
#include <string>
#include <vector>

#include "art/core/bakery.h"
#include "art/core/picture.h"

namespace art::place {

struct Stand {
    Picture art;
    int foot_x = 0, foot_y = 0;  // the pixel that lies on its place
    friend bool operator==(const Stand&, const Stand&) = default;
};

class StandPage {
public:
    // Gives its number among the frames. Equal pictures share one.
    std::size_t add(Stand stand);
    // Frames are {"rect", "pivotPixels"}.
    std::vector<engine::Json> lay(Picture& page) const;
    std::vector<engine::Json> write(Tray& tray, const std::string& file) const;

private:
    std::vector<Stand> stands_;
};

}  // namespace art::place
