#include "game/effects/level_up.h"

#include <cmath>

namespace game {
namespace {

using engine::Color;

constexpr double lasts = 1.8;  // seconds
constexpr int sparks = 18;

void draw_ring(engine::Painter& painter, double age) {
    if (age < 0 || age > 1) return;
    const double radius = 30 + 100 * (1 - std::pow(1 - age, 3));
    const auto strength = static_cast<float>(1 - age);
    painter.arc({0, -75}, radius, 0, 2 * engine::pi, Color::rgb(0x6b3d1c, 0.5f * strength), 10, 48);
    painter.arc({0, -75}, radius, 0, 2 * engine::pi, Color::rgb(0xffe08a, strength), 4, 48);
}

}  // namespace

void draw_level_up(engine::Painter painter, double seconds) {
    if (seconds >= lasts) return;
    draw_ring(painter, seconds / 0.7);
    draw_ring(painter, (seconds - 0.35) / 0.7);
    for (int i = 0; i < sparks; ++i) {
        const double begins = std::fmod(i * 0.618, 1) * 0.9, age = (seconds - begins) / 0.9;
        if (age < 0 || age > 1) continue;
        const double x = 2 * std::round(35 * std::sin(i * 2.4)), y = 2 * std::round(-105 * age),
                     size = age < 0.6 ? 8 : 4;
        painter.rect({x - 2, y - 2, size + 4, size + 4}, Color::rgb(0x6b3d1c, 0.6f));
        painter.rect({x, y, size, size}, Color::rgb(i % 3 ? 0xf7d268 : 0xfff3b4));
    }
}

}  // namespace game
