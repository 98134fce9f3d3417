// They have woken the big one, and the bridge is downhill.
#include "art/figures/motion.h"
#include "art/gallery/cast.h"
#include "art/gallery/pictures.h"
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

constexpr double middle = 112, half = 52;  // of the bridge, which comes toward the viewer

// It falls by steps.
double height(double z) { return std::floor((340 - z) / 26) * 5; }
Vec3 on_steps(double x, double z, double above = 0) { return {middle + x, height(z) + above, z}; }

void steps(Stage& s) {
    for (int i = 0; i < 20; i++) {
        const double z = i * 26 - 40.0, y = height(z + 13);
        Thing& t = s.add({middle, 0, z + 13});
        slab(t(), {-half, y - 24, -13.2}, {half, y, 13.2}, {stone, 1}).paint();
        for (int k = 0; k < 3; k++)
            t.layers[0].box(here, {(k - 1) * 36.0 + i % 2 * 14, y, 0}, {0.8, 1.5, 20}, 0, {stone, 0});
        for (double way : side)
            slab(t(), {way * half - 6, y - 26, -13.4}, {way * half + 6, y + 9 + i % 2, 13.4}, {stone, 2}, 1);
    }
}

Pose fleeing(int step) {
    Pose p = run(Hold::free).frames[static_cast<std::size_t>(step % cycle_frames)].pose;
    p.hand = {{{-9, 9, 4}, {9, 8, 4}}};
    p.sway = {0, 6, -8};
    return p;
}

void chase(Stage& s) {
    const Vec3 ball = on_steps(0, 92, 2 * s.bob());
    slime(s, violet, 0, ball,
          {.size = 4.1, .mood = Mood::joy, .hat = [](Sculpt& h, const Frame& top) {
               for (double way : side)
                   h.part().limb(top({way * 16, -6, 0}), top({way * 24, 12, -4}), 7, 1.6, {violet, 1, Finish::jelly});
           }});
    Thing& dust = s.add(ball);
    dust.casts = false;
    for (double way : side)
        dust.puff({way * 50, 8, 30}, {17, 9, 12}, {cloth, 0}).puff({way * 62, 20, 10}, {12, 8, 10}, {cloth, 0});
    person(s, Who::leaf_girl, fleeing(1 + 2 * s.frame()), 340, on_steps(-24, 232), {.mood = Mood::shock});
    person(s, Who::blade_boy, fleeing(5 + 2 * s.frame()), 20, on_steps(22, 252), {.mood = Mood::shock});
    slime(s, neon, 10, on_steps(-2, 316),
          {.squash = Squash::aloft, .size = 1.05, .mood = Mood::joy});  // thinks it is a race
}

Canvas verdict(int points) {
    constexpr const char* digits[3][7] = {{" kkk ", "k   k", "k   k", " kkk ", "k   k", "k   k", " kkk "},
                                          {" kkk ", "k   k", "k   k", " kkkk", "    k", "   k ", " kk  "},
                                          {"k kkk", "k k k", "k k k", "k k k", "k k k", "k k k", "k kkk"}};
    Canvas c(17, 15, paint(earth, 2));
    c.fill(1, 1, 15, 13, paint(cloth, 4));
    int row = 4;
    for (const char* line : digits[points - 8])
        c.stamp(6, row++, {line}, {{'k', paint(points == 10 ? ember : night, 2)}});
    return c;
}

// A ledge with the best seats.
void judges(Stage& s) {
    const double y = -34, z = 250;
    quay(s, 431, 665, y, z, 26);
    constexpr Ramp who[] = {gold, sakura, neon};
    for (int i = 0; i < 3; i++) {
        const Vec3 at{494 + i * 50.0, y, z - 4};
        slime(s, who[i], 330, at,
              {.squash = i == 2 ? Squash::stretched : Squash::rest,
               .size = 1.2,
               .mood = i == 1 ? Mood::calm : Mood::joy});
        Thing& stick = s.add(at + Vec3{18, 0, 8});
        stick().limb({0, 4, 0}, {0, 40, 0}, 1.1, 1.1, oak);
        const Vec3 q = s.screen(at + Vec3{18, 38, 10});
        s.wall(verdict(i == 1 ? 8 : i == 0 ? 9 : 10), whole(q.x) - 8, whole(q.y) - 13, at.z + 10, true);
    }
}

}  // namespace

Picture runaway(const View& view, int frame) {
    Stage s(view, 118, frame);
    s.rig.shade = {0.46, 0.48, 0.78};
    s.rig.to_key = unit({0.5, -0.30, 0.80});  // from below, and from the right
    s.rig.key = {0.34, 0.12, -0.04};
    const auto dusk = [](Canvas& far) {
        far.sky(far.height, {paint(night, 1), paint(violet, 0), paint(violet, 1), paint(neon, 0), paint(neon, 1)});
    };
    vault(s, {.beyond = dusk, .shift = -98});
    steps(s);
    chase(s);
    judges(s);
    s.develop();
    embers(s);
    s.draw(bubble('!'), 128, 152);
    return s.picture();
}

}  // namespace art::gallery
