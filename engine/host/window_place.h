#pragma once
// Where a window lies on the player's desktop and how large it is: kept between runs, and fitted to today's screens.
#include <span>

#include "engine/base/geometry.h"
#include "engine/base/json.h"

namespace engine {

struct WindowPlace {
    Rect area;  // from the corner of its frame, and as large as what that holds; empty: nobody has moved it yet
    bool maximised = false, full_screen = false;

    static WindowPlace read(const Json& json);  // what makes no sense is not there
    Json write() const;

    // `rooms`: what panels leave of each screen, the first one first. A size that doesn't fit any more is chosen anew.
    WindowPlace fitted(std::span<const Rect> rooms) const;

    friend bool operator==(const WindowPlace&, const WindowPlace&) = default;
};

}  // namespace engine
