// What carries a figure: wings on the back, and the cycle it sits on.
#include "art/figures/wardrobe.h"

namespace art {

void sew_white_levitation_wings(Tailor& t) {
    const Frame& chest = t.b.chest;
    const Pose& p = t.b.pose;
    // They beat up and down, however flat the flyer lies.
    const Axes beat = chest.axes * pitch(p.tumble * -0.7);
    const Material white{cloth, 2};
    for (int i : {0, 1})
        for (int k = 0; k < 4; k++) {  // four feathers a wing, spread like a hand
            const double a = 56 - p.flap + k * 23, l = (25 - k * 3.5) * (1 + p.tumble / 160);  // spread in flight
            const Vec3 way =
                beat * (yaw(side[i] * (16 + std::min(26.0, p.tumble))) * Vec3{side[i] * sine(a), cosine(a), 0});
            const Frame feather{chest({side[i] * 2.5, 2, -7 - k * 0.4}), along(way, beat.z)};
            t.part()
                .ball(feather, {0, l / 2, 0}, {3.4, l / 2, 1.7}, white)
                .paint()
                .ball(feather, {0, 2, 0}, {5, l * 0.3, 5}, {cloth, 1});
        }
}

void sew_futuristic_cycle(Tailor& t) {
    const Frame& g = t.b.ground;
    const Frame body{g.at + Vec3{0, t.b.pose.root.y + 12, 0}, g.axes};
    const Material shell{violet, 1, Finish::satin}, dark{night, 1}, light{neon, 2, Finish::glow},
        white{cloth, 1, Finish::metal};
    t.part()
        .limb(body({0, 1, -17}), body({0, 0, 14}), 5, 6, shell, 3)
        .ball(body, {0, 2, 18}, {5.2, 5, 9}, shell, 4)
        .ball(body, {0, 5, -7}, {5.5, 2.6, 8}, dark, 2)  // the seat
        .paint()
        .box(body, {0, -1.2, 0}, {30, 1, 40}, 0, light);
    for (const double z : {-19.0, 21.0}) {  // a ring of light instead of each wheel
        const Frame wheel{body({0, -5, z}), body.axes * roll(90)};
        t.part()
            .cone(wheel, {0, -2.6, 0}, 5.2, 8.5, 8.5, 1, 2, dark)
            .paint()
            .cone(wheel, {0, -9, 0}, 18, 6.2, 6.2, 1, 0, light);
        for (const int i : {0, 1})  // four spokes: one sees it turn
            t.work.box({wheel.at, wheel.axes * yaw(t.b.pose.wheel + i * 90.0)}, {}, {1.3, 9, 7}, 0, dark);
        t.work.cone(wheel, {0, -9, 0}, 18, 3, 3, 1, 0, white);
    }
    t.part().limb(body({0, 4, 18}), body({0, 13, 12}), 1.6, 1.4, white);
    t.part().limb(body({-6, 13.5, 11}), body({6, 13.5, 11}), 1.5, 1.5, dark);
    t.part().ball(body, {0, 3, 26}, {2.6, 2.2, 2.2}, {gold, 3, Finish::glow});
}

}  // namespace art
