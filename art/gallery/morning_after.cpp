// The morning after the fair. Somebody comes down again.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

void bench(Stage& s, Vec3 at) {
    Thing& t = s.add(at);
    for (double way : {-1, 1}) {
        slab(t(), {way * 52 - 2, 0, -8}, {way * 52 + 2, 17, 10}, iron);
        slab(t(), {way * 52 - 2, 17, -11}, {way * 52 + 2, 44, -8}, iron);
    }
    for (int i = 0; i < 3; i++) slab(t(), {-62, 17, -8 + i * 7.0}, {62, 19.5, -2.4 + i * 7.0}, {leaf, 1});
    for (int i = 0; i < 2; i++) slab(t(), {-62, 26 + i * 10.0, -9}, {62, 33 + i * 10.0, -6}, {leaf, 1});
}

void sleepers(Stage& s, Vec3 at) {
    bench(s, at);
    Pose nap = seated({-3, -8, 9}, {3, -8, 9});
    nap.root = {0, -4, -2};
    nap.nod = 14;
    Pose left = nap, right = nap;
    left.tilt = -10, left.tip = -20;
    right.tilt = 12, right.tip = 22;
    right.lean = 2;
    person(s, Who::street_kid, left, 8, at + Vec3{-34, 2, 2}, {.mood = Mood::asleep});
    person(s, Who::old_knight, nap, 0, at + Vec3{2, 2, 2}, {.mood = Mood::asleep});
    person(s, Who::angel, right, 352, at + Vec3{37, 2, 2}, {.mood = Mood::asleep});
    // First prize: it is as large as he is.
    Thing& prize = slime(s, violet, 352, at + Vec3{2, 21, 19},
                         {.size = 1.25, .mood = Mood::asleep, .hat = [](Sculpt& h, const Frame& top) {
                              for (double way : side)
                                  h.part()
                                      .ball(top, {way * 9, 0, 0}, {5, 5.4, 3}, {violet, 1})
                                      .paint()
                                      .ball(top, {way * 9, 0, 3}, {2.6, 3, 2}, {sakura, 3});
                          }});
    prize.least = {0.94, 0.88, 0.96};
}

void confetti(Canvas& floor) {
    constexpr Ramp colours[] = {ember, gold, neon, sakura, violet, leaf};
    for (int i = 0; i < 460; i++) {
        const int x = static_cast<int>(chance(i, 1) * screen_width), y = static_cast<int>(chance(i, 2) * floor.height);
        if (noise(x * 0.02, y * 0.04, 3) < 0.42) continue;
        floor.fill(x, y, 2 + i % 2, 2, paint(colours[i % 6], 3));
    }
}

void sweeping(Stage& s) {
    const Vec3 heap = s.spot(560, 318);
    constexpr Ramp colours[] = {ember, gold, neon, sakura, violet};
    robot(s, Job::sweeper, 62, s.spot(510, 300), 22);
    slime(s, neon, 320, heap + Vec3{0, 4, -8}, {.size = 1.1, .mood = Mood::joy});  // this is the best of the whole fair
    Thing& paper = s.add(heap);
    for (int i = 0; i < 44; i++) {
        const double turn = chance(i, 1) * 360, far = chance(i, 2) * 34;
        const Vec3 at{sine(turn) * far, 12 - far * 0.33 + chance(i, 3) * 2, cosine(turn) * far * 0.7 + 6};
        paper().box({at, yaw(turn * 3) * pitch(chance(i, 4) * 50)}, {}, {4.6, 1.2, 3.4}, 0.4, {colours[i % 5], 2});
    }
    slime(s, gold, 300, s.spot(612, 300), {.squash = Squash::aloft, .size = 0.9, .mood = Mood::joy});
}

}  // namespace

Picture morning_after(const View& view, int frame) {
    Stage s(view, 150, frame);
    s.rig.shade = {0.74, 0.74, 0.96};
    s.rig.to_key = unit({-0.8, 0.5, -0.3});
    s.rig.key = {0.34, 0.20, 0.06};
    Canvas sky(screen_width, s.base());
    sky.sky(s.base(),
            {paint(neon, 3), paint(neon, 4), paint(cloth, 4), paint(sakura, 4), paint(ember, 4), paint(gold, 4)});
    low_clouds(sky, paint(cloth, 4), paint(sakura, 4));
    sky.disc(232, 116, 15, 15, paint(cloth, 4));
    sky.skyline({s.base(), 66, 12, paint(violet, 3), paint(sakura, 3), paint(gold, 4), 0.1});
    sky.skyline({s.base(), 34, 13, paint(violet, 2), paint(violet, 3), paint(gold, 4), 0.06});
    s.wall(sky, 0, 0, 0, true);
    Canvas floor = paving(screen_height - s.base());
    confetti(floor);
    s.floor(floor, 0, s.base(), 0);

    big_wheel(s, {408, 66, 14}, 58);
    tent(s, s.spot(556, 184));
    for (double x : {24, 258, 300}) blossoming_tree(s, s.spot(x, 164));
    const Vec3 seat = s.spot(106, 286);
    sleepers(s, seat);
    Thing& home = slime(s, sakura, 20, s.spot(134, 204, 64 + s.bob()), {Squash::stretched, 1.1, Mood::joy, {}});
    balloons(home, {0, 24, 0}, {0, 58, 0}, 2, 1);
    sweeping(s);

    s.develop();
    s.mirror(
        0, [](int x, int y) { return noise(x * 0.02, y * 0.05, 8) > 0.55 ? 0.5 : 0.1; }, shown_as(paint(sakura, 4)), 4,
        36);
    snore(s, 66, 210);
    return s.picture();
}

}  // namespace art::gallery
