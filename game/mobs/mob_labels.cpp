#include "game/mobs/mob_labels.h"

#include <algorithm>
#include <cmath>

#include "game/view/writing_scale.h"

namespace game {

using engine::Color;
using engine::Painter;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr Color rim = Color::rgb(0x0b1325);
struct BarInk {
    Color lit, unlit;
};
constexpr BarInk health_ink = {Color::rgb(0xe85a61), Color::rgb(0x4d2f42)},
                 mana_ink = {Color::rgb(0x5da9e9), Color::rgb(0x293e68)};
constexpr int segments = 10;
// Logical pixels; without a name the bar is no wider than a slime.
struct Bar {
    double segment, gap;
    double width() const { return segments * (segment + gap) - gap; }
};
constexpr Bar named{9, 2}, alone{4, 1};
constexpr double bar_height = 3, line_gap = 2, beside_body = 5, beside_marker = 13;

void draw_bar(Painter& pen, const Bar& bar, double y, double share, const BarInk& ink) {
    const double left = -std::floor(bar.width() / 2);
    pen.rect({left - 1, y - 1, bar.width() + 2, bar_height + 2}, rim);
    const int lit = share > 0 ? std::max(1, static_cast<int>(share * segments)) : 0;  // whoever lives has some
    for (int i = 0; i < segments; ++i)
        pen.rect({left + i * (bar.segment + bar.gap), y, bar.segment, bar_height}, i < lit ? ink.lit : ink.unlit);
}

}  // namespace

MobLabels::MobLabels(const GameFonts& fonts) : letters_{fonts.title, 12, rim, 1} {}

void MobLabels::draw(const Painter& painter, const Moment& now, const About& about, Captions& captions) const {
    const double scale = writing_scale(now.screen);
    engine::Lettering letters = letters_;
    letters.scale = scale;
    const double name = letters.width(about.name), gap = (about.name.empty() ? beside_body : beside_marker) * scale;
    const bool is_named = !about.name.empty();
    const Bar& bar = is_named ? named : alone;
    const double line = is_named ? letters.line_height() + line_gap : 0,
                 height = line + bar_height + (about.has_mana ? bar_height + line_gap : 0);
    const Captions::Caption caption{
        .id = about.id,
        .away = about.away,
        .figure = {about.body.x, about.body.y - gap, about.body.width, about.body.height + 2 * gap},
        .size = Vec2(std::max(bar.width(), name), height) * scale,
        .yields = false};
    std::optional<Rect> spot = captions.place(caption);
    if (!spot && is_named) spot = captions.over_player(caption);
    if (!spot) return;

    Painter pen =
        painter.transformed(engine::Transform::translation({std::round(spot->center().x), std::round(spot->y)}) *
                            engine::Transform::scaling(scale));
    if (is_named) letters.draw(pen, about.name, {-std::floor(name / 2), 0}, {});
    draw_bar(pen, bar, line, about.health, health_ink);
    if (about.has_mana) draw_bar(pen, bar, line + bar_height + line_gap, about.mana, mana_ink);
}

}  // namespace game
