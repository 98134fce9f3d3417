#pragma once
// For who draws in three dimensions: how many pixels that takes by the player's choice of a resolution, and how many
// pictures a second come of it.
#include <optional>
#include <string_view>

#include "engine/base/geometry.h"

namespace reserve {

struct RenderSize {
    int width = 1, height = 1;
    double scale = 1;      // of the display's own height
    bool limited = false;  // less than was asked for
};
// "auto", "720", "1080", "1440" or "native", as preferences keep it; the shorter side has so many lines. `logical`
// tells the shape.
RenderSize render_size(std::string_view choice, engine::Vec2 physical, engine::Vec2 logical, bool touch);

class FrameRate {
public:
    void sample(double now, bool paused);      // in each frame, milliseconds
    double measured() const { return rate_; }  // in the last whole second

private:
    std::optional<double> start_, previous_;
    int frames_ = 0;
    double rate_ = 0;
};

}  // namespace reserve
