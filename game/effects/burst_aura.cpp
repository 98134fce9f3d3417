#include "game/effects/burst_aura.h"

#include <cmath>

namespace game {

using engine::Color;

void draw_burst_aura(engine::Painter painter, double t, int petals) {
    const double radius = 76 + 3 * std::sin(3 * t);
    painter.arc({0, -75}, radius, 0, 2 * engine::pi, Color::rgb(0x0d3b55, 0.45f), 6, 48);  // light needs it by day
    painter.arc({0, -75}, radius, 0, 2 * engine::pi, Color::rgb(0x6be3d4, 0.9f), 2, 48);
    const auto on_art = [](double at) { return 2 * std::round(at / 2); };
    for (int i = 0; i < petals; ++i) {
        const double phase = std::fmod(i * 0.618, 1), speed = 0.22 + i % 5 * 0.03;
        const double x = std::sin(i * 12.31) * 1.4 * 82 + 16 * std::sin(1.5 * t + 10 * phase),
                     y = -230 + 275 * std::fmod(t * speed + phase, 1);
        const bool flat = std::sin(t + 6 * phase) > 0;  // two forms in place of a turned one
        const engine::Rect petal{on_art(x), on_art(y), flat ? 8. : 6., flat ? 6. : 8.};
        painter.rect(petal, Color::rgb(0xc4487c));
        painter.rect({petal.x, petal.y, petal.width - 2, petal.height - 2}, Color::rgb(0xffb3d0));
    }
}

}  // namespace game
