/*
 * Works out how many pixels to draw from a named choice and the display's shape, and measures
 * pictures a second from time stamps. The size is asked for in full and then shrunk by one factor
 * for both sides, so the shape stays. The rate carries its state from call to call and starts
 * again after a pause or a break in time.
 */
#include "extras/reserve/display_policy.h"

#include <algorithm>
#include <cmath>

namespace reserve {

using engine::Vec2;

RenderSize render_size(std::string_view choice, Vec2 physical, Vec2 logical, bool touch) {
    constexpr double most_pixels = 2560 * 1440, few_pixels = 1'000'000, longest = 8192, density = 1.25;
    const double width = std::max(1.0, logical.x), height = std::max(1.0, logical.y);
    double most = most_pixels;
    Vec2 asked;
    if (choice == "native") {
        asked = {std::max(1.0, physical.x), std::max(1.0, physical.y)};
        most = asked.x * asked.y;
    } else if (choice == "auto") {
        const double lines = (touch ? 300 : 360) * density;
        asked = {width * lines / height, lines};
        most = few_pixels;
    } else {
        const double lines = choice == "1080" ? 1080 : choice == "1440" ? 1440 : 720;
        asked = Vec2{width, height} * lines / std::min(width, height);
    }
    // A 2:1 shape with "1440" asks for 2880 x 1440, more than 2560 x 1440 pixels in all, so part
    // is about 0.943 and 2715 x 1357 remain.
    const double part = std::min({1.0, std::sqrt(most / (asked.x * asked.y)), longest / asked.x, longest / asked.y});
    const auto whole = [part](double side) { return std::max(1, static_cast<int>(side * part)); };
    const int lines = whole(asked.y);
    return {whole(asked.x), lines, lines / std::max(1.0, physical.y), part < 0.9999};
}

void FrameRate::sample(double now, bool paused) {
    constexpr double longest_gap = 1500, window = 1000;
    if (paused) return void(*this = {});
    // Both times are set together, so previous_ can be read once start_ is there. A clock that
    // stands still or runs back starts afresh too.
    if (!start_ || now - *previous_ > longest_gap || now <= *previous_) {
        *this = {};
        start_ = previous_ = now;
        return;
    }
    previous_ = now;
    ++frames_;
    if (now - *start_ < window) return;
    rate_ = frames_ * 1000 / (now - *start_);
    frames_ = 0;
    start_ = now;
}

}  // namespace reserve
