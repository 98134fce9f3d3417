#include "game/effects/level_up.h"

#include <algorithm>
#include <cmath>

#include "game/effects/at_feet.h"

namespace game {
namespace {

using engine::Color;
using engine::Painter;

constexpr double lasts = 1.4, rises_in = 0.12, stands_for = 0.8, narrows_in = 0.35;  // seconds
constexpr double ring_lasts = 0.6;
constexpr int stars = 22, sparks_around = 56;
constexpr Color gold = Color::rgb(0xf7d271), cream = Color::rgb(0xfff3c4);

void draw_column(Painter& pen, double seconds) {
    constexpr double high = 400;
    const double top = on_art(-high * std::min(1.0, seconds / rises_in)),
                 left = 1 - std::clamp((seconds - stands_for) / narrows_in, 0.0, 1.0);
    if (left <= 0) return;
    for (const auto& [wide, color] :
         {std::pair{84.0, gold.faded(0.35f)}, {60.0, gold.faded(0.5f)}, {28.0, cream.faded(0.75f)}}) {
        const double width = on_art(wide / 2 * left) * 2;
        pen.rect({-width / 2, top, width, 8 - top}, color);
    }
}

void draw_ring(Painter& pen, double seconds) {
    const double age = seconds / ring_lasts;
    if (age >= 1) return;
    const double radius = 30 + 100 * (1 - std::pow(1 - age, 3)), thick = age < 0.7 ? 8 : 4;
    for (int i = 0; i < sparks_around; ++i) {
        const double turn = 2 * engine::pi * i / sparks_around;
        pen.rect({on_art(radius * std::cos(turn)) - 6, on_art(radius / 2 * std::sin(turn)) - thick / 2, 12, thick},
                 i % 3 ? gold : cream);
    }
}

}  // namespace

void draw_level_up(Painter behind, Painter before, double seconds) {
    if (seconds <= 0 || seconds >= lasts) return;
    draw_ring(behind, seconds);
    draw_column(behind, seconds);
    for (int i = 0; i < stars; ++i) {
        const double begins = std::fmod(i * 0.618, 1) * 0.7, age = (seconds - begins) / 0.7;
        if (age < 0 || age > 1) continue;
        const double x = on_art(46 * std::sin(i * i * 2.4)), y = on_art(-200 * age),
                     arm = age < 0.3   ? 4
                           : age < 0.7 ? 8
                                       : 2;
        Painter& pen = i % 2 ? before : behind;
        pen.rect({x - arm, y, 2 * arm + 2, 2}, cream);
        pen.rect({x, y - arm, 2, 2 * arm + 2}, cream);
        if (arm == 8) pen.rect({x - 2, y - 2, 6, 6}, cream);
    }
}

}  // namespace game
