// What lies on floors.
#include "art/rooms/pieces.h"

namespace art::rooms {
namespace {

constexpr double texel = Board::texel;

// A floor's tile is as wide as a panel; shapes are large and tones close, so that they stay calm from afar.
void quarters(const std::function<void(double x, double y, bool odd)>& paint_one) {
    for (int i = 0; i < 4; i++) paint_one(i % 2 * 1.5, i / 2 * 1.5, (i + i / 2) % 2);
}
void marble(Board& b) {
    quarters([&](double x, double y, bool odd) {
        b.rect(x, y, 1.5, 1.5, odd ? 0xff5f6685 : 0xff535a78);
        b.rect(x, y + 1.5 - 2 * texel, 1.5, 2 * texel, odd ? 0xff666d8c : 0xff595f7e);
    });
    // The four slabs meet at 1.5, 1.5, and the sum of the two distances from there draws a small
    // gold diamond over the joint. It has to come after the slabs.
    b.each([](double u, double v, Colour before) {
        return std::fabs(u - 1.5) + std::fabs(v - 1.5) < 0.24 ? flat(gold, 1) : before;
    });
}
void planks(Board& b) {
    for (int j = 0; j < 6; j++) {
        b.rect(0, j * 0.5, 3, 0.5, j % 2 ? 0xffa97656 : 0xff9f6d50);
        // Each plank has one joint, at a place that depends on its number.
        b.rect(3 * chance(j, 5), j * 0.5, 2 * texel, 0.5, flat(earth, 2));
    }
}
void grating(Board& b) {
    quarters([&](double x, double y, bool odd) {
        b.rect(x, y, 1.5, 1.5, flat(night, 1));
        // The dark seam is left on two sides only; the next quarter or tile supplies the others,
        // so all seams are equally wide.
        b.rect(x + 2 * texel, y + 2 * texel, 1.5 - 2 * texel, 1.5 - 2 * texel, odd ? flat(night, 2) : 0xff222e4f);
    });
}
void parquet(Board& b) {
    quarters([&](double x, double y, bool) {
        // This runs over the whole tile once for each quarter, so points more than 0.75 from the
        // quarter's middle must keep their colour, or the last quarter would wipe out the other
        // three. Inside, the sum of distances makes nested diamonds: 0 in the middle, 0.5 and 0.75
        // at the borders.
        b.each([=](double u, double v, Colour before) {
            const double p = std::fabs(u - x - 0.75), q = std::fabs(v - y - 0.75);
            if (p > 0.75 || q > 0.75) return before;
            return p + q < 0.5 ? 0xff4a3780 : p + q < 0.75 ? 0xff3c2c6c : 0xff433176;
        });
    });
}
void lawn(Board& b) {
    b.each([](double u, double v, Colour) {
        // The last arguments, 3 and 12, are the tile's width in the scale of each noise: the
        // second is stretched by 4, and 4 times 3 is 12. Change a scale and its last argument
        // together.
        const double n = noise(u, v, 6, 3) + 0.2 * noise(u * 4, v * 4, 7, 12);
        return n > 0.68 ? 0xff4a9159 : 0xff3a8556;
    });
}
void deck(Board& b) {
    for (int j = 0; j < 12; j++) b.rect(0, j * 0.25, 3, 0.25, j % 2 ? flat(earth, 2) : 0xff96624d);
}
void carpet(Board& b) {
    // Nothing changes along the second axis, so pieces can be laid end to end without a visible
    // joint.
    b.rect(0, 0, 2.5, 2, flat(sakura, 1));
    for (const double x : {0.0, 2.5 - 0.17}) b.rect(x, 0, 0.17, 2, flat(gold, 2));
    b.rect(0.3, 0, 2 * texel, 2, flat(sakura, 2)), b.rect(2.5 - 0.38, 0, 2 * texel, 2, flat(sakura, 2));
}
void rug(Board& b) {
    b.disc(2, 2, 2, 2, flat(neon, 0)), b.disc(2, 2, 1.85, 1.85, flat(neon, 1)), b.disc(2, 2, 1.45, 1.45, flat(neon, 0));
    b.disc(2, 2, 1.35, 1.35, 0xff15607a);
}
void star_map(Board& b) {
    b.disc(4, 4, 4, 4, flat(gold, 1)), b.disc(4, 4, 3.85, 3.85, flat(night, 1));
    // Each ring colours the points within 1.5 texels of its radius, so it is about three texels
    // wide, and leaves the rest as it was.
    for (const double r : {3.2, 2.35, 1.5})
        b.each([&](double u, double v, Colour before) {
            const double p = u - 4, q = v - 4, d = std::sqrt(p * p + q * q);
            return std::fabs(d - r) < 1.5 * texel ? flat(violet, 2) : before;
        });
    b.disc(4, 4, 0.75, 0.75, lit(gold, 2)), b.disc(4, 4, 0.58, 0.58, lit(gold, 3));
    // These four discs lie on the rings: 5.06, 5.06 is 1.5 from the middle, and 2.0, 5.25 is about
    // 2.36. If a ring's radius changes, its discs must move too.
    b.disc(5.06, 5.06, 0.3, 0.3, flat(neon, 2)), b.disc(2.0, 5.25, 0.42, 0.42, flat(ember, 2));
    b.disc(1.9, 1.55, 0.55, 0.55, flat(violet, 3)), b.disc(6.6, 2.2, 0.34, 0.34, flat(sakura, 3));
    for (int i = 0; i < 60; i++) {
        // The square root spreads the stars evenly over the area; without it they would crowd in
        // the middle. A chance of 0.25 gives half the radius, and the inner half of a disc is a
        // quarter of its area.
        const double a = chance(i, 1) * 360, d = 3.6 * std::sqrt(chance(i, 2));
        b.rect(4 + d * cosine(a), 4 + d * sine(a), 2 * texel, 2 * texel, flat(cloth, 1 + i % 3));
    }
}
void crest(Board& b) { paint_flower(b, 3, 3, 3, flat(stone, 1)); }

void mat(Board& b) {  // woven, to sit on
    b.rect(0, 0, 3, 2, flat(leaf, 1)), b.rect(0.12, 0, 2.76, 2, flat(meadow, 3));
    // Eight ribs at 0.25 fill the length of 2, so the weave keeps its spacing from one mat to the
    // next.
    for (int i = 0; i < 8; i++) b.rect(0.12, i * 0.25, 2.76, texel, flat(meadow, 2));
    b.rect(1.5 - texel, 0, 2 * texel, 2, flat(leaf, 1));
}
void checkers(Board& b) {
    for (int i = 0; i < 4; i++)
        for (int j = 0; j < 4; j++) b.rect(i * 0.5, j * 0.5, 0.5, 0.5, (i + j) % 2 ? flat(cloth, 2) : flat(neon, 1));
}
void light_line(Board& b) {  // leads along the ground
    b.rect(0, 0, 3, 0.5, flat(night, 0)), b.rect(0, 0.17, 3, 0.17, lit(neon, 1));
    // Four dashes at a step of 0.75 fill the length of 3. The gap across a joint is 0.35 + 0.1 =
    // 0.45, the same as between dashes, so the line looks endless.
    for (int i = 0; i < 4; i++) b.rect(i * 0.75 + 0.1, 0.17, 0.3, 0.17, lit(neon, 2));
}
void light_line_down(Board& b) {
    b.rect(0, 0, 0.5, 3, flat(night, 0)), b.rect(0.17, 0, 0.17, 3, lit(violet, 1));
    for (int i = 0; i < 4; i++) b.rect(0.17, i * 0.75 + 0.1, 0.17, 0.3, lit(violet, 2));
}
void core_ring(Board& b) {
    b.disc(3, 3, 3, 3, flat(night, 0)), b.disc(3, 3, 2.85, 2.85, lit(neon, 1)),
        b.disc(3, 3, 2.68, 2.68, flat(night, 1));
    b.disc(3, 3, 2.2, 2.2, flat(night, 2)), b.disc(3, 3, 1.75, 1.75, veil(neon, 2, 30)),
        b.disc(3, 3, 1.4, 1.4, 0xff1c5f7c);
    // Marks the dark band between the bright ring and the inner floor with four short bars, where
    // the two axes cross it.
    b.each([](double u, double v, Colour before) {
        const double p = u - 3, q = v - 3, d = std::sqrt(p * p + q * q);
        return d > 2.2 && d < 2.68 && (std::fabs(p) < 0.08 || std::fabs(q) < 0.08) ? lit(violet, 2) : before;
    });
}
void moon_rug(Board& b) {
    b.disc(2, 2, 2, 2, flat(gold, 1)), b.disc(2, 2, 1.88, 1.88, flat(violet, 0)), b.disc(2, 2, 1.3, 1.3, flat(gold, 3));
    // A disc in the rug's own colour bites into the gold one and leaves a crescent; where it
    // reaches past the gold it cannot be seen.
    b.disc(2.45, 2.3, 1.1, 1.1, flat(violet, 0));
    for (int i = 0; i < 16; i++) {
        const double d = 1.6;
        // Taking away one texel centres each small square on its point of the circle.
        b.rect(2 + d * cosine(i * 22.5) - texel, 2 + d * sine(i * 22.5) - texel, 2 * texel, 2 * texel, flat(gold, 3));
    }
}
void pond(Board& b) {  // with fish, and leaves that float
    // The return type is written out because a plain 0 is an int while the other results are
    // Colours, and the compiler could not settle on one type.
    b.each([](double u, double v, Colour) -> Colour {
        // The distance is 1 on the ellipse that touches the tile's edges, and noise makes the
        // shore uneven. The tests run from outside to inside: nothing, stones, a dark rim, then
        // water, so their order must stay.
        const double p = (u - 3) / 3, q = (v - 2) / 2,
                     a = std::sqrt(p * p + q * q) + 0.1 * (noise(u * 1.4, v * 1.4, 3) - 0.5);
        if (a > 0.97) return 0;
        if (a > 0.84) return flat(stone, noise(u * 3.2, v * 3.2, 8) > 0.5 ? 3 : 2);
        if (a > 0.8) return flat(neon, 0);
        return noise(u * 1.1, v * 2.6, 5) > 0.62 ? 0xff1a8698 : flat(neon, 1);
    });
    for (int i = 0; i < 6; i++) {
        const double x = 1.6 + 2.8 * chance(i, 2), y = 1.2 + 1.5 * chance(i, 3);
        b.disc(x, y, 0.26, 0.26, flat(leaf, 2)), b.disc(x - 0.03, y + 0.04, 0.18, 0.18, flat(leaf, 3));
        if (i % 2) b.disc(x, y, 0.1, 0.1, flat(sakura, 4));
    }
    for (int i = 0; i < 4; i++) {
        const double x = 1.5 + i * 0.85, y = 1.5 + 0.9 * chance(i, 9);
        b.disc(x, y, 0.2, 0.08, flat(i % 2 ? ember : cloth, 3)),
            b.disc(x - 0.24, y, 0.07, 0.1, flat(i % 2 ? ember : gold, 2));
    }
}
void stepping_stones(Board& b) {
    // The lighter disc is smaller and shifted up and left, so the darker stone shows as a thicker
    // edge below and to the right.
    for (const auto& [x, y, r] : {std::array{0.5, 0.5, 0.27}, {1.2, 1.0, 0.31}, {1.95, 0.6, 0.25}, {2.65, 1.05, 0.29}})
        b.disc(x, y, r, r * 0.85, flat(stone, 2)),
            b.disc(x - 0.03, y + 0.05, r - 0.06, r * 0.85 - 0.07, flat(stone, 3));
}
void picnic(Board& b) {
    // Odd rows and columns are the coloured threads: deep where two cross, paler where one runs,
    // and cloth where there is none. Five squares each way give all four sides the same border.
    for (int i = 0; i < 5; i++)
        for (int j = 0; j < 5; j++)
            b.rect(i * 0.5, j * 0.5, 0.5, 0.5,
                   i % 2 && j % 2   ? flat(ember, 2)
                   : i % 2 || j % 2 ? flat(ember, 3)
                                    : flat(cloth, 4));
}

// ---------------------------------------------------------------- light that lies on a floor
void pool(Board& b) { b.disc(2, 2, 2, 2, veil(gold, 3, 13)), b.disc(2, 2, 1.35, 1.35, veil(gold, 3, 22)); }
void cold_pool(Board& b) { b.disc(2, 2, 2, 2, veil(neon, 2, 12)), b.disc(2, 2, 1.2, 1.2, veil(neon, 3, 22)); }
// From a high window with bars, aslant.
void beam(Board& b, Colour bar, Colour light, Colour middle) {
    // The beam is 3.3 wide and slides by 1.6 over its length of 6, which together make the width
    // of 4.9 in the list of tiles. Bars come at every 1.1 across and every 2 along.
    b.each([=](double u, double v, Colour) {
        const double p = u - 1.6 * (1 - v / 6), across = std::fmod(p, 1.1), along = std::fmod(v, 2.0);
        // This must come before the test for bars: fmod keeps the sign, so a negative p would give
        // a remainder below 0.09 and count as a bar.
        if (p < 0 || p > 3.3) return Colour{0};
        if (across < 0.09 || along < 0.09) return bar;
        return v > 2 && v < 4 ? middle : light;
    });
}
void sunbeam(Board& b) { beam(b, veil(gold, 3, 10), veil(skin, 4, 38), veil(skin, 4, 46)); }
void moonbeam(Board& b) { beam(b, 0, veil(violet, 3, 14), veil(violet, 3, 19)); }

}  // namespace

// The list is made once, on the first call, and later calls return the same one. The sizes must
// match what the painters assume: rug draws around 2, 2 with a radius of 2, so it needs 4 by 4.
const std::vector<Tile>& tiles() {
    static const std::vector<Tile> all = {{"marble", 3, 3, marble},
                                          {"planks", 3, 3, planks},
                                          {"grating", 3, 3, grating},
                                          {"parquet", 3, 3, parquet},
                                          {"lawn", 3, 3, lawn},
                                          {"deck", 3, 3, deck},
                                          {"carpet", 2.5, 2, carpet},
                                          {"rug", 4, 4, rug},
                                          {"crest", 6, 6, crest},
                                          {"star-map", 8, 8, star_map},
                                          {"mat", 3, 2, mat},
                                          {"checkers", 2, 2, checkers},
                                          {"light-line", 3, 0.5, light_line},
                                          {"light-line-down", 0.5, 3, light_line_down},
                                          {"core-ring", 6, 6, core_ring},
                                          {"moon-rug", 4, 4, moon_rug},
                                          {"pond", 6, 4, pond, true},
                                          {"stepping-stones", 3, 1.7, stepping_stones},
                                          {"picnic", 2.5, 2.5, picnic},
                                          {"pool", 4, 4, pool},
                                          {"cold-pool", 4, 4, cold_pool},
                                          {"sunbeam", 4.9, 6, sunbeam, false, moonbeam}};
    return all;
}

}  // namespace art::rooms
