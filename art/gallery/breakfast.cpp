// Breakfast in the kitchen. A slime has had its share.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/props.h"
#include "art/gallery/windows.h"

namespace art::gallery {
namespace {

// Gathered at two thirds; way 1 hangs on the left side of its window.
void curtain(Canvas& c, int x, int top, int way) {
    constexpr int width = 34, height = 96, knot = 65;
    for (int y = 0; y < height; y++) {
        const double t = static_cast<double>(y) / height;
        const double wide = width * (y < knot ? 1 - 1.63 * t * t : 0.26 + (t - 0.68) * 0.8);
        for (int i = 0; i < static_cast<int>(wide); i++) {
            const double fold = i / wide * 4 - std::floor(i / wide * 4);
            const bool tied = y == knot || y == knot + 1;
            c.set(x + i * way, top + y, tied ? paint(gold, 2) : paint(sakura, fold < 0.35 ? 2 : fold < 0.8 ? 3 : 4));
        }
    }
}

Canvas kitchen_wall(const Stage& s, const Windows& windows) {
    const int base = s.base(), dado = base - 44;
    Canvas c(screen_width, base, paint(cloth, 4));
    for (int x = 4; x < c.width; x += 16)
        for (int y = 4 + x / 16 % 2 * 8; y < base - 50; y += 16)
            c.stamp(x - 1, y - 1, {" s ", "sgs", " s "}, {{'s', paint(sakura, 4)}, {'g', paint(gold, 3)}});
    c.fill(0, dado, c.width, 44, paint(meadow, 4));
    c.fill(0, dado, c.width, 1, paint(meadow, 3));
    c.fill(0, dado - 3, c.width, 3, paint(cloth, 4));
    for (int x = 5; x < c.width; x += 12) c.fill(x, dado + 3, 1, 34, paint(meadow, 3));
    c.fill(0, base - 6, c.width, 6, paint(cloth, 4));
    c.fill(0, base - 6, c.width, 1, paint(cloth, 2));
    cut_windows(c, windows, paint(cloth, 4), paint(meadow, 2), s.view());
    for (const Opening& w : windows) {
        const int top = base - static_cast<int>(w.high * s.view().cos_pitch) - 8;
        const int left = static_cast<int>(w.left), right = static_cast<int>(w.right);
        curtain(c, left - 12, top, 1);
        curtain(c, right + 12, top, -1);
        c.fill(left - 16, top - 2, right - left + 32, 3, paint(earth, 1));
    }
    return c;
}

Canvas planks(int height) {
    Canvas c(screen_width, height, paint(earth, 4));
    for (int y = 0, row = 0; y < height; y += 12, row++) {
        c.fill(0, y, c.width, 1, paint(earth, 3));
        for (int x = -static_cast<int>(chance(row, 1) * 96); x < c.width; x += 96) c.fill(x, y, 1, 12, paint(earth, 3));
    }
    for (int i = 0; i < 9; i++)  // a trail of syrup, from the table to the thief
        c.disc(176 - i * 2.4 + chance(i, 1) * 6, 92 + i * 7.0, 1.4 + chance(i, 2) * 2, 1.1, paint(gold, 1));
    return c;
}

void laid_table(Stage& s, Vec3 middle) {
    Thing& table = s.add(middle);
    slab(table(), {-140, 22, -42}, {140, 25, 42}, linen, 1);
    slab(table(), {-141, 13, 40}, {141, 25, 43}, linen, 1)
        .paint()
        .box(here, {0, 14, 42}, {150, 1.2, 4}, 0, {sakura, 2});
    four_legs(table.layers[0], 130, 34, 17, 4.5, oak);

    Thing& food = s.add(middle + Vec3{0, 25, 0});
    Sculpt& f = food.layers[0];
    for (Vec3 p : {Vec3{10, 0, -18}, Vec3{-80, 0, 22}, Vec3{100, 0, 20}}) plate(f, p);
    for (Vec3 p : {Vec3{-112, 0, -18}, Vec3{-50, 0, -20}, Vec3{70, 0, -20}}) {
        plate(f, p);
        pancakes(f, {p + Vec3{0, 1, 0}, {}}, p.x == -50 ? 1 : 2);
    }
    plate(f, {-15, 0, 14}, 14);
    pancakes(f, {{-15, 1, 14}, {}}, 6, 10);
    for (int i = 0; i < 7; i++)  // berries
        f.part().ball(here, {7 + i % 3 * 4.0, 3.0 + i / 3 * 2, -20 + i / 3 * 3.0}, {2.5, 2.5, 2.5},
                      {i % 3 == 1 ? sakura : ember, 2});
    for (int i : {0, 1}) {  // toast
        const Frame b{{98 + i * 5.0, 3.0 + i, 20}, yaw(20 + i * 30.0)};
        f.part().box(b, {}, {5, 1.3, 5}, 1, {gold, 0}).paint().box(b, {0, 2, 0}, {3.8, 1, 3.8}, 0, {gold, 2});
    }
    mug(f, {-92, 0, -24}, ember);
    mug(f, {-30, 0, -26}, neon);
    mug(f, {30, 0, -24}, gold);
    mug(f, {92, 0, -24}, violet);
    pot(f.part(), {-50, 0, 20}, 8, 3.4, 2.6, {earth, 1, Finish::satin}, 1);
    pot(f.part(), {84, 0, 10}, 11, 4, 3, {neon, 2}, 1.5);
    food.puff({84, 18, 10}, {8, 6, 6}, {sakura, 0});
}

void shelf(Stage& s) {
    Thing& t = s.add({434, 112, 6});
    slab(t(), {-32, 0, -6}, {32, 3, 8}, oak);
    for (double way : {-1, 1}) slab(t(), {way * 24 - 2, -8, -6}, {way * 24 + 2, 0, 4}, dark_oak);
    for (int i = 0; i < 3; i++) jar(t.layers[0], {-25 + i * 10.0, 3, 2}, {i == 1 ? leaf : ember, 1}, i == 1 ? 12 : 9);
    for (int i = 0; i < 2; i++) {
        const Vec3 p{7 + i * 15.0, 11, -2};
        t().cone({p, pitch(78)}, {}, 1.5, 7.5, 7.5, 1, 0.6, china)
            .paint()
            .ball({p, {}}, {0, 0, 2}, {4.4, 4.4, 3}, {i ? sakura : neon, 3});
    }
}

void cooking_corner(Stage& s) {
    Thing& counter = s.add({420, 0, 0});
    slab(counter(), {0, 4, 0}, {222, 34, 40}, {neon, 1});
    counter.layers[0].paint();
    for (int i = 0; i < 6; i++) {  // doors
        const double x = 4 + i * 36.0;
        slab(counter.layers[0], {x, 7, 36}, {x + 32, 32, 44}, {neon, 0}, 0);
        slab(counter.layers[0], {x + 1, 7, 36}, {x + 32, 31, 44}, {neon, 1}, 0);
    }
    for (int i = 0; i < 6; i++) counter().ball(here, {4 + i * 36.0 + (i % 2 ? 4 : 28), 24, 41}, {1.4, 1.4, 1.4}, brass);
    slab(counter(), {-2, 34, 0}, {222, 37.5, 43}, oak);
    Thing& top = s.add({420, 37.5, 0});
    jar(top.layers[0], {16, 0, 18}, {ember, 1});
    jar(top.layers[0], {28, 0, 18}, {gold, 1}, 12);
    jar(top.layers[0], {40, 0, 18}, {leaf, 1});
    pot(top(), {180, 0, 24}, 13, 12, 12, {ember, 1, Finish::metal}, 1.5)
        .cut()
        .cone({{180, 5, 24}, {}}, {}, 12, 10, 10, 1, 1, dark_oak);
    slime(s, gold, 335, {600, 45, 24}, {.size = 0.8, .mood = Mood::joy});  // it has taken the pot for a bath

    Pose cook;
    cook.hand[0] = {-8, -6, 10};
    cook.blade = {-0.8, 0.1, 0.5};
    person(s, Who::flyer, cook, 340, {530, 0, 86},
           {.mood = Mood::joy, .extra = [](Hero& h) {
                const Frame& p = h.bones.grip;
                h.layers[weapon].part().limb(p({0, -2, 0}), p({0, 12, 0}), 1.4, 1.4, iron);
                h.layers[weapon].part().cone({p({0, 20, 0}), {}}, {}, 3, 8, 9.5, 1, 0.8, iron);
            }});
    pancakes(s.add({496, 72, 90}).layers[0], {{}, pitch(20) * roll(24)}, 1);
}

void company(Stage& s, Vec3 table) {
    const Vec3 behind = table - Vec3{0, 0, 54}, before = table + Vec3{36, 0, 62};
    Pose alarm;  // she has seen it, and jumps up
    alarm.root = {0, 3, 0};
    alarm.hand = {{{-8, 9, 4}, {8, 10, 4}}};
    person(s, Who::leaf_girl, alarm, 10, behind - Vec3{112, 0, 0}, {.mood = Mood::shock});
    person(s, Who::street_kid, seated(), 0, behind - Vec3{50, 0, 0}, {.mood = Mood::joy});
    person(s, Who::blade_boy, seated(), -10, behind + Vec3{12, 0, 0});
    person(s, Who::angel, seated(), -20, behind + Vec3{74, 0, 0}, {.mood = Mood::joy});
    stool(s.add(before).layers[0]);
    person(s, Who::old_knight, seated({-7, -7, 9}, {7, -7, 9}), 180, before);
    const auto loot = [](Sculpt& o, const Frame& top) { pancakes(o, {top({0, -2, 0}), top.axes * roll(-7)}, 4, 15); };
    constexpr Squash hop[] = {Squash::aloft, Squash::rest, Squash::pressed, Squash::stretched};
    slime(s, neon, 335, s.spot(146, 341), {hop[s.frame()], 1.25, Mood::joy, loot}).least = {1, 0.97, 0.94};
}

// Each falls to where the one before it was, so that four frames go round.
void drifting_petals(Canvas& c, int frame) {
    constexpr int fall = 32, drift = 20;
    for (int x = -20; x < c.width; x += 37)
        for (int i = -1; i < 6; i++) {
            const int px = x + 7 * (x % 5) - i * drift - frame * drift / 4,
                      py = x * 5 % 29 + i * fall + frame * fall / 4;
            if (frame % 2)
                c.stamp(px, py, {".pp", "ppd", "dd."}, {{'p', paint(sakura, 3)}, {'d', paint(sakura, 2)}});
            else
                c.stamp(px, py, {"ppp.", ".ddp"}, {{'p', paint(sakura, 3)}, {'d', paint(sakura, 2)}});
        }
}

}  // namespace

Picture breakfast(const View& view, int frame) {
    Stage s(view, 168, frame);
    const Windows windows = {{-160, -40, 70, 182, 3, 2},  // beyond the picture, for its light
                             {30, 162, 70, 182, 3, 2},
                             {262, 378, 70, 182, 3, 2},
                             {486, 604, 70, 182, 3, 2}};
    s.rig.shade = {0.78, 0.74, 0.90};
    s.rig.key = {0.44, 0.36, 0.10};
    s.rig.outdoors = {1.08, 1.06, 1.0};
    let_sun_through(s.rig, windows, unit({-0.26, 0.42, -1}));

    Canvas outside(screen_width, s.base());
    outside.sky(s.base(), {paint(neon, 4), paint(neon, 4), paint(cloth, 4), paint(gold, 4), paint(gold, 4)});
    outside.skyline({112, 56, 3, paint(stone, 4), paint(cloth, 3), paint(cloth, 4), 0.3});
    outside.disc(66, 44, 11, 11, paint(cloth, 4));
    outside.fill(0, 100, screen_width, 60, paint(meadow, 4));
    drifting_petals(outside, frame);
    s.wall(outside, 0, 0, -200, true);
    s.wall(kitchen_wall(s, windows), 0, 0, 0);
    s.floor(planks(screen_height - s.base()), 0, s.base(), 0);
    for (double x : {150, 380, 500}) {  // blossom and bushes before the windows
        Thing& garden = s.add({x, 0, -60});
        garden.casts = false;
        garden.puff({-30, 158, 0}, {30, 16, 20}, {sakura, 0}).puff({10, 148, 6}, {30, 20, 20}, {sakura, 0});
        for (double i : {-60, 0, 50})
            garden.puff({i, i == 0 ? 56.0 : 52.0, 0}, {i < 0 ? 30.0 : 34.0, 14, 20}, {leaf, 0});
    }

    const Vec3 table{196, 0, 150};
    laid_table(s, table);
    company(s, table);
    shelf(s);
    cooking_corner(s);
    sleeping_cat(s.add(s.spot(572, 318)), frame);
    potted_plant(s, s.spot(18, 356), ember);
    potted_plant(s, s.spot(626, 352), violet);

    s.develop();
    s.shafts(shown_as(paint(gold, 4)), 0.16, 250);
    s.draw(bubble('!'), 96, 128);
    s.steam(600, 124, 22, 1);
    s.steam(604, 122, 16, 3);
    return s.picture();
}

}  // namespace art::gallery
