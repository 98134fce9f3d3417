// Noon in the flooded hall. It has come to this: they wash the king.
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

constexpr double water = 7;
constexpr Vec3 king{104, 0, 142};

void foam(Thing& t, Vec3 at, Vec3 size) { t.puff(at, size, {cloth, 0}); }

void long_brush(Hero& h) {
    const Frame& grip = h.bones.grip;
    h.layers[weapon]
        .part()
        .limb(grip({0, -16, 0}), grip({0, 22, 0}), 1.3, 1.3, {neon, 1}, 0)
        .box(grip, {0, 24, 0}, {9, 3, 4}, 0.8, {sakura, 1}, 0)
        .paint()
        .box(grip, {0, 27, 0}, {12, 2, 6}, 0, {cloth, 3});
}

void washing(Stage& s) {
    slime(s, violet, 6, king, {.size = 5.3, .mood = Mood::joy, .hat = bare});
    Thing& suds = s.add(king + Vec3{0, 102, 0});
    suds.least = {0.86, 0.88, 1};
    foam(suds, {-16, 0, 8}, {26, 13, 20});
    foam(suds, {18, 4, 4}, {24, 14, 20});
    foam(suds, {2, 14, 0}, {18, 12, 16});
    Thing& bath = s.add(king + Vec3{0, water, 0});
    bath.least = {0.80, 0.84, 1};
    for (int i = 0; i < 9; i++) {
        const double turn = i * 27 - 108.0;
        foam(bath, {sine(turn) * 76, 2, cosine(turn) * 74}, {15.0 + i % 3 * 4, 7, 12});
    }

    Pose scrub;
    scrub.lean = 26;
    scrub.hand = {{{-2, -8, 12}, {3, -9, 9}}};
    scrub.blade = {0.3, -0.15, 1};
    scrub.foot = {{{-3, 0, -3}, {3, 0, 3}}};
    scrub.both = true;
    person(s, Who::blade_boy, scrub, 64, king + Vec3{-38, 92, 24}, {.mood = Mood::joy, .extra = long_brush});

    Pose pour;
    pour.hand = {{{-5, -4, 13}, {5, -4, 13}}};
    pour.foot = {{{0, 4, -4}, {0, 8, -8}}};
    person(s, Who::angel, pour, 300, king + Vec3{74, 106, 26},
           {.mood = Mood::joy, .extra = [](Hero& h) {
                const Frame can{mix(h.bones.hand[0], h.bones.hand[1], 0.5), roll(48)};
                h.layers[weapon]
                    .part()
                    .cone(can, {0, -7, 0}, 14, 7, 8, 1, 1, {neon, 1, Finish::satin})
                    .limb(can({-6, -4, 0}), can({-17, 8, 0}), 2, 1.8, {neon, 1, Finish::satin});
                for (double x : {-4, -1, 2}) {
                    const Vec3 spout = can({-17, 8, 0}) + Vec3{x * 0.5, -1, 0};
                    h.layers[weapon].part().limb(spout, spout + Vec3{x - 4, -15, 0}, 0.8, 0.8, {neon, 3, Finish::glow});
                }
            }});
}

// Three in one tub, and rust is no joke.
void dry_and_wet(Stage& s) {
    const Vec3 tub = s.spot(480, 306), seat = s.spot(572, 272);
    Thing& crown = s.add(tub + Vec3{0, 8, 0});
    kings_crown(crown.layers[0], {{}, yaw(20)});
    crown.layers[0].part().cone(here, {0, 6, 0}, 1, 18, 18, 1, 0, {neon, 2, Finish::glow});
    slime(s, neon, 20, tub + Vec3{-7, 14, 6}, {.size = 0.8, .mood = Mood::joy});
    slime(s, gold, 330, tub + Vec3{8, 14, -1}, {.size = 0.75, .mood = Mood::joy});

    treasure_chest(s, seat);
    person(s, Who::old_knight, seated({-8, 0, 8}, {5, -9, 9}), 350, seat + Vec3{0, 12, 8}, {.extra = [](Hero& h) {
               Sculpt& umbrella = h.layers[weapon];
               const Frame top{h.bones.hand[0] + Vec3{4, 40, -6}, roll(-6)};
               umbrella.part().limb(h.bones.hand[0] - Vec3{0, 6, 0}, top({0, 12, 0}), 1.2, 1.2, dark_oak);
               umbrella.part()
                   .cone(top, {}, 17, 36, 3, 1, 1, {sakura, 1})
                   .cut()
                   .cone(top, {0, -2, 0}, 15, 35, 2, 1, 0, {sakura, 0})
                   .paint();
               for (int i = 0; i < 4; i++)
                   umbrella.box({top.at, top.axes * yaw(i * 45.0 + 10)}, {0, 10, 0}, {7, 14, 50}, 0, {cloth, 2});
           }});
    slime(s, sakura, 320, s.spot(624, 318), {.squash = Squash::stretched, .mood = Mood::joy, .hat = small_crown});
    for (auto [x, row] : {std::pair{250, 344}, {420, 352}, {612, 350}}) lotus(s, s.spot(x, row, water), true);
    for (auto [x, row] : {std::pair{222, 352}, {392, 342}, {560, 354}}) lotus(s, s.spot(x, row, water), false);
}

void soap_bubble(Stage& s, int x, int y, int r) {
    for (int i = 0; i < 40; i++) {
        const int px = x + whole(cosine(i * 9) * r), py = y + whole(sine(i * 9) * r);
        s.over(px, py, shown_as(paint(i < 20 ? sakura : neon, 4)), 0.75);
    }
    for (auto [dx, dy] : {std::pair{-r / 2, -r / 2}, {1 - r / 2, -r / 2}, {-r / 2, 1 - r / 2}})
        s.over(x + dx, y + dy, shown_as(paint(cloth, 4)));
}

}  // namespace

Picture bath_day(const View& view, int frame) {
    Stage s(view, 132, frame);
    s.rig.shade = {0.60, 0.68, 0.90};
    s.rig.to_key = unit({-0.36, 1, -0.1});
    s.rig.key = {0.40, 0.38, 0.14};
    s.rig.open = s.rig.air = [](Vec3 p) {  // the roof has two holes by now
        const auto hole = [&](Vec3 middle, double radius) {
            const double x = p.x - middle.x + p.y * 0.36, z = p.z - middle.z + p.y * 0.1;
            return x * x + z * z < radius * radius;
        };
        return hole(king + Vec3{20, 0, 8}, 112) || hole({566, 0, 286}, 82);
    };
    hall(s);
    s.floor(Canvas(screen_width, screen_height - s.base(), paint(neon, 2)), 0, s.base(), water);
    washing(s);
    dry_and_wet(s);

    s.develop();
    s.mirror(
        water, [](int, int) { return 0.42; }, shown_as(paint(neon, 1)), 5, 36);
    s.shafts(shown_as(paint(gold, 4)), 0.09, 200);
    for (double radius : {96, 112, 130}) s.ripple(king + Vec3{0, water, 0}, radius, shown_as(paint(cloth, 4)), 0.4);
    for (int i = 0; i < 22; i++) {
        soap_bubble(s, 20 + static_cast<int>(chance(i, 1) * (i % 3 ? 230 : 560)),
                    12 + static_cast<int>(chance(i, 2) * 190 + s.bob(i)), 2 + i % 4);
    }
    return s.picture();
}

}  // namespace art::gallery
