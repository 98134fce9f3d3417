// Three before the king in his flooded hall.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

constexpr double water = 7;
constexpr Vec3 king{108, 0, 136};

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
    treasure_chest(s, treasure);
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
    s.floor(Canvas(screen_width, screen_height - s.base(), paint(neon, 1)), 0, s.base(), water);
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
    s.halos(0.16);
    s.halo(orb, 15, {0.16, 0.12, 0.04});
    s.specks(260, {0, water, 0}, {330, 230, 400}, [&](int i, Vec3 p, int x, int y) {  // blossom falls in with the light
        if (!s.rig.open(p)) return;
        for (int k = 0; k < 2 + i % 2; k++) s.over(x + k, y, shown_as(paint(sakura, 4)));
        for (int k = 0; k < 2 && i % 3; k++) s.over(x + k + i % 4 / 2, y + 1, shown_as(paint(sakura, 3)));
    });
    return s.picture();
}

}  // namespace art::gallery
