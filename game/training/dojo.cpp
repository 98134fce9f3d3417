#include "game/training/dojo.h"

#include <cmath>

namespace game {

using engine::Color;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr Vec2 meter{96, 48};                // along the room, and toward the viewer
constexpr double wall_above = 138;           // the foot of who stands in the middle
constexpr double foot_above = 156;           // the lower edge of the view
constexpr double seams[] = {18, 46, 92, 154, 232, 330, 450, 600};
constexpr Color dark = Color::rgb(0x0b1325), wall = Color::rgb(0x182b3c), line = Color::rgb(0x354759);

}  // namespace

// Upright screens show the fight above what the thumbs use.
Vec2 Dojo::foot() const {
    return {space_.size.x / 2, space_.upright() ? space_.size.y * 0.45 : space_.size.y - foot_above};
}

Vec2 Dojo::point(double x, double depth) const { return foot() + Vec2{(x - x_) * meter.x, depth * meter.y}; }

void Dojo::draw(engine::Painter& painter) const {
    const double width = space_.size.x, floor = foot().y - wall_above;
    painter.rect({0, 0, width, space_.size.y}, dark);
    painter.rect({0, floor - 326, width, 338}, wall);
    for (double x = std::fmod(width / 2, 128) - 128; x < width; x += 128) {
        painter.rect({x + 8, floor - 300, 112, 220}, Color::rgb(0x122132));
        painter.frame({x + 12, floor - 296, 104, 212}, Color::rgb(0x273c4c), 2);
        painter.rect({x + 64, floor - 296, 2, 212}, Color::rgb(0x375467));
    }
    painter.rect({0, floor - 78, width, 78}, Color::rgb(0x1b333d));
    painter.rect({0, floor - 72, width, 2}, Color::rgb(0x62ad9d));
    painter.text(theme_.fonts().text, 16, "MIREVANE  /  PUMP TAMRIK DOJO", {36, floor - 38}, Color::rgb(0x72baab));

    painter.rect({0, floor, width, space_.size.y - floor}, Color::rgb(0x223141));
    const double deep = space_.size.y - floor - 4, lean = deep * 84 / 242, scroll = std::fmod(x_ * meter.x, meter.x);
    for (double x = std::fmod(width / 2, meter.x) - meter.x - scroll; x < width + lean + meter.x; x += meter.x)
        painter.line({x, floor + 4}, {x - lean, space_.size.y}, line, 2);
    for (const double seam : seams)
        if (seam < deep) painter.rect({0, floor + 4 + seam, width, 2}, line);
    painter.rect({0, floor + 2, width, 3}, Color::rgb(0x79c6b0));
}

void Dojo::draw_shadow(engine::Painter& painter, Vec2 foot, double radius) const {
    painter.transformed({1, 0, 0, 0.5, 0, 0}).circle({foot.x, foot.y * 2}, radius, Color::rgb(0x07111b, 0.6f));
}

void Dojo::draw_dummy(engine::Painter& painter, Vec2 foot, bool struck, double wobble, double health) const {
    draw_shadow(painter, foot, 30);
    const Color wood = Color::rgb(struck ? 0xf9d98e : 0xad8860);
    const auto part = [&](double above, Vec2 size) {
        painter.rect({foot.x - size.x / 2 + wobble * above / 136, foot.y - above, size.x, size.y}, wood);
    };
    part(136, {10, 136});
    part(96, {70, 12});
    part(60, {60, 10});
    const Vec2 head = foot + Vec2{wobble * 0.9, -124};
    painter.circle(head, 21, wood);
    painter.circle(head, 12, Color::rgb(0x344a50));
    const Rect bar{foot.x - 44, foot.y - 168, 88, 6};
    painter.rect(bar, Color::rgb(0x0e1c2d));
    painter.rect({bar.x, bar.y, std::round(bar.width * health), bar.height}, Color::rgb(0x9ddeaf));
}

void Dojo::draw_pulse(engine::Painter& painter, Vec2 foot, double part) const {
    const Vec2 middle = foot - Vec2{0, 68};
    const auto ring = [&](double radius, Color color, double width) {
        painter.arc(middle, radius, 0, 2 * engine::pi, color.faded(static_cast<float>(1 - part)), width, 48);
    };
    ring(16 + 180 * part, Color::rgb(0x6bfac9), 5);
    ring(10 + 150 * part, Color::rgb(0xa673ff), 2);
}

void Dojo::draw_burst(engine::Painter& painter, Vec2 foot, double t) const {
    painter.arc(foot - Vec2{0, 75}, 76 + 3 * std::sin(3 * t), 0, 2 * engine::pi, Color::rgb(0x8bdac5, 0.4f), 2, 48);
    for (int i = 0; i < petals_; ++i) {
        const double phase = std::fmod(i * 0.618, 1), speed = 0.22 + i % 5 * 0.03;
        const Vec2 at = foot + Vec2{std::sin(i * 12.31) * 1.4 * 82 + 16 * std::sin(1.5 * t + 10 * phase),
                                    -230 + 275 * std::fmod(t * speed + phase, 1)};
        const bool flat = std::sin(t + 6 * phase) > 0;  // two forms in place of a turned one
        painter.rect({2 * std::round(at.x / 2), 2 * std::round(at.y / 2), flat ? 6. : 4., flat ? 4. : 6.},
                     Color::rgb(0xeeaccd));
    }
}

}  // namespace game
