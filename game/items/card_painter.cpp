/*
 * Reads the look of gear cards from a JSON document and paints cards with it. The frame is built
 * from eight-cornered plates laid over one another from the outside in, then edge lines, rings and
 * ornaments that grow with the tier. The ground is a stepped gradient with a pattern in a fainter
 * ink on top. Painting the frame already lays a muted ground inside it, so a caller that wants the
 * strong one paints it afterwards. Both take the tier's look through one clamped lookup.
 */
#include "game/items/card_painter.h"

#include <algorithm>
#include <cmath>

#include "engine/base/blend.h"

namespace game {

using engine::Color;
using engine::JsonReader;
using engine::Painter;
using engine::Rect;
using engine::Result;
using engine::Vec2;

namespace {

constexpr char style_file[] = "ports/gear-cards-eight-v1/premium-style-v2.json";
constexpr const char* tiers[] = {"common", "uncommon", "rare", "epic", "legendary", "mythic"};
constexpr double wide_card = 60;  // pixels: from there on details are twice as thick
constexpr Color white, darker{0.75f, 0.75f, 0.75f};

// Runs clockwise from the left end of the top edge and takes n off both sides of each corner. A
// 100 by 140 rectangle at the origin with n = 8 starts (8, 0), (92, 0), (100, 8). Beyond half the
// shorter side the edges would cross.
std::array<Vec2, 8> octagon(const Rect& r, double n) {
    return {{{r.x + n, r.y},
             {r.right() - n, r.y},
             {r.right(), r.y + n},
             {r.right(), r.bottom() - n},
             {r.right() - n, r.bottom()},
             {r.x + n, r.bottom()},
             {r.x, r.bottom() - n},
             {r.x, r.y + n}}};
}

// The radius reaches from the middle to a tip, so radius 3 gives a shape 6 wide and 6 high.
std::array<Vec2, 4> diamond(Vec2 middle, double radius) {
    return {{middle + Vec2{0, -radius}, middle + Vec2{radius, 0}, middle + Vec2{0, radius}, middle + Vec2{-radius, 0}}};
}

}  // namespace

Result<CardStyle> CardStyle::load(const engine::Package& package) {
    return engine::read_document(package, style_file, [](const JsonReader& json) {
        const JsonReader rendering = json["backgroundRendering"];
        CardStyle style{.notch = json["notchPixels"].number(),
                        .shadow = json["shadow"].color(),
                        .fill = json["fill"].color(),
                        .highlight_mix = json["highlightMix"].number(),
                        .shadow_mix = json["shadowMix"].number(),
                        .pattern_opacity = rendering["patternOpacity"].number(),
                        .gradient_steps = static_cast<int>(rendering["gradientSteps"].integer()),
                        .most_segments = static_cast<int>(rendering["maxSegments"].integer())};
        // The position in this list becomes the index into the grounds, and so the tier's number:
        // common is 0, mythic 5. Reordering the names would give tiers each other's look.
        for (const char* tier : tiers) {
            const JsonReader ground = json["rarityBackgrounds"][tier];
            // The spacing is the step of the pattern loops below; the floor of 8 keeps a zero in
            // the document from making them endless.
            style.grounds.push_back({ground["top"].color(), ground["bottom"].color(), ground["patternColor"].color(),
                                     ground["pattern"].text(), std::max(8.0, ground["spacing"].number())});
        }
        return style;
    });
}

// Tiers outside the list take the nearest end: with the six grounds that load reads, -1 gives the
// first and 9 the last.
const CardStyle::Ground& CardPainter::of(int tier) const {
    return style_.grounds[static_cast<std::size_t>(std::clamp(tier, 0, static_cast<int>(style_.grounds.size()) - 1))];
}

void CardPainter::frame(Painter painter, const Rect& area, const Rarity& rarity) const {
    const bool wide = area.width >= wide_card;
    // The cut is held to 12% of the width, so a card 40 pixels wide loses at most 4.8 at each
    // corner.
    const double unit = wide ? 2 : 1, notch = std::min(style_.notch, area.width * 0.12);
    const Color bright = lerp(rarity.color, white, style_.highlight_mix),
                dark = lerp(rarity.color, style_.shadow, style_.shadow_mix);
    // The cut shrinks by as many pixels as the plate is inset, but stays at least 1. With a notch
    // of 8 on a wide card, two units in leaves 8 - 4 = 4.
    const auto inner = [&](double units) { return std::max(1.0, notch - units * unit); };
    const auto plate = [&](const Rect& r, double cut, Color color) { painter.polygon(octagon(r, cut), color); };
    const auto ring = [&](double units, Color color) {
        painter.polyline(octagon(area.grown(-units * unit), inner(units)), color, 1, true);
    };
    // The order matters, since each plate covers the middle of the one before. What stays visible
    // is a dark rim one unit wide, then one unit in the tier's colour, then the fill up to the
    // ground at four units.
    plate(area.moved({2 * unit, 3 * unit}), notch, style_.shadow);
    plate(area, notch, dark);
    plate(area.grown(-unit), inner(1), rarity.color);
    plate(area.grown(-2 * unit), inner(2), style_.fill);
    ground(painter, area.grown(-4 * unit), rarity.tier, false);
    ring(1, bright);
    // Bright lines above and on the left, darker and thicker ones on the right and below, make the
    // card look raised. They stop at the notch so as not to cross the cut corners.
    painter.line({area.x + notch, area.y}, {area.right() - notch, area.y}, bright, unit);
    painter.line({area.x, area.y + notch}, {area.x, area.bottom() - notch}, bright, unit);
    painter.line({area.right(), area.y + notch}, {area.right(), area.bottom() - notch}, dark, 2 * unit);
    painter.line({area.x + notch, area.bottom()}, {area.right() - notch, area.bottom()}, dark, 2 * unit);
    ring(3, rarity.color * darker);
    if (rarity.tier >= 1)
        for (const double x : {area.x + notch, area.right() - notch})
            for (const double y : {area.y + notch, area.bottom() - notch}) {
                painter.polygon(diamond({x, y}, 3 * unit), bright);
                painter.rect({x - unit, y - unit, 2 * unit, 2 * unit}, dark);
            }
    // Small slanted ticks every 16 pixels, mirrored between top and bottom. On a card 100 wide
    // with a notch of 8 they start at 20, 36, 52 and 68.
    if (rarity.tier >= 3 && wide)
        for (double x = area.x + notch + 12; x < area.right() - notch - 12; x += 16) {
            painter.line({x, area.y + 4}, {x + 5, area.y + 7}, bright.faded(0.45f));
            painter.line({x, area.bottom() - 4}, {x + 5, area.bottom() - 7}, bright.faded(0.35f));
        }
}

void CardPainter::ground(Painter painter, const Rect& area, int tier, bool strong) const {
    const CardStyle::Ground& look = of(tier);
    // Unless strong, both ends of the gradient are pulled towards the fill, the top further than
    // the bottom, which keeps writing on it legible.
    const Color top = strong ? look.top : lerp(look.top, style_.fill, 0.52),
                bottom = strong ? look.bottom : lerp(look.bottom, style_.fill, 0.35);
    const int steps = std::max(1, style_.gradient_steps);
    for (int i = 0; i < steps; ++i) {
        // Rounding outwards makes neighbouring bands overlap instead of leaving a seam. With a
        // height of 50 in 8 steps the first covers 0 to 7 and the second 6 to 13, painting over
        // the shared row.
        const double from = std::floor(area.y + area.height * i / steps),
                     to = std::ceil(area.y + area.height * (i + 1) / steps);
        // Dividing by one less than the steps lets the last band reach the bottom colour exactly;
        // a single step gets the top colour.
        painter.rect({area.x, from, area.width, to - from}, lerp(top, bottom, double(i) / std::max(1, steps - 1)));
    }

    const Color ink = look.ink.faded(static_cast<float>(style_.pattern_opacity * (strong ? 1.8 : 1)));
    // A budget shared by the whole pattern, which simply breaks off once it is spent. A small
    // diamond counts as one, though it has four sides.
    int left = style_.most_segments;
    const auto line = [&](Vec2 from, Vec2 to) {
        if (left-- > 0) painter.line(from, to, ink);
    };
    if (look.pattern == "lines" || look.pattern == "grid") {
        for (double y = area.y + look.spacing; y < area.bottom(); y += look.spacing)
            line({area.x, std::trunc(y)}, {area.right(), std::trunc(y)});
        if (look.pattern == "grid")
            for (double x = area.x + look.spacing; x < area.right(); x += look.spacing)
                line({std::trunc(x), area.y}, {std::trunc(x), area.bottom()});
    } else if (look.pattern == "diagonal") {
        // Each line falls at 45 degrees from x = at on the top edge, clipped to the area. At 100
        // by 60, at = -20 runs from (0, 20) to (40, 60), and at = 70 from (70, 0) to (100, 30).
        for (double at = -area.height; at < area.width; at += look.spacing) {
            const double begin = std::max(0.0, -at), end = std::min(area.height, area.width - at);
            if (begin < end) line(area.position() + Vec2{at + begin, begin}, area.position() + Vec2{at + end, end});
        }
    } else if (look.pattern == "sunburst") {
        const auto rays = [&](Vec2 a, Vec2 b) {
            // Rays come in opposite pairs, so one is not begun unless the budget holds both.
            if (left >= 2) line(area.center(), a), line(area.center(), b);
        };
        for (double x = area.x; x <= area.right(); x += look.spacing) rays({x, area.y}, {x, area.bottom()});
        for (double y = area.y; y <= area.bottom(); y += look.spacing) rays({area.x, y}, {area.right(), y});
    } else {
        // Takes every other pattern name too. Stars are the same diamond, only smaller, and the
        // margin of 8 keeps either size inside the area.
        const double radius = look.pattern == "stars" ? 3 : 5;
        for (double y = area.y + 8; y < area.bottom() - 8; y += look.spacing)
            for (double x = area.x + 8; x < area.right() - 8; x += look.spacing)
                if (left-- > 0) painter.polyline(diamond({std::trunc(x), std::trunc(y)}, radius), ink, 1, true);
    }
}

}  // namespace game
