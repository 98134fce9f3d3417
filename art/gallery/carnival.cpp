// A night at the fair: lanterns, a wheel, a tent, a stall, and all of it again in the wet ground.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

constexpr Light lantern_light{1, 0.62, 0.25};

// A string of paper lanterns. Every lantern is a lamp; whatever its paper, most of its light is warm.
void garland(Stage& s, Vec3 from, Vec3 to, double sag, int count, std::initializer_list<Ramp> papers) {
    Thing& t = s.add(from);
    t.casts = false;
    const auto at = [&](double k) { return (to - from) * k - Vec3{0, sag * 4 * k * (1 - k), 0}; };
    t();
    for (int i = 0; i < 24; i++) t.layers[0].limb(at(i / 24.0), at((i + 1) / 24.0), 0.6, 0.6, {night, 0}, 0);
    for (int i = 0; i < count; i++) {
        const Vec3 p = at((i + 0.5) / count) - Vec3{0, 6, 0}, rim{0, 5.2, 0};
        const Ramp paper = papers.begin()[static_cast<std::size_t>(i) % papers.size()];
        t().ball(here, p, {5.4, 5.8, 5.4}, {paper, 3, Finish::glow})
            .paint()
            .box(here, p + rim, {8, 1, 8}, 0, dark_oak)
            .box(here, p - rim, {8, 1, 8}, 0, dark_oak);
        s.rig.lamps.push_back({from + p, blend(shown_as(paint(paper, 3)), lantern_light, 0.75) * 0.66, 290, 11});
    }
}

void wheel(Stage& s, Vec3 at, double radius) {
    Thing& t = s.add(at);
    t.casts = false;
    t.least = {0.80, 0.74, 0.95};
    const auto rim = [&](double angle, double k, double z) {
        return Vec3{cosine(angle) * radius * k, sine(angle) * radius * k, z};
    };
    for (double way : {-1, 1}) t().limb({way * radius * 0.5, -at.y, -8}, {0, 0, -8}, 3.4, 2.4, {night, 2});
    for (int i = 0; i < 10; i++) t().limb({0, 0, -4}, rim(i * 36.0 + 10, 1, -4), 1, 1, {violet, 1}, 0);
    for (Ramp tube : {neon, sakura}) {  // two rings of light
        const double k = tube == neon ? 1 : 0.8;
        t();
        for (int angle = 0; angle < 360; angle += 9)
            t.layers[0].limb(rim(angle, k, -3), rim(angle + 9, k, -3), 1.3, 1.3, {tube, 2, Finish::glow}, 0);
    }
    for (int i = 0; i < 10; i++) {  // bulbs and cabins
        const Ramp c = i % 3 == 0 ? ember : i % 3 == 1 ? gold : violet;
        const Vec3 cabin = rim(i * 36.0 + 10, 1, 4) - Vec3{0, 9, 0};
        t().ball(here, rim(i * 36.0 + 28, 0.9, -1), {2.2, 2.2, 2.2}, {gold, 3, Finish::glow});
        t().ball(here, cabin, {8.5, 6, 7}, {c, 1}).cut().box(here, cabin + Vec3{0, 6, 0}, {12, 5, 12}, 0, {c, 1});
        t().cone(here, cabin + Vec3{0, 7, 0}, 5, 9.5, 1, 1, 0.5, {c, 2});
        t().box(here, cabin + Vec3{0, 3.6, 1}, {5, 3, 5}, 0.5, {gold, 3, Finish::glow});
    }
    t().ball(here, {0, 0, 2}, {6, 6, 4}, {gold, 3, Finish::glow})
        .paint()
        .ball(here, {0, 0, 6}, {3, 3, 4}, {sakura, 3, Finish::glow});
}

void tent(Stage& s, Vec3 at) {  // striped, lit from inside
    Thing& t = s.add(at);
    t.least = {0.62, 0.54, 0.74};
    t().cone(here, {}, 44, 62, 62, 0.8, 1, {cloth, 1}).cone(here, {0, 44, 0}, 46, 72, 3, 0.8, 1, {cloth, 1}).paint();
    for (int i = 0; i < 12; i++) t.layers[0].box({{}, yaw(i * 30.0)}, {0, 50, 50}, {7.5, 60, 50}, 0, {sakura, 1});
    t.layers[0].box(here, {0, 12, 50}, {13, 24, 30}, 0, {gold, 3, Finish::glow});
    for (int i = 0; i < 16; i++)
        t().ball(here, {sine(i * 22.5) * 70, 43, cosine(i * 22.5) * 57}, {2.4, 2.6, 2.4}, {gold, 3, Finish::glow});
    t().limb({0, 88, 0}, {0, 108, 0}, 1, 1, {night, 3}).box(here, {7, 104, 0}, {7, 3.4, 0.8}, 0, {neon, 2});
    s.rig.lamps.push_back({at + Vec3{0, 30, 90}, lantern_light, 190});
}

void booth(Stage& s, Vec3 at) {  // the awning is high enough for the seller's head
    Thing& t = s.add(at);
    for (double way : {-1, 1}) {
        slab(t(), {way * 50 - 2, 0, 16}, {way * 50 + 2, 98, 20}, dark_oak);
        slab(t(), {way * 50 - 2, 0, -22}, {way * 50 + 2, 110, -18}, dark_oak);
        t().ball(here, {way * 36, 84, 24}, {5, 6, 5}, {gold, 3, Finish::glow});
        s.rig.lamps.push_back({at + Vec3{way * 36, 74, 40}, lantern_light * 0.55, 110});
        for (int k = 0; k < 5; k++)
            t().ball(here, {way * 40 - 6 + k % 3 * 6.0, 38 + k / 3 * 4.0, 18 - k / 3 * 5.0}, {3.4, 3.4, 3.4},
                     {way < 0 ? gold : sakura, 1});
    }
    slab(t(), {-52, 0, 4}, {52, 32, 24}, oak).paint();
    for (int i = 0; i < 4; i++) t.layers[0].box(here, {0, i * 8.0, 20}, {60, 0.7, 8}, 0, dark_oak);
    slab(t(), {-56, 32, 0}, {56, 35, 28}, {earth, 2});
    for (int i = 0; i < 9; i++) {
        const double x = (i - 4) * 13.2;
        const Material m = i % 2 ? linen : Material{ember, 1};
        t().box({{x, 110, 2}, pitch(26)}, {}, {6.7, 1.4, 32}, 0, m).ball(here, {x, 95, 30}, {6.7, 6, 3.4}, m, 0);
    }
}

void balloons(Thing& t, Vec3 hand, Vec3 middle, int count, int first) {
    constexpr Ramp colours[5] = {ember, gold, neon, violet, leaf};
    for (int i = 0; i < count; i++) {
        const double x = i - (count - 1) / 2.0;
        const Ramp c = colours[(i + first) % 5];
        const Vec3 to = middle + Vec3{x * 12, (i % 2 ? 14 : 0) - std::fabs(x) * 3, i % 2 * 6.0};
        t().limb(hand, to - Vec3{0, 9, 0}, 0.9, 0.9, linen);
        t().ball(here, to, {7.5, 9, 7.5}, {c, 1, Finish::jelly})
            .cone(here, to - Vec3{0, 11, 0}, 3, 1.8, 0.6, 1, 0.4, {c, 1}, 0);
    }
}

void back_drop(Stage& s) {
    Canvas sky(screen_width, s.base());
    sky.sky(s.base(),
            {paint(night, 0), paint(night, 1), paint(night, 2), paint(violet, 0), paint(violet, 1), paint(sakura, 1)});
    for (int i = 0; i < 110; i++)
        sky.set(static_cast<int>(chance(i, 1) * 640), static_cast<int>(chance(i, 2) * 84),
                paint(i % 5 ? night : cloth, 4));
    sky.disc(486, 24, 12, 12, paint(violet, 4));
    sky.disc(483, 22, 11, 11, paint(cloth, 4));
    sky.skyline({s.base(), 62, 7, paint(night, 2), paint(night, 3), paint(gold, 2), 0.16});
    sky.skyline({s.base(), 34, 8, paint(night, 1), paint(night, 2), paint(gold, 3), 0.16});
    Canvas floor(screen_width, screen_height - s.base(), paint(stone, 2));
    for (int y = 0, row = 0; y < floor.height; y += 12, row++) {
        floor.fill(0, y, floor.width, 1, paint(stone, 1));
        for (int x = row % 2 * 20; x < floor.width; x += 40) floor.fill(x, y, 1, 12, paint(stone, 1));
    }
    s.wall(sky, 0, 0, 0, true);
    s.floor(floor, 0, s.base(), 0);
    for (double x : {196, 430, 470}) {
        Thing& tree = s.add(s.spot(x, 160));
        tree().limb({}, {0, 30, 0}, 4, 3, dark_oak);
        tree.puff({-12, 40, 0}, {20, 13, 14}, {sakura, 0})
            .puff({12, 44, 2}, {20, 14, 14}, {sakura, 0})
            .puff({0, 56, 0}, {18, 12, 12}, {sakura, 0});
    }
}

void guests(Stage& s) {
    // One balloon too many: the slime takes off.
    balloons(slime(s, sakura, 340, s.spot(152, 238, 52), {Squash::stretched, 1.1, Mood::joy, {}}), {0, 24, 0},
             {0, 62, 0}, 5, 0);
    Pose reach, laugh;
    reach.root = {0, 1, 0};
    reach.hand = {{{-8, -8, 4}, {7, 10, 6}}};
    laugh.hand = {{{-3, -6, 10}, {3, -6, 10}}};
    person(s, Who::street_kid, reach, 30, s.spot(120, 304), {.mood = Mood::shock});
    person(s, Who::angel, laugh, 40, s.spot(80, 290), {.mood = Mood::joy});
    balloons(robot(s, Job::seller, 40, s.spot(46, 318), -50), {-12, 36, 8}, {-3, 86, 4}, 3, 2);

    const Vec3 stall = s.spot(556, 244);  // the prizes enjoy it
    booth(s, stall);
    person(s, Who::flyer, {}, 0, stall - Vec3{0, 0, 14}, {.mood = Mood::joy});
    slime(s, gold, 20, stall + Vec3{-22, 35, 16}, {.size = 0.8, .mood = Mood::joy});
    slime(s, neon, 340, stall + Vec3{22, 35, 16}, {.size = 0.8});
    person(s, Who::old_knight, {}, 150, s.spot(496, 282));

    const Vec3 pair = s.spot(596, 334);  // two share one candy floss
    slime(s, violet, 30, pair - Vec3{15, 0, 0}, {.mood = Mood::joy});
    slime(s, ember, 330, pair + Vec3{15, 0, 0}, {.squash = Squash::pressed, .mood = Mood::joy});
    Thing& floss = s.add(pair + Vec3{0, 0, -6});
    floss.least = {0.86, 0.80, 0.95};
    floss().limb({0, 8, 0}, {0, 28, 0}, 1.2, 1.2, linen);
    floss.puff({0, 38, 0}, {11, 10, 10}, {sakura, 0});
}

}  // namespace

Picture carnival(const View& view, int frame) {
    Stage s(view, 146, frame);
    s.rig.shade = {0.40, 0.38, 0.68};
    back_drop(s);
    wheel(s, {84, 74, 14}, 64);
    tent(s, s.spot(312, 176));
    garland(s, s.spot(-20, 2, 170), s.spot(250, 10, 190), 10, 8, {ember, gold, sakura});
    garland(s, s.spot(250, 10, 190), s.spot(650, 36, 170), 34, 11, {gold, ember, neon});
    for (double x : {100, 520})
        s.rig.lamps.push_back({s.spot(x, 324, 40), lantern_light * 0.6, 230});  // behind the viewer
    guests(s);

    s.develop();
    for (const Lamp& lamp : s.rig.lamps)
        if (lamp.shine > 0) s.halo(lamp.at, lamp.shine, lantern_light * 0.10);
    const auto puddles = [](int x, int y) { return noise(x * 0.02, y * 0.05, 5) > 0.4 ? 0.6 : 0.3; };
    s.mirror(0, puddles, shown_as(paint(night, 2)), 5, 36);
    return s.picture();
}

}  // namespace art::gallery
