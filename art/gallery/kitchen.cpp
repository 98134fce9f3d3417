// The kitchen, with windows toward the garden.
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

// Gathered at two thirds; way 1 hangs on the left side of its window.
void curtain(Canvas& c, int x, int top, int way) {
    constexpr int width = 34, height = 96, knot = 65;
    for (int y = 0; y < height; y++) {
        const double t = static_cast<double>(y) / height;
        const double wide = width * (y < knot ? 1 - 1.63 * t * t : 0.26 + (t - 0.68) * 0.8);
        for (int i = 0; i < static_cast<int>(wide); i++) {
            const double fold = i / wide * 4 - std::floor(i / wide * 4);
            const bool tied = y == knot || y == knot + 1;
            c.set(x + i * way, top + y, tied ? paint(gold, 2) : paint(sakura, fold < 0.35 ? 2 : fold < 0.8 ? 3 : 4));
        }
    }
}

}  // namespace

Canvas kitchen_wall(const Stage& s, const Windows& windows) {
    const int base = s.wall_rows(), dado = base - 44;
    Canvas c(screen_width, base, paint(cloth, 4));
    for (int x = 4; x < c.width; x += 16)
        for (int y = 4 + x / 16 % 2 * 8; y < base - 50; y += 16)
            c.stamp(x - 1, y - 1, {" s ", "sgs", " s "}, {{'s', paint(sakura, 4)}, {'g', paint(gold, 3)}});
    c.fill(0, dado, c.width, 44, paint(meadow, 4));
    c.fill(0, dado, c.width, 1, paint(meadow, 3));
    c.fill(0, dado - 3, c.width, 3, paint(cloth, 4));
    for (int x = 5; x < c.width; x += 12) c.fill(x, dado + 3, 1, 34, paint(meadow, 3));
    c.fill(0, base - 6, c.width, 6, paint(cloth, 4));
    c.fill(0, base - 6, c.width, 1, paint(cloth, 2));
    cut_windows(c, windows, paint(cloth, 4), paint(meadow, 2), s.view());
    for (const Opening& w : windows) {
        const int top = base - static_cast<int>(w.high * s.view().cos_pitch) - 8;
        const int left = static_cast<int>(w.left), right = static_cast<int>(w.right);
        curtain(c, left - 12, top, 1);
        curtain(c, right + 12, top, -1);
        c.fill(left - 16, top - 2, right - left + 32, 3, paint(earth, 1));
    }
    return c;
}

Canvas planks(const Stage& s) {
    Canvas c(screen_width, screen_height - s.base(), paint(earth, 4));
    const int board = s.corner ? 32 : 24, line = s.corner ? 2 : 1;
    for (int y = 0; y < c.height; y++)
        for (int x = 0; x < c.width; x++) {
            const int across = s.corner ? x - 2 * y + 100 * board : 2 * y, along = s.corner ? x + 2 * y : x;
            const int joint = static_cast<int>(chance(across / board, 1) * 96);
            if (across % board < line || (along + joint) % 96 < line) c.set(x, y, paint(earth, 3));
        }
    return c;
}

void garden(Stage& s, std::initializer_list<double> columns) {
    for (double x : columns) {
        Thing& t = s.add_turned(s.at_wall(x, 0, -60));
        t.casts = false;
        t.puff({-30, 158, 0}, {30, 16, 20}, {sakura, 0}).puff({10, 148, 6}, {30, 20, 20}, {sakura, 0});
        for (double i : {-60, 0, 50}) t.puff({i, i == 0 ? 56.0 : 52.0, 0}, {i < 0 ? 30.0 : 34.0, 14, 20}, {leaf, 0});
    }
}

void long_table(Stage& s, Vec3 middle) {
    Thing& table = s.add(middle);
    slab(table(), {-140, 22, -42}, {140, table_top, 42}, linen, 1);
    slab(table(), {-141, 13, 40}, {141, table_top, 43}, linen, 1)
        .paint()
        .box(here, {0, 14, 42}, {150, 1.2, 4}, 0, {sakura, 2});
    four_legs(table.layers[0], 130, 34, 17, 4.5, oak);
}

void shelf(Stage& s, const Frame& at) {
    Thing& t = s.add_turned(at);
    slab(t(), {-32, 0, -6}, {32, 3, 8}, oak);
    for (double way : {-1, 1}) slab(t(), {way * 24 - 2, -8, -6}, {way * 24 + 2, 0, 4}, dark_oak);
    for (int i = 0; i < 3; i++) jar(t.layers[0], {-25 + i * 10.0, 3, 2}, {i == 1 ? leaf : ember, 1}, i == 1 ? 12 : 9);
    for (int i = 0; i < 2; i++) {
        const Vec3 p{7 + i * 15.0, 11, -2};
        t().cone({p, pitch(78)}, {}, 1.5, 7.5, 7.5, 1, 0.6, china)
            .paint()
            .ball({p, {}}, {0, 0, 2}, {4.4, 4.4, 3}, {i ? sakura : neon, 3});
    }
}

void cupboards(Stage& s, const Frame& left_end, int doors) {
    const double width = doors * 36 + 6;
    Thing& t = s.add_turned(left_end);
    slab(t(), {0, 4, 0}, {width, 34, 40}, {neon, 1});
    t.layers[0].paint();
    for (int i = 0; i < doors; i++) {
        const double x = 4 + i * 36.0;
        slab(t.layers[0], {x, 7, 36}, {x + 32, 32, 44}, {neon, 0}, 0);
        slab(t.layers[0], {x + 1, 7, 36}, {x + 32, 31, 44}, {neon, 1}, 0);
    }
    for (int i = 0; i < doors; i++) t().ball(here, {4 + i * 36.0 + (i % 2 ? 4 : 28), 24, 41}, {1.4, 1.4, 1.4}, brass);
    slab(t(), {-2, 34, 0}, {width, counter_top, 43}, oak);
}

// Each falls to where the one before it was, so that four frames go round.
void drifting_petals(Canvas& c, int frame) {
    constexpr int fall = 32, drift = 20;
    for (int x = -20; x < c.width; x += 37)
        for (int i = -1; i < 6; i++) {
            const int px = x + 7 * (x % 5) - i * drift - frame * drift / 4,
                      py = x * 5 % 29 + i * fall + frame * fall / 4;
            if (frame % 2)
                c.stamp(px, py, {".pp", "ppd", "dd."}, {{'p', paint(sakura, 3)}, {'d', paint(sakura, 2)}});
            else
                c.stamp(px, py, {"ppp.", ".ddp"}, {{'p', paint(sakura, 3)}, {'d', paint(sakura, 2)}});
        }
}

}  // namespace art::gallery
