// A morning in the classroom: everybody draws the same slime.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

// The rain has just gone.
void rainbow(Canvas& sky, int x, int y, int radius) {
    constexpr Ramp bands[] = {ember, gold, leaf, neon, violet};
    for (int j = 0; j < sky.height; j++)
        for (int i = 0; i < sky.width; i++) {
            const double r = std::sqrt(static_cast<double>((i - x) * (i - x) + (j - y) * (j - y)));
            if (r < radius && r > radius - 20) sky.set(i, j, paint(bands[static_cast<int>((radius - r) / 4)], 4));
        }
}

// ---------------------------------------------------------------- what they see
constexpr int sheet_width = 36, sheet_height = 30;

Canvas sheet(Paint ground) {
    Canvas c(sheet_width, sheet_height, paint(earth, 2));
    c.fill(2, 2, sheet_width - 4, sheet_height - 4, ground);
    return c;
}

Canvas first_try() {  // two dots and a grin
    Canvas c = sheet(paint(cloth, 4));
    c.disc(18, 17, 10, 8, paint(gold, 2));
    c.disc(18, 17, 8, 6, paint(gold, 3));
    for (int x : {13, 21}) c.fill(x, 13, 3, 4, paint(night, 1));
    c.stamp(13, 19, {"k        k", " kk    kk ", "   kkkk   "}, {{'k', paint(night, 1)}});
    c.fill(2, 25, 32, 3, paint(leaf, 3));
    c.disc(30, 6, 3, 3, paint(ember, 3));
    return c;
}

Canvas print_of_a_slime() {  // it has used itself
    Canvas c = sheet(paint(cloth, 4));
    for (auto [x, y, r, p] : {std::tuple{12, 12, 7, paint(neon, 2)},
                              {23, 18, 8, paint(neon, 3)},
                              {11, 22, 4, paint(sakura, 3)},
                              {27, 8, 3, paint(gold, 2)}}) {
        c.disc(x, y, r, r * 0.8, p);
        c.fill(x - 1, y + r / 2, 2, r, p);
    }
    return c;
}

Canvas the_hero_himself() {  // the model is the small thing below his boot
    Canvas c = sheet(paint(ember, 4));
    c.disc(18, 14, 12, 11, paint(gold, 4));
    c.stamp(11, 4,
            {"      rr       ", "     srrs      ", "    sssss    w ", "    skkks   w  ", "    sssss  w   ",
             "   rrsssrrw    ", "  rr sss ww    ", "  r  sss       ", "     s s       ", "    ss ss      ",
             "    ss  ss     "},
            {{'s', paint(cloth, 2)}, {'r', paint(ember, 2)}, {'k', paint(night, 1)}, {'w', paint(neon, 2)}});
    c.disc(21, 22, 5, 3.4, paint(gold, 2));
    c.fill(2, 25, 32, 3, paint(earth, 2));
    return c;
}

Canvas masterwork() {  // framed already
    Canvas c(sheet_width, sheet_height, paint(gold, 2));
    c.fill(1, 1, sheet_width - 2, sheet_height - 2, paint(gold, 3));
    c.fill(4, 4, sheet_width - 8, sheet_height - 8, paint(violet, 1));
    c.fill(4, 4, sheet_width - 8, 8, paint(violet, 2));
    c.disc(18, 18, 9, 7, paint(gold, 1));
    c.disc(17, 17, 8, 6, paint(gold, 2));
    c.disc(15, 14, 4, 2.4, paint(gold, 4));
    for (int x : {14, 20}) c.fill(x, 16, 2, 3, paint(night, 0));
    c.fill(8, 24, 20, 2, paint(violet, 0));
    c.stamp(13, 6, {"g  g  g", "ggggggg"}, {{'g', paint(gold, 4)}});
    return c;
}

void easel(Stage& s, Vec3 at, const Canvas& picture) {
    Thing& t = s.add(at);
    for (double way : {-1, 1}) t().limb({way * 17, 0, 4}, {way * 4, 62, -6}, 1.4, 1.4, oak);
    t().limb({0, 0, -16}, {0, 58, -6}, 1.4, 1.4, dark_oak);
    slab(t(), {-20, 19, -2}, {20, 21.5, 5}, oak);
    const Vec3 q = s.screen(at + Vec3{0, 21.5, 4});
    s.wall(picture, whole(q.x) - sheet_width / 2, whole(q.y) - sheet_height, at.z + 4);
}

// ---------------------------------------------------------------- who draws
void brush(Hero& h, Ramp colour) {
    const Frame& grip = h.bones.grip;
    h.layers[weapon]
        .part()
        .limb(grip({0, -4, 0}), grip({0, 12, 0}), 1, 1, {earth, 2}, 0)
        .limb(grip({0, 12, 0}), grip({0, 16, 0}), 1.9, 0.7, {colour, 2}, 0);
}

void artist(Stage& s, Who who, Vec3 at, double facing, Mood mood, Ramp colour) {
    Pose paints;
    paints.hand = {{{-4, s.bob(whole(at.x)), 12}, {6, -8, 8}}};
    paints.blade = {0.1, 0.5, 1};
    paints.foot = {{{-1, 0, 2}, {1, 0, -2}}};
    person(s, who, paints, facing, at, {.mood = mood, .extra = [=](Hero& h) { brush(h, colour); }});
}

void model(Stage& s, Vec3 at) {
    Thing& t = s.add(at);
    pot(t(), {}, 30, 25, 21, {violet, 2, Finish::silk}, 2);
    for (int i = 0; i < 9; i++) {  // folds
        const Frame fold{{}, yaw(i * 40.0)};
        t.layers[0].limb(fold({0, 1, 25}), fold({0, 29, 21}), 3.6, 1.5, {violet, 1, Finish::silk}, 3);
    }
    const auto laurel = [](Sculpt& h, const Frame& top) {
        for (int i = 0; i < 14; i++)
            h.part().ball({top({0, -9, 0}), top.axes * yaw(i * 360 / 14.0) * roll(i % 2 ? 30 : -30)}, {0, 1, 13},
                          {2, 4, 1.8}, {leaf, 0});
    };
    slime(s, gold, 338, at + Vec3{0, 30, 0},
          {.squash = Squash::stretched, .size = 1.5, .mood = Mood::fierce, .hat = laurel})
        .least = {0.98, 0.94, 0.9};
}

void spots(Canvas& floor) {
    constexpr Ramp colours[] = {neon, sakura, gold, ember, violet};
    for (int i = 0; i < 26; i++)
        floor.disc(20 + chance(i, 1) * 180 + i % 3 / 2 * 410, 130 + chance(i, 2) * 62, 1 + chance(i, 3) * 3,
                   1 + chance(i, 3), paint(colours[i % 5], 3));
}

}  // namespace

Picture drawing_lesson(const View& view, int frame) {
    Stage s(view, 34, frame);
    s.corner = 440;
    Windows windows;
    for (int i = 0; i < 4; i++) windows.push_back({i * 104.0 - 10, i * 104.0 + 78, 58, 176, 2, 2});
    s.rig.shade = {0.74, 0.78, 0.94};
    s.rig.key = {0.36, 0.28, 0.04};
    s.rig.outdoors = {1.04, 1.04, 1.0};
    let_sun_through(s, windows, unit({-0.72, 0.62, -0.30}));

    Canvas outside(screen_width, s.wall_rows());
    outside.sky(200, {paint(neon, 2), paint(neon, 3), paint(neon, 4), paint(cloth, 4)});
    rainbow(outside, 170, 250, 226);
    outside.skyline({210, 100, 6, paint(neon, 3), paint(neon, 4), paint(cloth, 4), 0.25});
    s.wall(outside, 0, 0, -200, true);
    Canvas wall = school_wall(s, windows);
    const Canvas pinned[] = {masterwork(), first_try(), print_of_a_slime()};  // last week's
    for (int i = 0; i < 3; i++)
        for (int y = 0; y < sheet_height; y++)
            for (int x = 0; x < sheet_width; x++)
                wall.set(478 + i * 50 + x, wall.height - 88 + i % 2 * 5 + y, pinned[i].at(x, y));
    s.back_wall(wall);
    Canvas floor = tiles(s);
    spots(floor);
    s.floor(floor, 0, s.base(), 0);
    cherry_trees(s);
    window_sill(s);

    model(s, s.spot(126, 248));
    easel(s, s.spot(46, 302), first_try());
    artist(s, Who::street_kid, s.spot(82, 318), 296, Mood::joy, gold);
    easel(s, s.spot(146, 322), print_of_a_slime());
    slime(s, neon, 300, s.spot(182, 336), {.squash = Squash::aloft, .size = 1.1, .mood = Mood::joy});

    easel(s, s.spot(482, 226), masterwork());
    artist(s, Who::angel, s.spot(516, 234), 296, Mood::calm, violet);
    easel(s, s.spot(552, 318), the_hero_himself());
    artist(s, Who::old_knight, s.spot(590, 330), 296, Mood::joy, ember);
    robot(s, Job::teacher, 40, s.spot(502, 330), -20);

    s.develop();
    s.mirror(
        0, [](int, int) { return 0.16; }, shown_as(paint(cloth, 2)), 0, 9);
    s.shafts(shown_as(paint(gold, 4)), 0.12, 310);
    s.draw(bubble('.'), 496, 260);
    return s.picture();
}

}  // namespace art::gallery
