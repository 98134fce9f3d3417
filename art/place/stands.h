#pragma once
// Pictures of things that stand somewhere, and pages that hold many of them.
#include <array>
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

// As coloured light shows it: percent of red, green and blue. What shines by itself stays as it is.
std::uint32_t dipped(std::uint32_t colour, const std::array<int, 3>& percent);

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
