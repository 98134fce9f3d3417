// The club's building in the meadow. Its door lies at the right end of its front: the first thing one meets is the
// party in the windows.
#include "art/club/club.h"
#include "art/core/numbers.h"

namespace art::club {
namespace {

// The door's middle, in metres from the front's left end. Door, emblem, carpet and one pool of
// night light take it from here, but the violet bay behind the door and its post have numbers of
// their own in entrance and must be moved by hand. Pictures seen from above run the other way, so
// there it is front_width - door_at = 2.
constexpr double texel = Board::texel, door_at = 12;

// Whoever dances behind the glass shows as a shadow.
void dancer(Board& b, double x, double y, int kind, bool high) {
    // x is the middle of the body and y the height it stands on. The kind picks the head; a number
    // outside 0 to 3 would leave a body without one.
    const Colour dark = flat(night, 0);
    const double up = high ? 0.16 : 0;
    if (kind == 0)
        b.disc(x, y + 1.0 + up, 0.34, 0.33, dark), b.rect(x - 0.03, y + 1.3 + up, 0.08, 0.25, dark),
            b.disc(x, y + 1.6 + up, 0.08, 0.08, dark);
    if (kind == 1)
        b.rect(x - 0.38, y + 0.85 + up, 0.76, 0.52, dark), b.rect(x - 0.3, y + 1.37 + up, texel * 2, 0.22, dark),
            b.rect(x + 0.22, y + 1.37 + up, texel * 2, 0.22, dark);
    if (kind == 2)
        b.disc(x, y + 1.05 + up, 0.36, 0.26, dark), b.disc(x - 0.24, y + 1.3 + up, 0.09, 0.2, dark),
            b.disc(x + 0.24, y + 1.3 + up, 0.09, 0.2, dark);
    if (kind == 3) b.disc(x, y + 1.15 + up, 0.24, 0.26, dark), b.rect(x - 0.17, y + 0.5 + up, 0.34, 0.5, dark);
    // The body grows by the same 0.16 that lifts the head, so a raised dancer still touches the
    // sill.
    b.rect(x - 0.24, y, 0.48, 0.9 + up, dark);
    for (const int side : {-1, 1}) {
        // The right arm is raised in both poses; the left one goes up with the hop and hangs
        // otherwise.
        const bool arm = high || side > 0;
        for (int i = 0; i < 10; i++)
            b.rect(x + side * (0.24 + i * 0.034) - 0.05, y + 0.62 + up + (arm ? i * 0.07 : -i * 0.03), 0.1, 0.11, dark);
    }
}

void window(Board& b, double x, double w, int seed) {
    constexpr double low = 1.15, high = 3.85;
    b.rect(x - 0.16, low - 0.16, w + 0.32, high - low + 0.32, flat(night, 0));
    // Recolours just the glass. The frame painted before it stays, because points outside return
    // what was there.
    b.each([=](double u, double v, Colour before) {
        if (u < x || u >= x + w || v < low || v >= high) return before;
        // The first noise is constant along slanting lines, which makes the beams; the second
        // slants the other way at a quarter of the strength and breaks them up. The seed keeps two
        // windows from looking alike.
        const double beam = noise((u - x) * 0.8 + v * 0.55, seed, 31) + 0.25 * noise(u * 0.7 - v * 0.6, seed, 32);
        const Ramp ramp = beam > 0.78 ? neon : beam > 0.48 ? sakura : violet;
        return lit(ramp, v > high - 0.35 ? 1 : v > 2.7 ? 2 : 3);
    });
    // Dancers stand 0.95 m apart while their middles lie within the glass: a width of 3.1 holds
    // three, at 0.5, 1.45 and 2.4. Neighbours differ in kind and in pose, since both follow from i
    // and the seed.
    for (int i = 0; i * 0.95 + 0.5 < w; i++) dancer(b, x + 0.5 + i * 0.95, low, (i + seed) % 4, (i * 3 + seed) % 2);
    // Two bars split the glass in thirds. The bound stops 0.3 m short, so that rounding can't add
    // a third bar on the right edge. They come after the dancers and so stand in front of them.
    for (double u = x + w / 3; u < x + w - 0.3; u += w / 3)
        b.rect(u - texel, low, 2 * texel, high - low, flat(night, 0));
    b.rect(x - 0.16, low - 0.26, w + 0.32, 0.1, flat(stone, 3));
}

void door(Board& b) {
    const double x = door_at;
    b.rect(x - 1.5, 0, 3.0, 3.1, flat(night, 0));
    b.rect(x - 1.36, 0, 0.1, 2.95, lit(sakura, 3)), b.rect(x + 1.26, 0, 0.1, 2.95, lit(sakura, 3)),
        b.rect(x - 1.36, 2.86, 2.72, 0.1, lit(sakura, 3));
    // The two leaves leave 0.08 m of the dark opening between them as the slit where they meet.
    for (const int side : {-1, 1}) {
        const double left = side < 0 ? x - 1.1 : x + 0.04;
        b.rect(left, 0, 1.06, 2.66, flat(violet, 1)), b.rect(left, 0, texel, 2.66, flat(violet, 2));
        b.disc(left + 0.53, 1.85, 0.34, 0.34, flat(night, 0)),
            b.disc(left + 0.53, 1.85, 0.26, 0.26, lit(side < 0 ? sakura : neon, 3));
        b.rect(left + (side < 0 ? 0.88 : 0.1), 0.85, 2 * texel, 0.5, flat(gold, 3));
        b.rect(left + 0.1, 0.15, 0.86, 0.3, flat(gold, 1));
    }
    b.rect(x - 1.9, 3.16, 3.8, 0.3, flat(night, 1)), b.rect(x - 1.9, 3.1, 3.8, 2 * texel, lit(gold, 3));
    for (int i = 0; i < 12; i++) b.rect(x - 1.8 + i * 0.32, 3.25, 3 * texel, 3 * texel, lit(gold, i % 2 ? 4 : 2));
}

// x and y are the lower left corner of the sheet, without its frame of 0.06 m. The word sits in
// the dark band at the foot.
void poster(Board& b, double x, double y, Ramp ground, std::string_view word) {
    b.rect(x - 0.06, y - 0.06, 1.72, 2.32, flat(night, 0)), b.rect(x, y, 1.6, 2.2, flat(ground, 2)),
        b.rect(x, y, 1.6, 0.5, flat(ground, 0));
    b.write(x + 0.1, y + 0.12, word, flat(cloth, 4));
    // Discs from large to small, each covering the middle of the one before. The largest reaches
    // down to y + 0.66 and so keeps clear of the band, which ends at y + 0.5.
    b.disc(x + 0.8, y + 1.32, 0.66, 0.66, flat(ground, 3)), b.disc(x + 0.8, y + 1.32, 0.55, 0.55, flat(night, 0));
    b.disc(x + 0.8, y + 1.32, 0.2, 0.2, flat(gold, 3)), b.disc(x + 0.8, y + 1.32, 0.05, 0.05, flat(night, 0));
}

void entrance(Board& b) {
    window(b, 0.5, 3.1, 2), window(b, 5.9, 3.1, 5);
    poster(b, 3.95, 1.35, ember, "VOSSK");
    // This panel hides the band and the grooves that paint_outside has already drawn here, so it
    // has to come before the door and the emblem.
    b.rect(9.55, 0.5, 4.45, roof_height - 0.5, flat(violet, 0));
    b.rect(9.55, 0.5, 2 * texel, roof_height - 0.5, lit(violet, 3));
    door(b);
    paint_emblem(b, door_at, 5.0);
    b.rect(9.2, 0, 0.35, roof_height, flat(night, 2)), b.rect(9.2, 0, texel * 2, roof_height, flat(night, 4));
    // The name, once as glow on the wall and once as light.
    for (const double dy : {-texel, 0.0, texel})
        for (const double dx : {-texel, 0.0, texel})
            b.write(0.55 + dx, 4.85 + dy, "ZIZUVEVOR IVER", flat(sakura, 0), 2);
    // Last, at the same place and size: it covers the middle of the nine dark copies, and what
    // sticks out by a texel is the glow.
    b.write(0.55, 4.85, "ZIZUVEVOR IVER", lit(sakura, 3), 2);
}

// To the door, round the corner.
void arrow(Board& b, double x, double y, int way) {
    b.each([=](double u, double v, Colour before) {
        // Multiplying by way, 1 or -1, mirrors the arrow, so that its head lies at positive p for
        // both directions. The shaft runs from -1.3 to 0.9 and the head from 0.7 to 1.7; the
        // overlap joins them.
        const double p = (u - x) * way, q = std::fabs(v - y), back = std::fabs(p + 0.2);
        const bool shaft = back < 1.1 && q < 0.34, head = p >= 0.7 && p < 1.7 && q < (1.7 - p) * 0.95;
        // The same shape drawn in a little. It is filled dark, which leaves the rest as a lit
        // outline.
        const bool inner = (back < 0.98 && q < 0.22) || (p >= 0.82 && p < 1.52 && q < (1.52 - p) * 0.95);
        if (!shaft && !head) return before;
        return inner ? flat(night, 0) : lit(sakura, 3);
    });
    for (int i = 0; i < 4; i++) b.disc(x + way * (i * 0.45 - 0.95), y, 0.1, 0.1, lit(gold, i % 2 ? 4 : 3));
}

void delivery(Board& b) {
    b.rect(1.0, 0, 3.4, 3.1, flat(night, 0)), b.rect(1.15, 0, 3.1, 2.95, flat(stone, 1));
    for (int i = 0; i < 9; i++) b.rect(1.15, 0.1 + i * 0.32, 3.1, 2 * texel, flat(stone, 2));
    b.rect(2.3, 3.3, 0.8, 0.2, flat(night, 1)), b.rect(2.4, 3.3, 0.6, 2 * texel, lit(gold, 3));
    for (const double x : {6.0, 8.0}) {
        b.disc(x, 2.5, 0.85, 0.85, flat(night, 1)), b.disc(x, 2.5, 0.72, 0.72, flat(night, 0));
        for (int i = -3; i <= 3; i++) b.rect(x - 0.62, 2.46 + i * 0.19, 1.24, 2 * texel, flat(night, 4));
    }
    poster(b, 10.2, 1.2, violet, "VOSSK");
    // A pipe that ends at 4.2, where the dark band of paint_outside begins.
    b.rect(12.6, 0.5, 0.14, 3.7, flat(stone, 2)), b.rect(12.6, 0.5, texel, 3.7, flat(stone, 3));
}

}  // namespace

// A robot cat with headphones, bent from tubes of light.
void paint_emblem(Board& b, double x, double y, double size) {
    b.each([=](double u, double v, Colour before) {
        // Everything below is in units of size, so the tubes grow thicker with the emblem. Folding
        // p into side draws both halves at once. The first test that hits wins: the head's outline
        // passes in front of the headphones.
        const double p = (u - x) / size, q = (v - y) / size, side = std::fabs(p);
        // This is 1 on an ellipse about 0.84 wide to either side and 0.6 high. Less 1 and times
        // 0.6 it gives the distance at the crown exactly; at the sides the tube comes out about
        // 1.4 times as thick.
        const double head = std::sqrt(p * p / 0.7 + q * q / 0.36);
        const auto tube = [](double d) { return std::fabs(d) < 1.3 * texel; };
        if (tube((head - 1) * 0.6)) return lit(sakura, 3);
        // Distance to a piece of straight line. Clamping t to 0 and 1 keeps the tube from running
        // on past its ends.
        const auto line = [&](double x0, double y0, double x1, double y1) {
            const double dx = x1 - x0, dy = y1 - y0,
                         t = std::clamp(((side - x0) * dx + (q - y0) * dy) / (dx * dx + dy * dy), 0.0, 1.0);
            return tube(std::sqrt((side - x0 - t * dx) * (side - x0 - t * dx) + (q - y0 - t * dy) * (q - y0 - t * dy)));
        };
        if (line(0.32, 0.6, 0.6, 0.98) || line(0.6, 0.98, 0.72, 0.36)) return lit(sakura, 3);
        if (side > 0.78 && side < 0.98 && std::fabs(q) < 0.3) return lit(neon, 3);
        if (side > 0.24 && side < 0.4 && std::fabs(q + 0.02) < 0.15) return lit(neon, 4);
        // A smile: it lies at -0.3 in the middle and rises to -0.22 at its corners.
        if (side < 0.16 && tube(q + 0.3 - side * 0.5)) return lit(neon, 3);
        return before;
    });
}

// Paints from back to front: wall, plinth and band, then what belongs to the face, then corner
// posts and the roof's edge over all of it. Parts of a face may therefore run under the posts, as
// the violet bay does.
Board paint_outside(Face face) {
    const bool wide = face == Face::front || face == Face::back;
    const double width = wide ? front_width : side_width;
    Board b(width, roof_height);
    b.rect(0, 0, width, roof_height, flat(night, 3));
    for (double u = 0; u < width; u += 0.5) b.rect(u, 0.5, texel, roof_height - 0.5, flat(night, 2));
    b.rect(0, 0, width, 0.5, flat(night, 1)), b.rect(0, 0.5, width, 2 * texel, flat(night, 4));
    b.rect(0, 4.2, width, 0.16, flat(night, 1)), b.rect(0, 4.36, width, 2 * texel, lit(neon, 2));
    if (face == Face::front) entrance(b);
    if (face == Face::back) delivery(b);
    if (!wide) {
        // West and east mirror one another because the front is at the left end of the west face
        // and at the right end of the east one. The arrow points to that end.
        window(b, face == Face::east ? 0.6 : 7.3, 4.1, face == Face::east ? 8 : 11);
        arrow(b, face == Face::east ? 8.2 : 3.8, 2.6, face == Face::east ? 1 : -1);
        poster(b, face == Face::east ? 5.3 : 5.1, 1.35, face == Face::east ? neon : violet, "VOSSK");
    }
    for (const double x : {0.0, width - 0.35})
        b.rect(x, 0, 0.35, roof_height, flat(night, 2)), b.rect(x, 0, texel * 2, roof_height, flat(night, 4));
    b.rect(0, roof_height - 0.34, width, 0.34, flat(stone, 2));
    b.rect(0, roof_height - 0.1, width, 0.1, flat(stone, 4));
    b.rect(0, roof_height - 0.42, width, 2 * texel, lit(neon, 3));
    return b;
}

// Slabs with a line of light in them, and the carpet that leads in. Seen from above, the front at its lower edge.
Board paint_forecourt() {
    constexpr double paved = 2.8, carpet = front_width - door_at;  // the first from the front, the second from the left
    Board b(front_width, forecourt_depth);
    b.each([=](double u, double v, Colour) -> Colour {
        // Tested before the paving, so the carpet lies on top of it and runs on 0.8 m beyond, to
        // the end of the board.
        if (const double way = std::fabs(u - carpet); way < 1.3) {
            if (v > forecourt_depth - 0.08) return flat(gold, 2);
            return way > 1.2 ? flat(gold, 2) : way > 1.0 ? flat(sakura, 0) : flat(sakura, way > 0.85 ? 2 : 1);
        }
        // Distance to the nearest of three edges; the side along the wall has no kerb. Beyond the
        // paving it is negative, and the 0 returned there has no alpha.
        const double edge = std::min({u, front_width - u, paved - v});
        if (edge < 0) return 0;
        if (edge < 0.16) return flat(stone, edge < 0.06 ? 1 : 3);
        if (edge > 0.42 && edge < 0.54) return lit(neon, 2);
        if (std::fmod(u, 1.0) < texel || std::fmod(v, 0.7) < texel) return flat(night, 2);
        // Whole numbers name the slab, so all its points ask for the same chance and get one tone:
        // u 3.4 and v 1.5 belong to slab 3, 2.
        return chance(static_cast<int>(u), static_cast<int>(v / 0.7), 21) > 0.6 ? flat(stone, 1) : flat(night, 3);
    });
    return b;
}

// From the door and the windows, in flat rings like those of lamps. Seen from above like the forecourt.
Board paint_night_light() {
    struct Pool {
        double x;  // from the front's left end
        Ramp ramp;
    };
    // The last two are the middles of the front's windows: 5.9 + 3.1 / 2 and 0.5 + 3.1 / 2. Move
    // them along with the windows.
    constexpr Pool pools[] = {{door_at, sakura}, {7.45, neon}, {2.05, violet}};
    constexpr double wide = 3, out = 1.25;  // metres: their radius, and how far before the front their middles are
    Board b(front_width + 2 * night_light_rim, out + wide);
    b.each([=](double u, double v, Colour) -> Colour {
        // Distances count in radii, so starting at 1 leaves points outside the pools clear. Where
        // pools overlap the nearest one wins and colours don't mix. The door's pool has its middle
        // at u = 2 + 14 - 12 = 4.
        double nearest = 1;
        Ramp ramp = sakura;
        for (const Pool& pool : pools)
            if (const double away = std::hypot(u - night_light_rim - front_width + pool.x, v - out) / wide;
                away < nearest)
                nearest = away, ramp = pool.ramp;
        return nearest < 1 ? veil(ramp, 2, nearest < 0.66 ? 36 : 18) : 0;
    });
    return b;
}

// Nobody on the ground sees it.
Picture paint_roof() {
    Board b(front_width, side_width, flat(stone, 2), 8);
    b.frame(0, 0, front_width, side_width, 0.5, flat(stone, 4));
    return b.art;
}

}  // namespace art::club
