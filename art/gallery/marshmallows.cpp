// Night over the glow. Nobody remembers what the fight was about.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

constexpr double top = -76, middle = 166, half_depth = 54, edge = middle + half_depth;  // of the quay they camp on

void starry_sky(Canvas& c) {
    c.sky(c.height,
          {paint(night, 0), paint(night, 1), paint(night, 2), paint(violet, 1), paint(sakura, 1), paint(sakura, 2)});
    c.stars(150, 130);
    c.full_moon(383, 66);
}

void sweet_on_a_stick(Sculpt& s, Vec3 hand, Vec3 tip, Material sweet) {
    s.part().limb(hand, tip, 1, 0.8, {earth, 2});
    s.part()
        .limb(tip + Vec3{0, 3, 0}, tip - Vec3{0, 3, 0}, 4.6, 4.6, sweet)
        .paint()
        .box(here, tip - Vec3{0, 8, 0}, {9, 4, 9}, 0, {gold, 2});
}

void roasting(Stage& s, Who who, double x, double facing, Vec3 reach, double swing) {
    Pose sit = seated({-3, -5, 11}, {4, -9, 8});
    sit.foot = {{{0, -2 + swing, 11}, {0, -2 - swing, 12}}};
    sit.lean = 8;
    const auto stick = [=](Hero& h) {
        sweet_on_a_stick(h.layers[weapon], h.bones.hand[0], h.bones.hand[0] + reach, {cloth, 3});
    };
    person(s, who, sit, facing, {x, top - 11, edge}, {.mood = Mood::joy, .extra = stick});
}

void shelter(Stage& s, Vec3 at) {
    Thing& t = s.add(at);
    const Material canvas{leaf, 1}, dark{night, 1};
    for (double way : side)
        t().box({{way * 17, 21, 0}, roll(way * 38)}, {}, {1.6, 29, 32}, 0.5, canvas)
            .paint()
            .box({{way * 17, 21, 0}, roll(way * 38)}, {0, -22, 0}, {9, 4, 60}, 0, {gold, 2});
    t().box({{0, 17, -24}, {}}, {}, {20, 16, 2}, 0, dark);
    for (double way : side) t().limb({way * 3, 48, 33}, {way * -32, 0, 33}, 1.3, 1.3, oak);
}

void camp(Stage& s) {
    quay(s, -10, 250, top, middle, half_depth);
    shelter(s, {44, top, middle - 26});
    roasting(s, Who::leaf_girl, 58, 16, {12, -30, 40}, 2);
    roasting(s, Who::blade_boy, 142, 344, {-8, -32, 40}, -2);

    // The one he hit sits between them, and gets the first.
    const auto plaster = [](Sculpt& h, const Frame& head) {
        for (double turn : {45.0, -45.0})
            h.part().box({head({-5, -3, 7}), head.axes * pitch(34) * roll(turn)}, {}, {5.5, 1.8, 1.4}, 0.4, linen);
    };
    slime(s, sakura, 4, {100, top + 5, edge - 2}, {.size = 1.2, .mood = Mood::joy, .hat = plaster});
    slime(s, violet, 340, {196, top, middle - 8}, {.size = 1.95, .mood = Mood::asleep});  // a sofa
    slime(s, gold, 340, {192, top + 37, middle - 6}, {.squash = Squash::pressed, .mood = Mood::asleep});
    slime(s, neon, 300, {188, top + 5, edge - 2}, {.squash = Squash::stretched, .size = 1.05, .mood = Mood::joy});
    paper_lantern(s, {104, top, middle - 20}, gold);
}

void others(Stage& s) {
    quay(s, 510, 666, top, 180, 34);
    const Vec3 burnt{548, top, 186};
    slime(s, ember, 330, burnt, {.size = 1.15, .mood = Mood::shock});
    Thing& charcoal = s.add(burnt);
    charcoal().limb({13, 10, 12}, {26, 34, 18}, 1, 0.8, {earth, 2});
    charcoal().limb({26, 32, 18}, {26, 38, 18}, 4.6, 4.6, {night, 0});
    charcoal().limb({26, 42, 18}, {28 - s.bob(), 52, 18}, 3.4, 0.8, {gold, 3, Finish::glow});
    s.rig.lamps.push_back({burnt + Vec3{26, 46, 30}, {0.5, 0.32, 0.1}, 80, 12});
    slime(s, leaf, 320, {612, top, 186}, {.mood = Mood::joy});
    for (int i : {0, 1, 2}) {  // the hot bath has guests
        const Vec3 bath = s.spot(396 + i * 36, 316 + i % 2 * 14, lake_level - 5);
        slime(s, i == 1 ? gold : ember, 20 - i * 30, bath,
              {i == 1 ? Squash::pressed : Squash::rest, 1.05, Mood::joy, {}})
            .least = {1, 0.9, 0.85};
    }
}

}  // namespace

Picture marshmallows(const View& view, int frame) {
    Stage s(view, 108, frame);
    s.rig.shade = {0.46, 0.40, 0.74};
    s.rig.to_key = unit({0, -0.42, 0.90});
    s.rig.key = {0.34, 0.14, 0};
    vault(s, {.beyond = starry_sky, .shift = -10, .glow = -1});
    camp(s);
    others(s);
    s.develop();
    s.halos(0.16);
    embers(s);
    return s.picture();
}

}  // namespace art::gallery
