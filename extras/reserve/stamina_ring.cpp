/*
 * Draws stamina as a ring of arcs, with a plaque that states it in figures. The layout and colours
 * come from a document in the package; show takes a new reading, rebuilds the label and asks for a
 * redraw, and draw works out the arcs from the kept reading each time.
 */
#include "extras/reserve/stamina_ring.h"

#include <fmt/format.h>

namespace reserve {

using engine::pi;
using engine::Vec2;

engine::Result<StaminaRing::Definition> StaminaRing::Definition::load(const engine::Package& package) {
    return read_document(package, "ports/combat-flow-v1/stamina-hud-v1.json", [](const engine::JsonReader& read) {
        const engine::JsonReader ring = read["ring"], palette = read["palette"], plaque = read["plaque"];
        return Definition{.canvas = read["canvas"].vec2(),
                          .center = ring["center"].vec2(),
                          .baseline = plaque["baseline"].vec2(),
                          .radius = ring["radius"].number(),
                          .gap = ring["gapRadians"].number(),
                          .width = ring["width"].number(),
                          .low = ring["lowFraction"].number(),
                          .segments = int(ring["segments"].integer()),
                          .empty = palette["empty"].color(),
                          .normal = palette["normal"].color(),
                          .few = palette["low"].color(),
                          .plaque = palette["plaque"].color(),
                          .plaque_rect = plaque["rect"].rect(),
                          .prefix = plaque["prefix"].text(),
                          .text_width = plaque["textWidth"].number(),
                          .font_size = plaque["fontSize"].number()};
    });
}

// The definition is kept by reference and has to outlive the ring. Until the first reading the
// label shows a dash.
StaminaRing::StaminaRing(const Definition& definition, engine::FontRef font)
    : definition_(definition), font_(std::move(font)), label_(definition.prefix + " —") {
    set_minimum_size(definition.canvas);
}

void StaminaRing::show(const game::Metric& stamina) {
    // An equal reading costs neither a new label nor a redraw.
    if (stamina == stamina_) return;
    stamina_ = stamina;
    // The present value is rounded up, so a small rest never reads as 0: 0.2 of 100.7 shows as
    // 1/100.
    label_ = stamina.known
                 ? fmt::format("{} {}/{}", definition_.prefix, std::ceil(stamina.now), std::trunc(stamina.most))
                 : definition_.prefix + " —";
    redraw();
}

// From the bottom by way of the left.
void StaminaRing::draw(const engine::Painter& painter) const {
    engine::Painter pen = painter;
    const auto stroke = [&](double from, double to, engine::Color color) {
        // Four points make three straight strokes per arc, rounded to whole units. A partly filled
        // arc is divided anew over its shorter span.
        std::array<Vec2, 4> points;
        for (std::size_t i = 0; i < points.size(); ++i) {
            const double angle = engine::lerp(from, to, double(i) / 3);
            const Vec2 at = definition_.center + Vec2(std::cos(angle), std::sin(angle)) * definition_.radius;
            points[i] = {std::round(at.x), std::round(at.y)};
        }
        pen.polyline(points, color, definition_.width);
    };
    const double ratio = stamina_.ratio();
    for (int i = 0; i < definition_.segments; ++i) {
        // The gap is taken off at both ends, so neighbours lie two gaps apart.
        const double begin = pi / 2 + 2 * pi * i / definition_.segments + definition_.gap,
                     end = pi / 2 + 2 * pi * (i + 1) / definition_.segments - definition_.gap;
        stroke(begin, end, definition_.empty);
        // With 10 segments and a ratio of 0.35, the first three are full, the fourth is half full
        // and the rest stay empty.
        const double filled = std::clamp(ratio * definition_.segments - i, 0.0, 1.0);
        // The colour goes by the whole ratio, so all filled arcs change together, and at exactly
        // the low fraction they already have the low colour.
        if (filled > 0)
            stroke(begin, engine::lerp(begin, end, filled),
                   ratio > definition_.low ? definition_.normal : definition_.few);
    }
    pen.rect(definition_.plaque_rect, definition_.plaque);
    // Centres the label in the text width; a wider one sticks out equally on both sides.
    const double left =
        definition_.baseline.x + (definition_.text_width - font_->width(label_, definition_.font_size)) / 2;
    pen.text(font_, definition_.font_size, label_, {std::round(left), definition_.baseline.y}, definition_.normal);
}

}  // namespace reserve
