#include "game/boot/sparkles.h"

namespace game {
namespace {

constexpr int max_sparkles = 12;
constexpr double cycle_seconds = 6, redraw_interval = 1.0 / 12, longest_step = 0.2;

}  // namespace

Sparkles::Sparkles() {
    fill();
    set_visible(false);
}

void Sparkles::update(double seconds) {
    if (!visible()) return;
    elapsed_ = std::fmod(elapsed_ + std::min(seconds, longest_step), cycle_seconds);
    since_redraw_ += seconds;
    if (since_redraw_ < redraw_interval) return;
    since_redraw_ = 0;
    redraw();
}

void Sparkles::draw(const engine::Painter& painter) const {
    engine::Painter pen = painter;
    for (int i = 0; i < max_sparkles; ++i) {
        const double u = std::fmod(0.173 * (i + 2), 0.91) + 0.04, v = std::fmod(0.317 * (i + 3), 0.82) + 0.08,
                     phase = std::fmod(0.71 * i, 5.9), life = 0.35 + std::fmod(0.37 * i, 1.0);
        const double age = std::fmod(elapsed_ + phase, cycle_seconds);
        if (age > life) continue;
        const engine::Color color{0.67f, 0.93f, 1, float(0.22 * (1 - age / life))};
        const engine::Vec2 at{std::round(u * size().x), std::round(v * size().y)};
        pen.line(at - engine::Vec2{2, 0}, at + engine::Vec2{2, 0}, color);
        pen.line(at - engine::Vec2{0, 2}, at + engine::Vec2{0, 2}, color);
    }
}

}  // namespace game
