// The king's hall.
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

void banner(Canvas& c, int x, int y, int w, int h) {  // with the king's own sign
    for (int i = 0; i < w; i++) {
        const int tone = i < 2 || i >= w - 2 ? 3 : (i / 5 + 1) % 3 ? 2 : 1;
        c.fill(x + i, y, 1, h - w / 2 + std::abs(w / 2 - i), paint(violet, tone));
    }
    c.fill(x - 2, y - 2, w + 4, 2, paint(gold, 1));
    c.stamp(x + w / 2 - 5, y + h / 3, {"g    g    g", "gg  ggg  gg", "ggggggggggg", "ggggggggggg", " ggggggggg "},
            {{'g', paint(gold, 3)}});
}

}  // namespace

void hall(Stage& s) {
    const int base = s.wall_rows(), top = base - 132;
    Canvas wall(screen_width, base);
    wall.masonry(34, 13, 4);
    for (int i = 0; i < 5; i++) {  // niches with banners between the columns
        const int x = 95 + i * 150;
        for (auto [inset, p] : {std::pair{0, paint(stone, 3)}, {3, paint(stone, 0)}}) {
            wall.disc(x, top + 34 + inset / 3, 34 - inset, 30 - inset * 2 / 3, p);
            wall.fill(x - 34 + inset, top + 34, 69 - 2 * inset, 98, p);
        }
        wall.disc(x + 2, top + 37, 29, 27, paint(night, 2));
        wall.fill(x - 27, top + 37, 59, 95, paint(night, 2));
        banner(wall, x - 15, top + 30, 31, 58);
        pot(s.add(s.at_wall(x - 75, 0, 26).at)(), {}, base + 88, 15, 14, {stone, 1}, 1)
            .cone(here, {}, 16, 20, 18, 1, 1, {stone, 1});
    }
    s.back_wall(wall);
}

void lotus(Stage& s, Vec3 at, bool blooms) {
    Thing& t = s.add(at);
    t.least = {0.60, 0.58, 0.80};
    t().cone(here, {}, 1.4, 10, 10.5, 1, 0.5, {leaf, 1})
        .cut()
        .box({{}, yaw(at.x * 7)}, {0, 0, 9}, {1.6, 5, 8}, 0, {leaf, 1});
    for (int i = 0; i < 8 && blooms; i++)
        t().ball({{0, 2, 0}, yaw(i * 45.0) * pitch(i % 2 ? 28 : 58)}, {0, 4, 2}, {2.2, 4.4, 1.4}, {sakura, 2});
    if (blooms) t().ball(here, {0, 5, 0}, {2, 2, 2}, {gold, 2});
}

void treasure_chest(Stage& s, Vec3 at) {
    Thing& t = s.add(at);
    const Frame lid{{0, 26, -22}, pitch(-62)};
    t.least = {0.72, 0.62, 0.76};
    slab(t(), {-34, -4, -18}, {34, 17, 18}, oak, 1.5).paint();
    for (double way : {-1, 1}) t.layers[0].box(here, {way * 24, 8, 0}, {3, 30, 30}, 0, brass);
    t().box(lid, {}, {34, 3, 16}, 1.5, oak).paint();
    for (double way : {-1, 1}) t.layers[0].box(lid, {way * 24, 0, 0}, {3, 30, 30}, 0, brass);
    for (int i = 0; i < 26; i++) {
        const Frame coin{{chance(i, 1) * 60 - 30, 15 + chance(i, 2) * 5, chance(i, 3) * 30 - 15},
                         pitch(chance(i, 4) * 60)};
        t().cone(coin, {}, 1.4, 3.4, 3.4, 1, 0.4, {gold, 1});
    }
}

void small_crown(Sculpt& s, const Frame& top) {
    s.part().cone(top, {0, -3, 0}, 5, 5.4, 6, 1, 0.6, brass);
    for (int i = 0; i < 5; i++) {
        const Frame point{top.at, top.axes * yaw(i * 72.0)};
        s.limb(point({0, 1, 5}), point({0, 6, 6.4}), 2, 0.9, brass, 0);
    }
}

}  // namespace art::gallery
