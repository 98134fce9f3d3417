// What hands hold. A weapon is drawn where the grip points; its y axis leads along the blade or the barrel.
#include "art/figures/wardrobe.h"

namespace art {
namespace {

const Material iron{stone, 0}, brass{gold, 1, Finish::satin}, white{cloth, 2};

void hilt(Tailor& t, const Frame& grip, Material guard) {
    t.part().limb(grip({0, -4, 0}), grip({0, 3, 0}), 1.5, 1.5, iron).ball(grip, {0, 4, 0}, {2.8, 1.2, 2.8}, guard);
}

void beam(Tailor& t, const Frame& grip, Ramp ramp, double length, double wide) {
    t.part().limb(grip({0, 5, 0}), grip({0, length, 0}), wide, wide * 0.72, {ramp, 3, Finish::glow});
}

}  // namespace

void sew_tamrik(Tailor& t) {
    hilt(t, t.b.grip, brass);
    beam(t, t.b.grip, neon, 31, 1.8);
    t.trail(neon, 12, 31);
}

// The same weapon in its second form: twice as wide, with a second edge beside the first.
void sew_bankai_tamrik(Tailor& t) {
    const Frame& grip = t.b.grip;
    hilt(t, grip, {sakura, 2, Finish::satin});
    beam(t, grip, sakura, 38, 2.8);
    t.part().limb(grip({0, 6, 4}), grip({0, 24, 6}), 1.4, 1.1, {gold, 3, Finish::glow});
    t.part().limb(grip({0, 6, -4}), grip({0, 24, -6}), 1.4, 1.1, {gold, 3, Finish::glow});
    t.trail(sakura, 10, 38);
}

void sew_lightsaber(Tailor& t) {
    const Frame& grip = t.b.grip;
    t.part()
        .limb(grip({0, -6, 0}), grip({0, 4, 0}), 1.8, 1.8, {stone, 2, Finish::metal})
        .paint()
        .box(grip, {0, 2, 0}, {5, 1, 5}, 0, iron);
    beam(t, grip, violet, 35, 1.7);
    t.trail(violet, 12, 35);
}

void sew_pixel_blaster(Tailor& t) {
    const Frame gun{t.b.grip({4.5, 0, 0}), t.b.grip.axes};  // x leads up
    t.part().limb(gun({-5, -1, 0}), gun({0, 0, 0}), 1.8, 2, {earth, 0});
    t.part().limb(gun({0, -3, 0}), gun({0, 6, 0}), 2.6, 3.6, white, 0);
    t.part()
        .limb(gun({0, 8, 0}), gun({0, 14, 0}), 1.8, 1.8, {violet, 2}, 0)
        .ball(gun, {0, 8, 0}, {4, 1.3, 4}, brass, 0)
        .ball(gun, {0, 12, 0}, {3.2, 1.3, 3.2}, brass, 0)
        .ball(gun, {0, 15.5, 0}, {2.6, 2.6, 2.6}, {neon, 3, Finish::glow}, 0);
    const double flash = t.b.pose.sweep;
    if (flash <= 0 || t.b.pose.trail != Trail::weapon) return;
    t.part()
        .ball(gun, {0, 20, 0}, {5, 5, 5}, {gold, 3, Finish::glow})
        .limb(gun({0, 20, 0}), gun({0, flash, 0}), 3, 0.8, {gold, 2, Finish::glow})
        .paint()
        .ball(gun, {0, 20, 0}, {3.2, 9, 9}, {cloth, 4, Finish::glow});
}

void sew_dual_tamrik(Tailor& t) {
    for (const Frame* grip : {&t.b.grip, &t.b.second_grip}) {
        hilt(t, *grip, brass);
        beam(t, *grip, gold, 25, 1.7);
    }
    t.trail(gold, 12, 25);
    const Pose& p = t.b.pose;  // the second blade goes the same way round, on the other side
    if (p.trail == Trail::weapon && p.sweep > thrust)
        t.crescent(gold, 0, t.b.second_grip({0, 12, 0}), t.b.second_grip({0, 25, 0}), 0.55);
}

void sew_fone(Tailor& t) {
    const Frame hand{t.b.palm[0].at, t.b.chest.axes * pitch(-35)};
    t.part()
        .box(hand, {0, 2.5, 2.5}, {2.6, 4.2, 1.2}, 0.8, {night, 2})
        .paint()
        .box(hand, {0, 2.7, 4}, {1.8, 3.2, 1.5}, 0, {neon, 2, Finish::glow});
}

void sew_laptop(Tailor& t) {  // carried under the left arm
    const Frame arm{mix(t.b.hand[1], t.b.hip[1], 0.3), t.b.chest.axes * yaw(80)};
    t.part()
        .box(arm, {0, 2, 0}, {7.5, 5.2, 1.3}, 1, {stone, 2, Finish::metal})
        .paint()
        .ball(arm, {0, 2, -2}, {1.6, 1.6, 2}, {sakura, 3, Finish::glow})
        .ball(arm, {0, 2, 2}, {1.6, 1.6, 2}, {sakura, 3, Finish::glow});
}

}  // namespace art
