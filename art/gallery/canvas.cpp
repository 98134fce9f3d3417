#include "art/gallery/canvas.h"

#include <cstdlib>

#include "art/core/numbers.h"

namespace art::gallery {

void Canvas::disc(double cx, double cy, double radius_x, double radius_y, Paint p) {
    for (int y = whole(cy - radius_y); y <= whole(cy + radius_y); y++)
        for (int x = whole(cx - radius_x); x <= whole(cx + radius_x); x++) {
            const double u = (x - cx) / radius_x, v = (y - cy) / radius_y;
            if (u * u + v * v <= 1) set(x, y, p);
        }
}

Picture Canvas::coloured() const {
    Picture out(width, height);
    for (std::size_t i = 0; i < cells.size(); i++)
        if (cells[i] != clear) out.cells[i] = opaque(hex_of(cells[i]));
    return out;
}

void Canvas::stamp(int x, int y, std::initializer_list<const char*> rows,
                   std::initializer_list<std::pair<char, Paint>> ink) {
    for (const char* row : rows) {
        for (int i = 0; row[i]; i++)
            for (auto [letter, p] : ink)
                if (row[i] == letter) set(x + i, y, p);
        y++;
    }
}

void Canvas::sky(int foot, std::initializer_list<Paint> bands) {
    constexpr int order[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
    const int last = static_cast<int>(bands.size()) - 1;
    for (int y = 0; y < foot; y++)
        for (int x = 0; x < width; x++) {
            const double t = static_cast<double>(y) * (last + 1) / foot;
            const double seam = (t - std::floor(t) - 0.55) * 2.2;
            const int band = static_cast<int>(t) + (seam > (order[y & 3][x & 3] + 0.5) / 16);
            set(x, y, bands.begin()[std::min(last, band)]);
        }
}

void Canvas::stars(int count, int foot) {
    for (int i = 0; i < count; i++)
        set(static_cast<int>(chance(i, 1) * width), static_cast<int>(chance(i, 2) * foot),
            paint(i % 5 ? night : cloth, 4));
}

void Canvas::full_moon(int x, int y) {
    disc(x, y, 19, 19, paint(cloth, 4));
    disc(x - 6, y - 4, 4, 3, paint(cloth, 3));
    disc(x + 6, y + 6, 5, 4, paint(cloth, 3));
}

void Canvas::skyline(const Towers& t) {
    for (int x = -6, i = 0; x < width; i++) {
        const int w = 9 + static_cast<int>(chance(i, t.seed, 1) * 12);
        const int h = static_cast<int>(t.height * (0.35 + 0.65 * chance(i, t.seed, 2))), top = t.foot - h;
        fill(x, top, w, h, t.shade);
        fill(x, top, std::max(2, w / 4), h, t.light);
        if (i % 3 == 0) fill(x + w / 2, top - 6, 1, 6, t.shade);
        if (i % 3 == 1) fill(x + 2, top - 3, w - 5, 3, t.shade);
        for (int y = top + 3; y < t.foot - 2; y += 3)
            for (int k = x + w / 4 + 1; k < x + w - 1; k += 2)
                if (chance(k, y, t.seed) < t.lit) set(k, y, t.window);
        x += w + static_cast<int>(chance(i, t.seed, 3) * 5);
    }
}

void Canvas::masonry(int block_width, int block_height, int seed) {
    for (int y = 0, row = 0; y < height; y += block_height, row++)
        for (int x = -row % 2 * block_width / 2 - static_cast<int>(chance(row, seed) * 6), i = 0, w; x < width;
             x += w, i++) {
            w = block_width - 4 + static_cast<int>(chance(row, i, seed) * 9);
            const int tone = chance(row, i, seed + 1) > 0.75 ? 1 : 2;
            fill(x, y, w, block_height, paint(stone, tone));
            fill(x, y + 1, w, 1, paint(stone, tone + 1));
            fill(x, y, w, 1, paint(stone, 0));
            fill(x, y, 1, block_height, paint(stone, 0));
        }
}

Canvas bubble(char what) {
    Canvas c(11, 12);
    c.stamp(0, 0,
            {"  ooooooo  ", " owwwwwwwo ", "owwwwwwwwwo", "owwwwwwwwwo", "owwwwwwwwwo", "owwwwwwwwwo", "owwwwwwwwwo",
             "owwwwwwwwwo", " owwwwwwwo ", "  ooowooo  ", "    owo    ", "     o     "},
            {{'o', paint(night, 2)}, {'w', paint(cloth, 4)}});
    if (what == '!') {
        c.fill(5, 2, 2, 4, paint(ember, 2));
        c.fill(5, 7, 2, 1, paint(ember, 2));
    } else {
        for (int x : {2, 5, 8}) c.set(x, 5, paint(night, 2));
    }
    return c;
}

}  // namespace art::gallery
