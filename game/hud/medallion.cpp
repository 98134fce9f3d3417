#include "game/hud/medallion.h"

#include <algorithm>
#include <cmath>

#include "engine/base/blend.h"

namespace game {

using engine::Color;

namespace {

constexpr double art_pixel = 2;  // logical pixels
constexpr double rim = 2;

void set(engine::Image& image, int x, int y, Color color) {
    std::uint8_t* pixel = image.at(x, y);
    for (const float part : {color.r, color.g, color.b, color.a})
        *pixel++ = static_cast<std::uint8_t>(std::lround(part * 255));
}

}  // namespace

engine::Image draw_medallion(const PortraitPolicy& policy, double health, double mana) {
    const PortraitPolicy::Ring& ring = policy.ring;
    const PortraitPolicy::Palette& colors = policy.palette;
    const double from = (ring.radius - ring.width / 2) / art_pixel, to = (ring.radius + ring.width / 2) / art_pixel;
    const int middle = static_cast<int>(std::ceil(to + rim));
    engine::Image image(2 * middle, 2 * middle);
    const double half_gap = ring.gap / 2 * ring.radius / art_pixel;  // as wide outside as inside

    // Health and mana, from the bottom up: where on its half a pixel lies tells whether it is lit.
    const auto piece = [&](double right, double down, double distance) {
        const double place = std::atan2(std::abs(right), down) / engine::pi * ring.segments;
        const double nearest_end = std::abs(place - std::round(place)) * engine::pi / ring.segments * distance;
        const bool between = std::abs(right) < 1 || nearest_end < half_gap;
        if (between) return colors.edge;
        if (place >= (right < 0 ? health : mana) * ring.segments) return colors.track;
        const Color lit = right < 0 ? colors.hp : colors.mp;
        return distance > to - 1 ? lerp(lit, colors.text, 0.35) : lerp(lit, colors.edge, distance < from + 1 ? 0.3 : 0);
    };
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < image.width; ++x) {
            const double right = x + 0.5 - middle, down = y + 0.5 - middle, distance = std::hypot(right, down);
            if (distance >= to + rim - 0.3) continue;
            Color color = colors.edge.faded(0.88f);
            if (distance < from - 1)
                color =
                    std::hypot(right, down - 1) < from - 3 ? colors.portrait : lerp(colors.portrait, colors.edge, 0.4);
            else if (distance >= from && distance < to)
                color = piece(right, down, distance);
            set(image, x, y, color);
        }
    return image;
}

}  // namespace game
