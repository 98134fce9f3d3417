// Three before the king in his flooded hall.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

constexpr double water = 7;
constexpr Vec3 king{108, 0, 136};

void banner(Canvas& c, int x, int y, int w, int h) {  // with the king's own sign
    for (int i = 0; i < w; i++) {
        const int tone = i < 2 || i >= w - 2 ? 3 : (i / 5 + 1) % 3 ? 2 : 1;
        c.fill(x + i, y, 1, h - w / 2 + std::abs(w / 2 - i), paint(violet, tone));
    }
    c.fill(x - 2, y - 2, w + 4, 2, paint(gold, 1));
    c.stamp(x + w / 2 - 5, y + h / 3, {"g    g    g", "gg  ggg  gg", "ggggggggggg", "ggggggggggg", " ggggggggg "},
            {{'g', paint(gold, 3)}});
}

void hall(Stage& s) {
    const int base = s.base();
    Canvas wall(screen_width, base);
    wall.masonry(34, 13, 4);
    for (int i = 0; i < 5; i++) {  // niches with banners between the columns
        const int x = 95 + i * 150;
        for (auto [inset, p] : {std::pair{0, paint(stone, 3)}, {3, paint(stone, 0)}}) {
            wall.disc(x, 34 + inset / 3, 34 - inset, 30 - inset * 2 / 3, p);
            wall.fill(x - 34 + inset, 34, 69 - 2 * inset, base - 34, p);
        }
        wall.disc(x + 2, 37, 29, 27, paint(night, 2));
        wall.fill(x - 27, 37, 59, base - 37, paint(night, 2));
        banner(wall, x - 15, 30, 31, 58);
        pot(s.add({x - 75.0, 0, 26})(), {}, 220, 15, 14, {stone, 1}, 1).cone(here, {}, 16, 20, 18, 1, 1, {stone, 1});
    }
    s.wall(wall, 0, 0, 0);
    s.floor(Canvas(screen_width, screen_height - base, paint(neon, 1)), 0, base, water);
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

void chest(Stage& s, Vec3 at) {  // sunken, open, full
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

// Where somebody stands in the water.
using Waders = std::vector<Vec3>;

Waders heroes(Stage& s, Vec3& orb) {
    const Vec3 left = s.spot(50, 318), middle = s.spot(102, 342), right = s.spot(158, 324);
    Pose guard, ready, pray;
    guard.root = {0, -2, 0};
    guard.hand = {{{-9, -3, 2}, {7, -3, 10}}};
    guard.blade = {-0.5, 0.9, 0.2};
    guard.foot = {{{-3, 0, -3}, {2, 0, 5}}};
    ready.root = {0, -3, 0};
    ready.hand = {{{-11, 3, 3}, {7, -9, 6}}};
    ready.blade = {-0.45, 1, 0.1};
    ready.foot = {{{-4, 0, -5}, {3, 0, 5}}};
    ready.sway = {-3, 3, -4};
    pray.hand = {{{-7, 9, 5}, {7, 9, 5}}};
    pray.lean = -4;
    person(s, Who::old_knight, guard, 160, left, {.armed = true});
    person(s, Who::blade_boy, ready, 190, middle, {.armed = true});
    person(s, Who::angel, pray, 200, right);
    orb = right + Vec3{0, 84, -6};
    s.add(orb)().ball(here, {}, {4.5, 4.5, 4.5}, {gold, 4, Finish::glow});
    s.rig.lamps.push_back({orb + Vec3{0, 0, 10}, {0.5, 0.36, 0.10}, 90});
    return {left, middle, right};
}

Waders court(Stage& s) {
    const Vec3 swimmer = s.spot(478, 268), jumper = s.spot(606, 306), treasure = s.spot(548, 276);
    chest(s, treasure);
    slime(s, sakura, 330, s.spot(536, 276, 18), {.mood = Mood::joy, .hat = small_crown});
    slime(s, neon, 320, swimmer, {.squash = Squash::pressed, .hat = small_crown});
    slime(s, gold, 340, jumper, {.squash = Squash::stretched, .mood = Mood::joy, .hat = small_crown});
    for (auto [x, row] : {std::pair{262, 354}, {404, 338}, {572, 356}, {628, 340}})
        lotus(s, s.spot(x, row, water), false);
    for (auto [x, row] : {std::pair{232, 344}, {432, 350}, {598, 350}}) lotus(s, s.spot(x, row, water), true);
    // Somebody has sent lights across the water.
    for (auto [x, row, paper] : {std::tuple{236, 236, gold},
                                 {318, 206, ember},
                                 {366, 262, gold},
                                 {428, 214, sakura},
                                 {500, 196, gold},
                                 {590, 226, ember}})
        paper_lantern(s, s.spot(x, row, water), paper);
    return {swimmer, jumper};
}

}  // namespace

Picture party_dungeon(const View& view, int frame) {
    Stage s(view, 132, frame);
    s.rig.shade = {0.42, 0.48, 0.74};
    s.rig.to_key = unit({0.28, 1, -0.2});
    s.rig.key = {0.34, 0.42, 0.22};
    s.rig.open = s.rig.air = [](Vec3 p) {  // one hole in the roof, right above the king
        const double x = p.x - king.x - p.y * 0.28, z = p.z - king.z - 10 + p.y * 0.2;
        return x * x + z * z < 104 * 104;
    };
    hall(s);
    slime(s, violet, 10, king, {.size = 5.5});
    Vec3 orb;
    Waders waders = heroes(s, orb);
    for (Vec3 p : court(s)) waders.push_back(p);

    s.develop();
    s.mirror(
        water, [](int, int) { return 0.55; }, shown_as(paint(night, 2)), 5, 36);
    s.shafts(shown_as(paint(neon, 4)), 0.09, 200);
    for (double radius : {92, 104, 122}) s.ripple(king + Vec3{0, water, 0}, radius, shown_as(paint(neon, 4)), 0.35);
    for (Vec3 p : waders)
        for (double radius : {15, 23}) s.ripple(p + Vec3{0, water, 0}, radius, shown_as(paint(neon, 3)), 0.45);
    for (const Lamp& lamp : s.rig.lamps)
        if (lamp.shine > 0) s.halo(lamp.at, lamp.shine, lamp.light * 0.16);
    s.halo(orb, 15, {0.16, 0.12, 0.04});
    s.specks(260, {0, water, 0}, {330, 230, 400}, [&](int i, Vec3 p, int x, int y) {  // blossom falls in with the light
        if (!s.rig.open(p)) return;
        for (int k = 0; k < 2 + i % 2; k++) s.over(x + k, y, shown_as(paint(sakura, 4)));
        for (int k = 0; k < 2 && i % 3; k++) s.over(x + k + i % 4 / 2, y + 1, shown_as(paint(sakura, 3)));
    });
    return s.picture();
}

}  // namespace art::gallery
