// Midnight in the kitchen. Two didn't hear the viewer come.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

void cake(Sculpt& s, const Frame& at, double radius) {  // with a slice gone
    s.part()
        .cone(at, {}, radius * 0.8, radius, radius, 1, 1, {cloth, 3})
        .cut()
        .box({at.at, at.axes * yaw(30)}, {radius, radius * 0.5, radius}, {radius, radius, radius}, 0, {earth, 3})
        .paint()
        .box(at, {0, radius * 0.36, 0}, {radius + 2, 1, radius + 2}, 0, {sakura, 2});
    for (int i = 0; i < 5; i++)
        s.part().ball({at.at, at.axes * yaw(110 + i * 52.0)}, {0, radius * 0.8 + 1.5, radius * 0.65}, {2.2, 2.2, 2.2},
                      {ember, 2});
}

// The only light that is on.
void open_fridge(Stage& s, const Frame& at) {
    Thing& t = s.add_turned(at);
    const Material enamel{neon, 3, Finish::satin}, lit{gold, 4, Finish::glow};
    slab(t(), {-36, 0, 0}, {36, 116, 40}, enamel, 4)
        .cut()
        .box(here, {0, 59, 36}, {31, 50, 28}, 1, enamel)
        .paint()
        .box(here, {0, 59, 20}, {31.5, 50.5, 30}, 0, lit);
    for (double y : {42, 74}) slab(t(), {-31, y, 12}, {31, y + 2, 38}, {cloth, 3});
    const Frame hinge{{-36, 0, 40}, yaw(12)};
    t().box(hinge, {-30, 58, 0}, {30, 57, 4}, 3, enamel).paint().box(hinge, {-30, 58, 4}, {25, 51, 2}, 0, lit);
    Thing& food = s.add_turned({at({0, 0, 26}), at.axes});
    Sculpt& f = food.layers[0];
    cake(f, {{-13, 44, 0}, {}}, 12);
    jar(f, {10, 44, 2}, {leaf, 1}, 13);
    jar(f, {21, 44, 2}, {ember, 1}, 10);
    for (int i = 0; i < 3; i++)
        pot(f.part(), {-22 + i * 9.0, 76, 0}, 15, 3.4, 3.2, {cloth, 3}, 1)
            .paint()
            .box(here, {-22 + i * 9.0, 90, 0}, {5, 2, 5}, 0, {i == 1 ? sakura : neon, 2});
    food.least = {0.95, 0.92, 0.86};
    s.rig.lamps.push_back({at({0, 62, 78}), {0.74, 0.66, 0.34}, 210});
    slime(s, gold, 40, at({4, 9, 34}), {.size = 1.15, .mood = Mood::shock});  // it sits in there
}

void thieves(Stage& s) {
    Pose caught;
    caught.root = {0, -1, 0};
    caught.hand = {{{-3, -7, 11}, {4, -7, 11}}};
    person(s, Who::street_kid, caught, 10, s.spot(148, 270),
           {.mood = Mood::shock, .extra = [](Hero& h) {
                const Vec3 loot = mix(h.bones.hand[0], h.bones.hand[1], 0.5) + Vec3{0, 1, 5};
                plate(h.layers[weapon], loot, 12);
                pancakes(h.layers[weapon], {loot + Vec3{0, 1, 0}, {}}, 6, 8);
            }});
    const auto too_much = [](Sculpt& h, const Frame& top) { cake(h, {top({0, -1, 0}), top.axes * roll(-9)}, 11); };
    slime(s, neon, 20, s.spot(100, 306), {Squash::stretched, 1.15, Mood::shock, too_much});
}

// They had the same idea, each for himself.
void procession(Stage& s) {
    Pose tiptoe;
    tiptoe.root = {0, 1, 1};
    tiptoe.lean = 10;
    tiptoe.foot = {{{0, 0, 7}, {0, 5, -7}}};
    tiptoe.toe = {{0, 30}};
    tiptoe.hand = {{{-5, -3, 12}, {6, -7, 9}}};
    const Vec3 knight = s.spot(534, 272);
    person(s, Who::old_knight, tiptoe, 300, knight, {.extra = [&](Hero& h) {
               const Frame candle{h.bones.hand[0] + Vec3{0, 3, 0}, {}};
               h.layers[weapon]
                   .part()
                   .cone(candle, {}, 2, 6, 7, 1, 0.5, brass)
                   .cone(candle, {0, 2, 0}, 9, 2, 2, 1, 0.5, {cloth, 3});
               h.layers[weapon].part().limb(candle({0, 13, 0}), candle({0, 17, 0}), 2, 0.6, {gold, 3, Finish::glow});
               s.rig.lamps.push_back({knight + candle({0, 14, 14}), {0.80, 0.46, 0.12}, 128, 15});
           }});
    slime(s, sakura, 300, s.spot(576, 298), {Squash::stretched, 0.95, Mood::joy, {}});
    slime(s, violet, 300, s.spot(606, 316), {Squash::rest, 0.85, Mood::joy, {}});
}

void night_sky(Stage& s) {
    Canvas c(screen_width, s.wall_rows());
    c.sky(180, {paint(night, 0), paint(night, 1), paint(night, 2), paint(violet, 1), paint(violet, 2)});
    c.stars(130, 110);
    c.disc(440, 40, 15, 15, paint(cloth, 4));
    c.disc(434, 36, 13, 13, paint(night, 1));
    c.skyline({180, 80, 3, paint(night, 2), paint(night, 3), paint(gold, 3), 0.2});
    s.wall(c, 0, 0, -200, true);
}

}  // namespace

Picture midnight(const View& view, int frame) {
    Stage s(view, 74, frame);
    s.corner = 300;
    const Windows windows = {{192, 270, 60, 160, 2, 2}, {400, 500, 70, 176, 3, 2}};
    s.rig.shade = {0.34, 0.36, 0.64};
    s.rig.key = {0.18, 0.26, 0.34};
    s.rig.outdoors = {0.62, 0.62, 0.9};
    let_sun_through(s, windows, unit({0.8, 0.62, -0.5}));

    night_sky(s);
    s.back_wall(kitchen_wall(s, windows));
    s.floor(planks(s), 0, s.base(), 0);
    garden(s, {540});

    open_fridge(s, s.at_wall(104));
    thieves(s);
    cupboards(s, s.at_wall(372), 5);
    sleeping_cat(s.add(s.at_wall(420, counter_top, 22).at), frame);
    shelf(s, s.at_wall(566, 96, 6));
    procession(s);
    potted_plant(s, s.spot(18, 350), ember);

    s.develop();
    s.shafts(shown_as(paint(neon, 3)), 0.06, 250);
    s.halos(0.16);
    s.draw(bubble('!'), 142, 194);
    return s.picture();
}

}  // namespace art::gallery
