// A night at the fair: lanterns, a wheel, a tent, a stall, and all of it again in the wet ground.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

void back_drop(Stage& s) {
    Canvas sky(screen_width, s.base());
    sky.sky(s.base(),
            {paint(night, 0), paint(night, 1), paint(night, 2), paint(violet, 0), paint(violet, 1), paint(sakura, 1)});
    sky.stars(110, 84);
    sky.disc(486, 24, 12, 12, paint(violet, 4));
    sky.disc(483, 22, 11, 11, paint(cloth, 4));
    sky.skyline({s.base(), 62, 7, paint(night, 2), paint(night, 3), paint(gold, 2), 0.16});
    sky.skyline({s.base(), 34, 8, paint(night, 1), paint(night, 2), paint(gold, 3), 0.16});
    s.wall(sky, 0, 0, 0, true);
    s.floor(paving(screen_height - s.base()), 0, s.base(), 0);
    for (double x : {196, 430, 470}) blossoming_tree(s, s.spot(x, 160));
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
    big_wheel(s, {84, 74, 14}, 64);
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
