// Dawn in the kitchen. The dough has risen, and looks about.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

void flour(Canvas& floor) {
    for (int i = 0; i < 14; i++)
        floor.disc(150 + chance(i, 1) * 90, 96 + chance(i, 2) * 34, 5 + chance(i, 3) * 15, 2 + chance(i, 4) * 4,
                   paint(cloth, 4));
    for (int i = 0; i < 13; i++)  // somebody small has hopped through it, toward the oven
        floor.disc(252 + i * 20.0, 112 + sine(i * 40.0) * 5, 4, 1.8, paint(cloth, 4));
}

void rolling_pin(Hero& h) {
    const Frame& grip = h.bones.grip;
    h.layers[weapon]
        .part()
        .limb(grip({0, -4, 0}), grip({0, 28, 0}), 1.3, 1.3, dark_oak, 0)
        .limb(grip({0, 3, 0}), grip({0, 21, 0}), 3.2, 3.2, {earth, 2}, 0);
}

void spoon(Hero& h) {
    const Frame& grip = h.bones.grip;
    h.layers[weapon]
        .part()
        .limb(grip({0, -6, 0}), grip({0, 20, 0}), 1.2, 1.2, {earth, 2}, 0)
        .ball(grip, {0, 23, 0}, {3.6, 5, 2}, {earth, 2}, 0);
}

void baking(Stage& s, Vec3 table) {
    long_table(s, table);
    const Vec3 bowl = table + Vec3{6, table_top, -4};
    Thing& b = s.add(bowl);
    pot(b(), {}, 32, 27, 41, {neon, 1, Finish::satin}, 2).paint().box(here, {0, 15, 0}, {60, 2, 60}, 0, {cloth, 3});
    // It has climbed over the rim, and yawns.
    slime(s, cloth, 12, bowl + Vec3{0, 28, 0}, {.size = 3.3, .hat = bare, .low = 2}).least = {1.06, 0.98, 0.86};
    Thing& drips = s.add(bowl);
    for (auto [turn, low] : {std::pair{-48.0, 17.0}, {-14.0, 24.0}, {26.0, 11.0}, {56.0, 22.0}}) {
        const Vec3 way{sine(turn), 0, cosine(turn)};
        drips().limb(way * 42 + Vec3{0, 33, 0}, way * (30 + low * 0.42) + Vec3{0, low, 0}, 6, 4.6,
                     {cloth, 2, Finish::jelly}, 3);
    }
    drips.least = {1.06, 0.98, 0.86};

    Thing& things = s.add(table + Vec3{0, table_top, 0});
    Sculpt& t = things.layers[0];
    for (int i = 0; i < 3; i++) t.part().ball(here, {-104 + i * 9.0, 4.4, 20 + i % 2 * 7.0}, {4, 5, 4}, {cloth, 3});
    jar(t, {88, 0, 12}, {ember, 1}, 13);
    jar(t, {102, 0, 20}, {gold, 1});
    t.part()
        .box({{118, 13, -10}, yaw(14)}, {}, {11, 13, 8}, 3, {cloth, 2})
        .paint()
        .box({{118, 13, -10}, yaw(14)}, {0, 0, 8}, {6, 6, 3}, 0, {sakura, 2});
}

void bakers(Stage& s, Vec3 table) {
    Pose alarm, parry, laugh;
    alarm.root = {0, 1, 0};
    alarm.lean = -12;
    alarm.hand = {{{-10, 9, 2}, {9, 8, 3}}};
    alarm.blade = {-0.4, 1, 0.1};
    person(s, Who::leaf_girl, alarm, 24, table + Vec3{-82, 0, -52}, {.mood = Mood::shock, .extra = rolling_pin});
    laugh.lean = 6;
    laugh.hand = {{{-4, -7, 9}, {3, -8, 9}}};
    person(s, Who::street_kid, laugh, 330, table + Vec3{84, 0, -54}, {.mood = Mood::joy});
    parry.root = {0, -3, 0};
    parry.hand = {{{-5, 2, 12}, {9, -4, -4}}};
    parry.blade = {0.1, 0.6, 1};
    parry.foot = {{{-3, 0, 6}, {3, 0, -5}}};
    parry.sway = {3, 3, -5};
    person(s, Who::blade_boy, parry, 118, table + Vec3{-72, 0, 84}, {.mood = Mood::fierce, .extra = spoon});
}

// A cake is in the oven, and that is better than any theatre.
void oven(Stage& s, Vec3 at) {
    Thing& t = s.add(at);
    slab(t(), {-46, 0, 0}, {46, 76, 38}, {earth, 2}, 2).paint();
    for (int row = 0; row < 9; row++) {
        t.layers[0].box(here, {0, row * 9.0, 30}, {60, 0.7, 30}, 0, oak);
        for (int i = -3; i < 4; i++)
            t.layers[0].box(here, {i * 18.0 + row % 2 * 9, row * 9 + 4.5, 38}, {0.7, 4.5, 4}, 0, oak);
    }
    slab(t(), {-50, 76, -2}, {50, 82, 42}, {stone, 2}, 1);
    slab(t(), {-20, 82, 4}, {20, 180, 30}, {earth, 2}, 1);
    t().box(here, {0, 30, 38}, {31, 22, 2.5}, 2, iron)
        .paint()
        .box(here, {0, 30, 40}, {26, 17, 4}, 0, {gold, 2, Finish::glow})
        .box(here, {0, 15, 40}, {26, 2, 4}, 0, {ember, 2, Finish::glow});
    t().box(here, {0, 25, 41}, {15, 8, 1}, 3, dark_oak, 0).ball(here, {0, 34, 41}, {16, 5, 1}, {sakura, 1}, 0);
    s.rig.lamps.push_back({at + Vec3{0, 26, 76}, {0.62, 0.34, 0.06}, 150});
    const Vec3 floor = at + Vec3{0, 0, 96};
    slime(s, sakura, 186, floor + Vec3{-30, 0, 0});
    slime(s, leaf, 172, floor + Vec3{0, 0, 10},
          {.size = 1.15, .hat = [](Sculpt& h, const Frame& top) {
               h.part().cone(top, {0, -2, 0}, 8, 5.5, 6, 1, 1, linen).ball(top, {0, 9, 0}, {8.5, 5, 8.5}, linen, 2);
           }});
    slime(s, gold, 318, floor + Vec3{31, 0, 2}, {.squash = Squash::pressed, .mood = Mood::joy});
}

}  // namespace

Picture dough(const View& view, int frame) {
    Stage s(view, 158, frame);
    const Windows windows = {
        {-84, 34, 70, 172, 3, 2}, {226, 344, 70, 172, 3, 2}, {376, 494, 70, 172, 3, 2}, {690, 806, 70, 172, 3, 2}};
    s.rig.shade = {0.80, 0.68, 0.88};
    s.rig.key = {0.42, 0.24, 0.04};
    s.rig.outdoors = {1.04, 0.98, 1.0};
    let_sun_through(s, windows, unit({0.52, 0.40, -1}));

    Canvas outside(screen_width, s.base());
    outside.sky(s.base(), {paint(violet, 4), paint(sakura, 4), paint(ember, 4), paint(gold, 4)});
    outside.skyline({112, 60, 4, paint(violet, 3), paint(sakura, 3), paint(gold, 4), 0.3});
    outside.disc(452, 74, 13, 13, paint(cloth, 4));
    outside.fill(0, 100, screen_width, 60, paint(meadow, 4));
    drifting_petals(outside, frame);
    s.wall(outside, 0, 0, -200, true);
    s.back_wall(kitchen_wall(s, windows));
    Canvas floor = planks(s);
    flour(floor);
    s.floor(floor, 0, s.base(), 0);
    garden(s, {20, 300, 450});

    const Vec3 table{132, 0, 134};
    baking(s, table);
    bakers(s, table);
    shelf(s, s.at_wall(160, 112, 6));
    oven(s, {566, 0, 0});
    sleeping_cat(s.add(s.spot(470, 326)), frame);

    s.develop();
    s.shafts(shown_as(paint(ember, 4)), 0.13, 250);
    s.draw(bubble('!'), 40, 98);
    return s.picture();
}

}  // namespace art::gallery
