// The towers on the far shore: larger than what the meadow sees of them, and full of signs.
#include "art/core/numbers.h"
#include "art/place/sky.h"
#include "art/side/side.h"

namespace art::beside {
namespace {

class Shore {
public:
    Shore(Picture page, bool dark) : out(std::move(page)), dark_(dark) {}
    Picture out;

    // Sets towers from left to right until the page is full. About two in five are tall, from 56
    // pixels up; the others stay near 20 to 45. The different second numbers keep the rolls for
    // width, height and gap apart. Two chances multiplied make narrow gaps common and wide ones
    // rare.
    void build() {
        for (int x = 0, i = 0; x < out.width; i++) {
            const int w = 15 + static_cast<int>(chance(i, 61) * 19);
            const bool tall = chance(i, 62) > 0.62;
            tower(x, w, tall ? 56 + static_cast<int>(chance(i, 63) * 42) : 20 + static_cast<int>(chance(i, 63) * 26),
                  i);
            x += w + static_cast<int>(chance(i, 64) * chance(i, 65) * 60);
        }
        // Comes last, so it covers the feet of the towers.
        for (int x = 0; x < out.width; x++)  // the promenade over there, with its lamps
            rect(x, out.height - 4, 1, 4, x % 9 == 4 ? 0xf7d271 : dark_ ? 0x16203a : 0x5a4f86);
    }

private:
    void rect(int x, int y, int w, int h, Colour rgb) {
        // Goes column by column, so that whatever runs over one edge comes in at the other and the
        // full turn closes: on a page of 2048, x 2047 with width 3 fills 2047, 0 and 1. Colours
        // come without alpha and are made solid here.
        for (int i = 0; i < w; i++) out.fill((x + i + out.width) % out.width, y, 1, h, 0xff000000 | rgb);
    }
    void tower(int x, int w, int h, int seed) {
        const Colour front = dark_ ? 0x1b2350 : 0x7d6aa0, side = dark_ ? 0x121839 : 0x64548e,
                     ledge = dark_ ? 0x2d3770 : 0xa585b0;
        const Colour signs[4] = {0x6be3d4, 0xeb95ae, 0xae8ae2, 0x1fb0b8};
        const Colour sign = signs[seed % 4];
        // Two thirds of the width are the bright front, the rest the darker side: 20 and 10 for a
        // tower 30 wide.
        const int top = out.height - h, lit = w * 2 / 3;
        rect(x, top, w, h, side), rect(x, top, lit, h, front), rect(x, top, lit, 1, ledge);
        // Windows of 2 × 2 on a grid of 3 × 4. Swapping u and y gives a second roll for the
        // colour, apart from the one that decides whether there is a light. Gold is dimmer on the
        // side wall.
        for (int y = top + 4; y < out.height - 5; y += 4)
            for (int u = 2; u < w - 2; u += 3)
                if (chance(seed, u, y) > (dark_ ? 0.50 : 0.62))
                    rect(x + u, y, 2, 2,
                         chance(seed, y, u) > 0.25 ? (u < lit ? 0xf7d271 : 0xdfa13c)
                         : chance(y, u) > 0.5      ? 0x6be3d4
                                                   : 0xae8ae2);
        // What follows needs height, and letters and flower would not fit a low tower. The tall
        // ones start at 56, so they all pass.
        if (h < 50) return;
        rect(x, top - 1, w, 1, sign);
        const int set_back = w / 4;
        // The remainder by 3 picks one of three crowns and the remainder by 4 the sign's colour,
        // so the pairing comes round again after twelve towers.
        if (seed % 3 == 0) {
            rect(x + set_back, top - 9, w - 2 * set_back, 8, side),
                rect(x + set_back, top - 9, lit - set_back, 8, front);
            rect(x + w / 2, top - 20, 1, 11, ledge), rect(x + w / 2, top - 21, 1, 2, 0xef7a5c);
        }
        if (seed % 3 == 1)  // letters down the corner
            for (int k = 0; k < 6; k++) {
                rect(x + w - 6, top + 5 + k * 6, 5, 5, 0x0b1325);
                rect(x + w - 5, top + 6 + k * 6, 3, 1, sign), rect(x + w - 5 + k % 3, top + 6 + k * 6, 1, 3, sign);
                if (k % 2) rect(x + w - 5, top + 8 + k * 6, 3, 1, sign);
            }
        if (seed % 3 == 2) {  // a flower of light
            const int cx = x + lit / 2, cy = top + 11;
            for (int j = -8; j <= 8; j++)
                for (int i = -8; i <= 8; i++)
                    if (const int d = i * i + j * j; d < 70) rect(cx + i, cy + j, 1, 1, d > 50 ? 0x1fb0b8 : 0x0b1325);
            // Five petals 72 degrees apart. The cosine is taken away because rows count downward,
            // which puts the first petal at the top; the -1 centres its 3 × 3 square.
            for (int p = 0; p < 5; p++)
                rect(whole(cx + 3.6 * art::sine(p * 72)) - 1, whole(cy - 3.6 * art::cosine(p * 72)) - 1, 3, 3,
                     0xeb95ae);
            rect(cx, cy, 1, 1, 0xf7d271);
        }
    }
    bool dark_;
};

}  // namespace

// The small city of the meadow's sky stands behind, by day in the upper half of its page.
Picture paint_shore(Hour hour) {
    const bool dark = hour == Hour::night;
    const Picture both = place::paint_city();
    Picture far(shore_width, both.height / 2);
    for (int y = 0; y < far.height; y++)
        for (int x = 0; x < far.width; x++) far.at(x, y) = both.at(x % both.width, y + dark * far.height);
    // dark counts as 0 or 1 here, so night reads the lower half. The small city repeats sideways
    // until the wider page is full.
    Shore s(std::move(far), dark);
    // Must come before build(), whose towers already have their evening colours. White becomes
    // 200, 146, 186; see-through cells are skipped, so the sky stays open.
    if (!dark)  // the far layers of the day, in evening light
        for (Colour& c : s.out.cells)
            if (c >> 24)
                c = 0xff000000 | (c >> 16 & 255) * 200 / 255 << 16 | (c >> 8 & 255) * 146 / 255 << 8 |
                    (c & 255) * 186 / 255;
    s.build();
    return s.out;
}

}  // namespace art::beside
