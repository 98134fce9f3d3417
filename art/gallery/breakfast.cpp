// Breakfast in the kitchen. A slime has had its share.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

// A trail from the table to the thief.
void spill_syrup(Canvas& floor) {
    for (int i = 0; i < 9; i++)
        floor.disc(176 - i * 2.4 + chance(i, 1) * 6, 92 + i * 7.0, 1.4 + chance(i, 2) * 2, 1.1, paint(gold, 1));
}

void laid_table(Stage& s, Vec3 middle) {
    long_table(s, middle);
    Thing& food = s.add(middle + Vec3{0, table_top, 0});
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

void cooking_corner(Stage& s) {
    cupboards(s, s.at_wall(420), 6);
    Thing& top = s.add({420, counter_top, 0});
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
    let_sun_through(s, windows, unit({-0.26, 0.42, -1}));

    Canvas outside(screen_width, s.base());
    outside.sky(s.base(), {paint(neon, 4), paint(neon, 4), paint(cloth, 4), paint(gold, 4), paint(gold, 4)});
    outside.skyline({112, 56, 3, paint(stone, 4), paint(cloth, 3), paint(cloth, 4), 0.3});
    outside.disc(66, 44, 11, 11, paint(cloth, 4));
    outside.fill(0, 100, screen_width, 60, paint(meadow, 4));
    drifting_petals(outside, frame);
    s.wall(outside, 0, 0, -200, true);
    s.back_wall(kitchen_wall(s, windows));
    Canvas floor = planks(s);
    spill_syrup(floor);
    s.floor(floor, 0, s.base(), 0);
    garden(s, {150, 380, 500});

    const Vec3 table{196, 0, 150};
    laid_table(s, table);
    company(s, table);
    shelf(s, s.at_wall(434, 112, 6));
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
