// What lies beyond the walls: an old dam all around, its foot in the mist, a quarter for each view. Ahead stands its
// great gate, the brightest spot and the way one goes; behind is daylight, where one came from; to the sides it leaks.
#include "art/core/numbers.h"
#include "art/place/foliage.h"
#include "art/sluice/sluice.h"

namespace art::sluice {
namespace {

constexpr int quarter = 512, dam_width = 4 * quarter, sky = dam_horizon - 68, dam_height = sky + 96, crest = 22;
constexpr std::uint32_t wall = 0x24423f, edge = 0x325a56, dark = 0x152d2c;

// Its foot lies in the mist, in flat steps.
std::uint32_t misty(std::uint32_t colour, int y) {
    return mixed(colour, mist, std::clamp(std::ceil((y - 64) / 6.0) * 0.2, 0.0, 1.0));
}

// Bays of 64: a window above, an arch below; water still comes through some of them.
void bays(Picture& out) {
    for (int x = 0; x < dam_width; x++) {
        const int bay = x & 63, number = x / 64, off = std::abs(bay - 32), top = number % 2 ? crest - 2 : crest + 2;
        for (int y = top; y < 96; y++) {
            const bool ledge =
                y < top + 3 || (y > 45 && y < 48) || (off > 25 && (y < top + 7 || (bay > 3 && bay < 32)));
            const bool arch = off < 19 && y > 54 + off * off / 24,
                       window = off < 6 && y > top + 8 + off * off / 8 && y < 43;
            const bool water = arch && number % 4 == 1 && off < 8 && chance(x, y / 9, 353) > 0.2;
            out.at(x, sky + y) = misty(water ? 0x4c8c88 : ledge ? edge : arch || window ? dark : wall, y);
        }
        if (off == 0 && chance(number, 354) > 0.5)  // somebody is in
            out.fill(x - 2, sky + top + 13, 4, 5, opaque(0xf0a860));
    }
}

// A tower with an arch of light in it, from the middle outward.
void tower(Picture& out, int middle, const std::uint32_t (&light)[4], bool grating) {
    constexpr int half = 46;
    for (int x = middle - half; x < middle + half; x++)
        for (int y = 15; y < 96; y++) {
            const double off = std::fabs(x + 0.5 - middle);
            std::uint32_t c = y < 19 || off > half - 3 || (off > 33 && off < 36) ? edge : 0x2a4a47;
            if (off < 30 && y > 46 + off * off / 30) c = edge;
            if (off < 26 && y > 50 + off * off / 26) {
                const bool bar =
                    grating ? static_cast<int>(off) % 7 == 6 || y % 14 == 3 : y > 66 && y % 5 == 0;  // or steps
                c = bar ? dark : light[off < 8 ? 0 : off < 14 ? 1 : off < 20 ? 2 : 3];
            }
            out.at(x, sky + y) = misty(c, y - 9);
        }
}

// The flower over the great gate.
void flower(Picture& out, int middle) {
    for (int y = -10; y <= 10; y++)
        for (int x = -10; x <= 10; x++) {
            bool petal = false;
            for (int k = 0; k < 5; k++) {
                const double c = cosine(k * 72 - 90), d = sine(k * 72 - 90), u = (x * c + y * d - 5) / 4.4,
                             v = (y * c - x * d) / 2.9;
                petal |= u * u + v * v < 1;
            }
            const int r = x * x + y * y;
            if (r < 112) out.at(middle + x, sky + 33 + y) = opaque(r > 84 ? 0x3f8f8c : petal ? 0xb0708c : dark);
        }
}

// Most of what the dam holds back comes out here.
void great_fall(Picture& out, int middle) {
    for (int x = middle - 30; x < middle + 30; x++)
        for (int y = 30; y < 96; y++) {
            const double off = std::fabs(x + 0.5 - middle), wide = 16 + (y - 30) * 0.06;
            if (off > wide + 4) continue;
            const double run = chance(x / 2, (y + x % 5 * 3) / 11, 355);
            std::uint32_t c = off > wide   ? (y < 38 ? edge : wall)
                              : run > 0.74 ? 0x8fd0c4
                              : run > 0.34 ? 0x5ba39c
                                           : 0x3f7f7c;
            if (y < 36 && off <= wide) c = dark;
            out.at(x, sky + y) = misty(c, y - 6);
        }
}

// Small lights on a string between the piers, for whoever is welcome.
void garlands(Picture& out) {
    for (int x = 0; x < dam_width; x++) {
        const int along = x % 128, middle = (x + quarter / 2) % quarter;
        if (middle < 50 || middle > quarter - 50) continue;
        const double t = along / 64.0 - 1;
        const int y = sky + 57 - static_cast<int>(9 * t * t);
        out.at(x, y) = opaque(0x10211f);
        if (along % 12 == 4) {
            const bool pink = along % 24 == 4;
            out.fill(x - 1, y + 1, 2, 3, opaque(pink ? 0xd8849c : 0xf0b060));
        }
    }
}

// Trees on the crest, beside the towers. One that crosses the seam is drawn at both ends.
void crowns(Picture& out, const View& view) {
    constexpr std::uint32_t tones[5] = {0x33304a, 0x3a344c, 0x4c4258, 0x65526c, 0x7a6078};
    place::Foliage trees;
    for (int side = 0; side < 4; side++)
        for (int i = 0; i < 9; i++) {
            const double x = side * quarter + quarter / 2 + 50 + (i + 0.3 * chance(i, side, 352)) * 50,
                         size = 10 + 14 * chance(i, side + 4, 352);
            for (const int seam : {0, dam_width})
                trees.puff(sakura, {x - seam, 2 + size * 0.2, 0}, {size * 1.3, size * 0.5, size});
        }
    Sprite leaves(dam_width, dam_height, 0, sky + crest);
    place::render_leaves(leaves, trees, view);
    for (std::size_t i = 0; i < leaves.cells.size(); i++)
        if (leaves.cells[i].solid()) out.cells[i] = opaque(tones[tone_of(leaves.cells[i].paint)]);
}

}  // namespace

Picture paint_dam(const View& view) {
    Picture out(dam_width, dam_height);
    for (int y = 0; y < dam_height; y++) {  // mist in flat bands, darker above
        const double up = std::clamp(std::ceil((dam_horizon - y) / 21.0) / 5, 0.0, 1.0);
        out.fill(0, y, dam_width, 1, mixed(0x1c3634, 0x0f1f28, up));
    }
    bays(out);
    garlands(out);
    tower(out, quarter / 2, {0x8fd8c4, 0x559f98, 0x33706e, 0x234f50}, true);
    flower(out, quarter / 2);
    great_fall(out, quarter * 3 / 2);
    tower(out, quarter * 5 / 2, {0xffe2a8, 0xd8a070, 0x8c6a5c, 0x45504c}, false);
    great_fall(out, quarter * 7 / 2);
    crowns(out, view);
    for (int y = 0; y < dam_height; y++) {  // the view looks at the first column
        const auto row = out.cells.begin() + y * dam_width;
        std::rotate(row, row + quarter / 2, row + dam_width);
    }
    return out;
}

}  // namespace art::sluice
