#include "game/ui/hud_space.h"

#include <algorithm>

namespace game {

using engine::Rect;

namespace {

constexpr double shorter_side = 720;
constexpr double reach = 1400;  // width of the middle part in which the hands find everything

}  // namespace

HudSpace HudSpace::of(const engine::Display& display, const DesignTheme& theme) {
    const engine::Vec2 size = display.size();
    const double scale = std::min(size.x, size.y) / shorter_side;
    const engine::Insets safe = display.safe_area();
    return {.size = size / scale,
            .scale = scale,
            .safe_area = {safe.left / scale, safe.top / scale, safe.right / scale, safe.bottom / scale},
            .touch = display.screen().touch,
            .finger = theme.target_height() / scale,
            .letters = std::max(18.0, theme.small_font() / scale)};
}

double HudSpace::hand_inset(double safe) const { return std::max(safe, (size.x - reach) / 2); }

double HudSpace::cell_size() const { return std::max(76.0, finger); }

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

}  // namespace game
