/*
 * Works out where the controls over the world stand, in canvas units whose size `of` derives from
 * the display. The plate hangs from the upper left corner, while the cells, the turn strip and the
 * stick are measured from the lower edge. The quick buttons fit themselves between these, and the
 * banner's place follows from them, the friends' list and the map. Rectangles are computed anew at
 * each call, so `friends`, `map_left` and the like must be set before asking for what depends on
 * them.
 */
#include "game/ui/hud_space.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Rect;

namespace {

constexpr double shorter_side = 720, least_side = 540;  // logical: there is no room for all on less
constexpr double reach = 1400;                          // width of the middle part in which the hands find everything
constexpr engine::Vec2 plate_size{148, 196};
constexpr double margin = 16, quick_gap = 4, least_quick = 72;

// Pixels of the screen to two of the canvas.
double pixel_of(const engine::Screen& screen) {
    const double side = std::min(screen.width, screen.height), exact = 2 * side / shorter_side,
                 whole = whole_pixels(exact);
    // Whole pixels are given up when they would leave too little room. With a side of 1000,
    // `exact` is 2.78; were `whole` 4, only 500 units would remain, so `exact` is taken and gives
    // 720.
    return 2 * side / whole < least_side ? exact : whole;
}

}  // namespace

HudSpace HudSpace::of(const engine::Display& display, const DesignTheme& theme) {
    const engine::Vec2 size = display.size();
    // `pixel` counts for two units, hence the half; dividing by the display's scale turns screen
    // pixels into logical ones. At 3 pixels and a display scale of 1.5, the result is 1.
    const double pixel = pixel_of(display.screen()), scale = pixel / 2 / display.scale();
    const engine::Insets safe = display.safe_area();
    return {.size = size / scale,
            .scale = scale,
            .safe_area = {safe.left / scale, safe.top / scale, safe.right / scale, safe.bottom / scale},
            .touch = display.screen().touch,
            .finger = theme.target_height() / scale,
            .letters = std::max(18.0, theme.small_font() / scale),
            .plate_scale = display.screen().touch ? (pixel + 1) / pixel : 1};
}

Rect HudSpace::menu_button() const {
    constexpr engine::Vec2 least{156, 46};
    constexpr double edge = 24;
    return {size.x - safe_area.right - edge - least.x, menu_top, least.x, std::max(least.y, finger)};
}

// A phone is held at its edges.
double HudSpace::hand_inset(double safe) const { return touch ? safe : std::max(safe, (size.x - reach) / 2); }

double HudSpace::cell_size() const { return std::max(76.0, finger); }

// Columns run from 0 to 2 and rows from 0 to 1, counted back from the lower right: cell (2, 1) is
// the one in the corner.
Rect HudSpace::cell(int column, int row) const {
    const double edge = cell_size(), step = edge + gap;
    return {size.x - hand_inset(safe_area.right) - 24 - edge - (2 - column) * step,
            size.y - safe_area.bottom - 12 - edge - (1 - row) * step, edge, edge};
}

Rect HudSpace::turn_strip() const {
    const Rect first = cell(0, 0);
    const double height = std::max(48.0, finger);
    return {first.x, first.y - gap - height, cell(2, 0).right() - first.x, height};
}

double HudSpace::stick_radius() const { return cell_size() * 70 / 76; }

engine::Vec2 HudSpace::stick_center() const {
    const double radius = stick_radius(), below = touch ? 16 : 40;  // room for a line of text
    return {hand_inset(safe_area.left) + 34 + radius, size.y - safe_area.bottom - below - radius};
}

Rect HudSpace::plate() const {
    return {safe_area.left + margin, safe_area.top + margin, plate_size.x * plate_scale, plate_size.y * plate_scale};
}

HudSpace::Quick HudSpace::quick() const {
    const Rect above = plate(), strip = turn_strip();
    const double edge = std::max(least_quick, finger), step = edge + quick_gap;
    const auto at = [&](int column, int row) {
        return Rect{above.x + column * step, above.bottom() + quick_gap + row * step, edge, edge};
    };
    if (touch && upright()) {
        const double top = strip.y - gap - edge;
        return {{Rect{strip.right() - edge - step, top, edge, edge}, Rect{strip.right() - edge, top, edge, edge}},
                at(0, 0),
                at(1, 0)};
    }
    // Compares the bottom of a second row with the top of the stick. With a mouse, no safe area
    // and edges of 72, that row ends at 212 + 4 + 76 + 72 = 364. A canvas 720 high has the stick's
    // top at 540, so two rows fit; at 540 high it is 360, and all four go side by side.
    const bool low = at(0, 1).bottom() > stick_center().y - stick_radius();  // then all stand in a row
    if (touch)                                                               // the potions are nearest to the thumb
        return low ? Quick{{at(2, 0), at(3, 0)}, at(0, 0), at(1, 0)} : Quick{{at(0, 1), at(1, 1)}, at(0, 0), at(1, 0)};
    return low ? Quick{{at(0, 0), at(1, 0)}, at(2, 0), at(3, 0)} : Quick{{at(0, 0), at(1, 0)}, at(0, 1), at(1, 1)};
}

double HudSpace::hands_top() const { return touch ? quick().potions[0].y : turn_strip().y; }

bool HudSpace::friends_in_way() const {
    return !friends.empty() && !upright() && map_left.value_or(size.x) - friends.right() - 2 * margin < widest_banner;
}

Rect HudSpace::middle() const {
    // Friends in the way push the banner below their list, so it may then begin right after the
    // plate, as if there were none.
    const bool aside = friends.empty() || friends_in_way();
    const double left = upright() ? 0
                        : aside   ? plate().right()
                                  : friends.right(),
                 right = upright() ? size.x : map_left.value_or(size.x);
    // The height is 0 because only the top and the width are settled here. With the plate ending
    // at 164, no friends and no map, a canvas 1280 wide gives a left of 180 and a width of 1084.
    return {left + margin, banner_top(), right - left - 2 * margin, 0};
}

double HudSpace::banner_top() const {
    if (upright()) return quick().bag.bottom() + gap;
    return friends_in_way() ? friends.bottom() + gap : safe_area.top + 22;
}

}  // namespace game
