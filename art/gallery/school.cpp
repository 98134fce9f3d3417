// The classroom, with a row of windows.
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {

Canvas school_wall(const Stage& s, const Windows& windows) {
    const int base = s.wall_rows();
    Canvas wall(screen_width, base, paint(cloth, 4));
    wall.fill(0, base - 42, wall.width, 42, paint(cloth, 3));
    wall.fill(0, base - 7, wall.width, 7, paint(violet, 2));
    for (int x = 13; x < wall.width; x += 55) wall.fill(x, base - 36, 1, 26, paint(cloth, 2));
    cut_windows(wall, windows, paint(violet, 4), paint(violet, 2), s.view());
    return wall;
}

Canvas tiles(const Stage& s, Ramp ramp) {
    Canvas c(screen_width, screen_height - s.base(), paint(ramp, 2));
    const int size = s.corner ? 44 : 32, line = s.corner ? 2 : 1;
    for (int y = 0; y < c.height; y++)
        for (int x = 0; x < c.width; x++) {
            const int across = s.corner ? x - 2 * y + 100 * size : 2 * y, along = s.corner ? x + 2 * y : x;
            if (across % size < line || along % size < line) c.set(x, y, paint(ramp, 1));
        }
    return c;
}

void blackboard(Canvas& c, int x, int y) {
    c.fill(x, y, 104, 84, paint(earth, 1));
    c.fill(x + 1, y + 1, 102, 81, paint(earth, 3));
    c.fill(x + 4, y + 4, 96, 75, paint(leaf, 0));
    c.fill(x + 5, y + 5, 94, 73, paint(leaf, 1));
    c.fill(x + 20, y + 82, 64, 3, paint(earth, 3));
    c.fill(x + 30, y + 81, 8, 1, paint(cloth, 4));
    c.fill(x + 44, y + 81, 5, 1, paint(sakura, 3));
}

void chalk_lines(Canvas& c, int x, int y, int width) {
    for (int i = 0; i < 3; i++)
        for (int k = 0; k < width - i * 18; k++)
            if (chance(k / 2, i, 7) > 0.25) c.set(x + k, y + i * 8, paint(leaf, 3));
}

void window_sill(Stage& s) {
    const auto sill = [&](double x, double from, double to) {
        slab(s.add_turned(s.at_wall(x, 54))(), {from, -3, 0}, {to, 1, 9}, {violet, 2});
    };
    if (!s.corner) return sill(0, -10, 650);
    sill(0, -10, *s.corner * std::sqrt(2));
    sill(screen_width, (*s.corner - screen_width) * std::sqrt(2), 10);
}

void chalk_slime(Canvas& c, int middle, int foot, int width, int height, Paint chalk) {
    for (int i = -width; i <= width; i++) {
        const int rise = whole(height * std::sqrt(std::max(0.0, 1 - static_cast<double>(i * i) / (width * width))));
        c.set(middle + i, foot - rise, chalk);
        c.set(middle + i, foot, chalk);
        if (std::abs(i) > width - 3) c.fill(middle + i, foot - rise, 1, rise, chalk);
    }
    for (int way : {-1, 1}) c.fill(middle + way * width / 3, foot - height / 2 - 1, 1, 2 + width / 9, chalk);
    c.fill(middle - 1, foot - height / 4 - 1, 3, 1, chalk);
}

void desk(Stage& s, const Frame& at) {
    Thing& t = s.add_turned(at);
    slab(t(), {-27, 21, -14}, {27, 24, 15}, {earth, 2}, 1);
    slab(t(), {-25, 14, -12}, {25, 21, 12}, oak, 0.6);
    four_legs(t.layers[0], 23, 11, 15, 1.6, {neon, 0});
}
void open_book(Stage& s, const Frame& desk_at, Ramp cover, double turn) {
    const Vec3 p{turn < 0 ? -6.0 : 8.0, 24, 4};
    Thing& t = s.add_turned(desk_at);
    t().box({p, yaw(turn)}, {0, 0.6, 0}, {8, 0.8, 5.6}, 0.3, {cover, 1});
    for (double way : {-1, 1})
        t().box({p, yaw(turn) * roll(way * -8)}, {way * 3.7, 1.8, 0}, {3.4, 0.7, 4.8}, 0.3, linen);
}

void teachers_desk(Stage& s, Vec3 at) {
    Thing& t = s.add(at);
    slab(t(), {-78, 0, -16}, {78, 26, 16}, oak, 1);
    slab(t(), {-82, 26, -20}, {82, 30, 20}, {earth, 2}, 1);
    Thing& on = s.add(at + Vec3{0, 30, 0});
    const Ramp covers[4] = {ember, neon, gold, violet};
    for (int i = 0; i < 4; i++) {
        const Frame b{{-46 + i % 2 * 3.0, 2.4 + i * 4.6, 0}, yaw(i * 14 - 16.0)};
        on().box(b, {}, {15, 2.4, 10}, 0.5, {covers[i], 1}).paint().box(b, {2, 0, 2}, {15, 1.3, 10}, 0, linen);
    }
    on().ball(here, {-44, 25, 2}, {5.4, 5, 5.4}, {ember, 1, Finish::jelly})
        .limb({-44, 29, 2}, {-43, 33, 2}, 0.8, 0.8, dark_oak);
    on().ball(here, {-41, 32, 2}, {2.6, 1.2, 1.6}, {leaf, 2});
    pot(on(), {14, 0, 0}, 3, 9, 8, brass).limb({14, 2, 0}, {14, 8, 0}, 1.6, 1.6, brass);
    on().ball(here, {14, 20, 0}, {13, 13, 13}, {neon, 1, Finish::satin})
        .paint()
        .ball(here, {6, 25, 10}, {7, 6, 8}, {leaf, 2})
        .ball(here, {20, 15, 11}, {5, 6, 6}, {leaf, 2})
        .ball(here, {10, 12, 12}, {3, 3, 5}, {leaf, 2});
}

void cherry_trees(Stage& s) {
    const Material blossom{sakura, 0};
    Thing& tree = s.add_turned(s.at_wall(60, 0, -50));
    Thing& other = s.add_turned(s.at_wall(590, 0, -50));
    tree.casts = other.casts = false;
    tree().limb({10, 0, 0}, {0, 120, 0}, 8, 6, dark_oak).limb({0, 110, 0}, {60, 150, 0}, 5, 3, dark_oak);
    tree.puff({-30, 150, 0}, {36, 22, 20}, blossom)
        .puff({30, 160, 6}, {36, 20, 20}, blossom)
        .puff({90, 150, 6}, {36, 22, 20}, blossom)
        .puff({140, 166, 0}, {30, 14, 20}, blossom);
    other.puff({0, 158, 0}, {36, 20, 20}, blossom).puff({50, 146, 0}, {36, 24, 20}, blossom);
}

}  // namespace art::gallery
