#include "game/effects/burst_aura.h"

#include <algorithm>
#include <cmath>

#include "engine/base/blend.h"
#include "game/effects/at_feet.h"

namespace game {

using engine::Color;

namespace {

constexpr double pillar_seconds = 0.25, rises_in = 0.35, sinks_in = 0.4;
constexpr double half_width = 64, column = 4, tongue_width = 26;  // logical pixels
constexpr int beats_a_second = 12, tongues = 9;
constexpr struct {
    double height, width;  // parts of the whole flame
    Color color;
} tones[] = {{1, 1, Color::rgb(0xc85f86)}, {0.74, 0.86, Color::rgb(0xeb95ae)}, {0.44, 0.7, Color::rgb(0xffd0d8)}};

double chance(int a, int b) {
    const double wild = std::abs(std::sin(a * 12.9898 + b * 78.233) * 43758.5);
    return wild - std::floor(wild);
}

// It comes down as a broad pillar and narrows to nothing.
void draw_pillar(engine::Painter& pen, double seconds) {
    constexpr double high = 440;
    const double wide = on_art(72 * (1 - seconds / pillar_seconds)) + 4;
    pen.rect({-wide / 2 - 8, -high, wide + 16, high + 8}, Color::rgb(0xeb95ae, 0.6f));
    pen.rect({-wide / 2, -high, wide, high + 4}, Color::rgb(0xfff8ee));
}

// A row of tongues, each of another height at every beat; their foot is round, as they stand around the figure.
void draw_flames(engine::Painter& pen, double seconds, double strength) {
    const int beat = static_cast<int>(seconds * beats_a_second);
    std::array<double, tongues> tips{}, heights{};
    for (int i = 0; i < tongues; ++i) {
        const double from_middle = 2.0 * i / (tongues - 1) - 1;
        tips[static_cast<std::size_t>(i)] = (half_width - 10) * from_middle + 12 * (chance(i, beat + 50) - 0.5);
        heights[static_cast<std::size_t>(i)] =
            (96 + 112 * (1 - std::abs(from_middle))) * (0.6 + 0.4 * chance(i, beat)) * strength;
    }
    for (const auto& tone : tones)
        for (double x = -half_width; x < half_width; x += column) {
            const double at = (x + column / 2) / tone.width, side = at / half_width;
            if (std::abs(side) >= 1) continue;
            const double round = std::sqrt(1 - side * side);
            double height = 26 * round * strength;
            for (std::size_t i = 0; i < tips.size(); ++i)
                height = std::max(height, heights[i] * (1 - std::pow(std::abs(at - tips[i]) / tongue_width, 0.85)));
            const double top = on_art(-height * tone.height), foot = on_art(12 * round * tone.width);
            pen.rect({x, top, column, foot - top}, tone.color);
        }
}

}  // namespace

void draw_burst_aura(engine::Painter behind, engine::Painter before, double seconds, double left, int petals) {
    const double strength = engine::smooth(seconds / rises_in) * engine::smooth(left / sinks_in);
    behind.arc({0, -75}, 76, 0, 2 * engine::pi, Color::rgb(0x6be3d4, 0.35f * static_cast<float>(strength)), 2, 48);
    draw_flames(behind, seconds, strength);
    if (seconds < pillar_seconds) draw_pillar(behind, seconds);
    for (int i = 0; i < petals; ++i) {
        const double rise = std::fmod(seconds * (0.35 + 0.3 * chance(i, 1)) + chance(i, 2), 1),
                     turn = (3 + chance(i, 3)) * seconds + 7 * chance(i, 4), far = 60 + 30 * chance(i, 5) - 30 * rise;
        const double x = on_art(far * std::cos(turn)), y = on_art(8 - 190 * rise + 14 * std::sin(turn));
        const bool flat = std::sin(5 * seconds + i) > 0;  // two forms in place of a turned one
        engine::Painter& pen = std::sin(turn) > 0 ? before : behind;
        const engine::Rect petal{x, y, flat ? 8. : 6., flat ? 6. : 8.};
        pen.rect(petal, Color::rgb(0x8f3a63));
        pen.rect({petal.x, petal.y, petal.width - 2, petal.height - 2}, Color::rgb(0xffd0d8));
    }
}

}  // namespace game
