// Sunset at the fair. They take turns at carrying each other.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

constexpr double platform = 7, orbit = 58, roof_height = 138;

// What turns stands at this angle: 0 is nearest to the viewer.
Vec3 on_the_round(double angle, double far, double y) { return {sine(angle) * far, y, cosine(angle) * far}; }

void merry_go_round(Stage& s, Vec3 middle) {
    Thing& t = s.add(middle);
    t.least = {0.72, 0.62, 0.78};
    t().cone(here, {}, platform, 86, 84, 1, 1, {violet, 1})
        .paint()
        .cone(here, {0, platform - 1, 0}, 3, 80, 80, 1, 0, {earth, 2})
        .box(here, {0, 3.4, 0}, {100, 1.2, 100}, 0, {gold, 2});
    t().cone(here, {0, platform, 0}, roof_height - platform, 17, 17, 1, 1, {cloth, 2}).paint();
    for (int i = 0; i < 8; i++) t.layers[0].box({{}, yaw(i * 45.0)}, {0, 70, 17}, {3, 70, 6}, 0, {sakura, 2});
    Thing& roof = s.add(middle + Vec3{0, roof_height, 0});
    roof.least = {0.76, 0.66, 0.80};
    const double rim = 88;
    roof().cone(here, {0, 8, 0}, 36, rim, 4, 1, 1, {cloth, 2}).cone(here, {}, 9, rim, rim, 1, 1, {ember, 1}).paint();
    for (int i = 0; i < 8; i++)
        roof.layers[0].box({{}, yaw(i * 45.0 + 22.5)}, {0, 30, 60}, {13, 21, 46}, 0, {ember, 1});
    for (int i = 0; i < 24; i++) {
        const Vec3 bulb = on_the_round(i * 15.0, rim + 1, 4);
        roof().ball(here, bulb, {2.6, 2.8, 2.6},
                    {i % 2 ? gold : cloth, static_cast<std::uint8_t>(i % 2 ? 3 : 4), Finish::glow});
    }
    roof().ball(here, {0, 48, 0}, {5, 5, 5}, brass);
    for (int i = 0; i < 3; i++)
        s.rig.lamps.push_back({middle + on_the_round(i * 60 - 60.0, 60, 112), lantern_light * 0.6, 120});
}

void mount(Stage& s, Vec3 middle, double angle, double height, Ramp ramp, Mood mood) {
    const Vec3 at = middle + on_the_round(angle, orbit, platform);
    Thing& pole = s.add(at);
    pole().limb({}, {0, roof_height - platform, 0}, 1.3, 1.3, brass);
    slime(s, ramp, angle + 78, at + Vec3{0, height, 0},
          {.squash = height > 12 ? Squash::stretched : Squash::rest, .size = 1.25, .mood = mood});
}

void rider(Stage& s, Vec3 middle, double angle, double height, Who who, const Pose& pose, Mood mood) {
    person(s, who, pose, angle + 60, middle + on_the_round(angle, orbit, platform + height + 10) + Vec3{0, 0, 5},
           {.mood = mood});
}

void round_of_friends(Stage& s, Vec3 middle) {
    Pose hold = seated({-2, -3, 10}, {2, -3, 10}), wave = hold, proud = hold;
    for (Pose* p : {&hold, &wave, &proud}) p->foot = {{{-5, 5, 4}, {5, 5, 4}}};
    wave.hand[0] = {-7, 12, 3};
    proud.hand = {{{-8, -9, 4}, {8, -9, 4}}};
    constexpr double angles[] = {-74, -14, 44, 106, 166, 226};
    double heights[] = {6, 15, 5, 14, 8, 15};
    for (int i = 0; i < 6; i++) heights[i] += 1.5 * s.bob(i);
    constexpr Ramp colours[] = {sakura, neon, gold, violet, ember, leaf};
    for (int i = 0; i < 6; i++) mount(s, middle, angles[i], heights[i], colours[i], i == 2 ? Mood::shock : Mood::joy);
    rider(s, middle, angles[0], heights[0], Who::angel, hold, Mood::joy);
    rider(s, middle, angles[1], heights[1], Who::leaf_girl, wave, Mood::joy);
    rider(s, middle, angles[2], heights[2], Who::old_knight, proud, Mood::calm);  // he is heavy
    rider(s, middle, angles[3], heights[3], Who::street_kid, hold, Mood::joy);
}

// Two small ones are tall enough, if nobody looks below the coat.
void entrance(Stage& s) {
    const Vec3 gauge = s.spot(528, 296), tall = s.spot(562, 304);
    Thing& t = s.add(gauge);
    slab(t(), {-6, 0, -2}, {6, 74, 2}, {cloth, 2}, 0.6).paint();
    for (int i = 1; i < 7; i++)
        t.layers[0].box(here, {i % 2 ? 3.0 : 0.0, i * 10.0, 2}, {i % 2 ? 3.0 : 6.0, 0.8, 2}, 0, {ember, 1});
    slab(t(), {4, 50, -1}, {26, 53, 3}, {ember, 2});
    t().ball(here, {0, 79, 0}, {7, 7, 2.4}, {gold, 2});
    robot(s, Job::seller, 62, s.spot(494, 304), -60);
    slime(s, neon, 350, tall, {.size = 1.05, .mood = Mood::hurt});
    slime(s, sakura, 350, tall + Vec3{0, 20, 0},
          {.size = 1.05, .mood = Mood::joy, .hat = [](Sculpt& h, const Frame& top) {
               h.part()
                   .cone(top, {0, -2, 0}, 2, 11, 11, 1, 0.8, {night, 2})
                   .cone(top, {0, 0, 0}, 10, 6.5, 6.5, 1, 1, {night, 2})
                   .paint()
                   .box(top, {0, 2, 0}, {9, 1.4, 9}, 0, {ember, 2});
           }});
    Thing& coat = s.add(tall);
    coat()
        .cone(here, {0, 2, 0}, 24, 17, 14, 1, 2, {earth, 2})
        .cut()
        .cone(here, {}, 40, 14.4, 12.6, 1, 1, {earth, 1})
        .box(here, {0, 12, 16}, {3.4, 20, 12}, 0, {earth, 1});
    const std::pair<double, Ramp> queue[] = {{598, gold}, {624, ember}};
    for (auto [x, ramp] : queue)
        slime(s, ramp, 310, s.spot(x, 320 + (x - 598) * 0.5), {.size = 0.95, .mood = Mood::calm});
}

}  // namespace

Picture carousel(const View& view, int frame) {
    Stage s(view, 150, frame);
    s.rig.shade = {0.66, 0.54, 0.80};
    s.rig.to_key = unit({0.86, 0.42, -0.5});
    s.rig.key = {0.40, 0.20, -0.06};
    Canvas sky(screen_width, s.base());
    sky.sky(s.base(),
            {paint(violet, 1), paint(violet, 2), paint(sakura, 2), paint(sakura, 3), paint(ember, 3), paint(gold, 3)});
    sky.disc(408, 112, 24, 24, paint(gold, 4));
    low_clouds(sky, paint(sakura, 3), paint(ember, 4));
    sky.skyline({s.base(), 60, 9, paint(violet, 1), paint(sakura, 2), paint(gold, 3), 0.14});
    sky.skyline({s.base(), 32, 10, paint(violet, 0), paint(violet, 1), paint(gold, 3), 0.2});
    s.wall(sky, 0, 0, 0, true);
    s.floor(paving(screen_height - s.base()), 0, s.base(), 0);

    big_wheel(s, {566, 74, 14}, 62);
    tent(s, s.spot(330, 178));
    for (double x : {226, 452}) blossoming_tree(s, s.spot(x, 166));
    garland(s, s.spot(190, 4, 176), s.spot(660, 10, 176), 26, 13, {gold, sakura, ember, neon});
    const Vec3 middle = s.spot(108, 282);
    merry_go_round(s, middle);
    round_of_friends(s, middle);
    entrance(s);

    s.develop();
    s.halos(0.12);
    s.mirror(
        0, [](int x, int y) { return noise(x * 0.02, y * 0.05, 6) > 0.5 ? 0.4 : 0.16; }, shown_as(paint(violet, 2)), 4,
        36);
    return s.picture();
}

}  // namespace art::gallery
