#include "art/robots/robots.h"

#include "art/core/render.h"

namespace art::robots {
namespace {

struct Dress {
    Ramp shell, accent, light;
};
constexpr Dress dresses[6] = {{cloth, sakura, neon}, {gold, ember, neon},  {sakura, violet, gold},
                              {neon, gold, sakura},  {violet, neon, gold}, {ember, cloth, neon}};

struct Builder {
    Sculpt s;
    Frame ground, body;  // the body leans and stretches over the feet
    Dress dress;
    Hop pose;
    double squash;  // how much taller it is than at rest

    Material shell{dress.shell, static_cast<std::uint8_t>(dress.shell == cloth ? 0 : 1),
                   dress.shell == cloth ? Finish::metal : Finish::satin};
    Material accent{dress.accent, 1, Finish::satin}, light{dress.light, 2, Finish::glow}, dark{night, 0},
        joint{stone, 0};

    // Two eyes on a dark pane; high in the air they are closed with joy.
    void eyes(const Frame& pane, double apart, double high, double front) {
        s.paint();
        for (const double way : {-1.0, 1.0}) {
            if (pose == Hop::up) {
                for (int i = -1; i <= 1; i++)
                    s.box(pane, {way * apart + i * 1.7, high + (i ? -0.8 : 0.9), front}, {0.95, 0.95, 7}, 0, light);
            } else {
                s.box(pane, {way * apart, high, front}, {1.6, 2.6, 7}, 0, light);
            }
        }
        s.join();
    }
    void arms(double x, double y, double r) {
        for (const double way : {-1.0, 1.0}) {
            const Vec3 shoulder = body({way * x, y, 0});
            const Vec3 fist = pose == Hop::rest ? body({way * (x + 5), y - 8, 3})
                              : pose == Hop::up ? body({way * (x + 6), y + 13, 2})
                                                : body({way * (x + 11), y + 3, 2});
            s.part().limb(shoulder, fist, 1.8, 1.8, joint);
            s.part().ball({fist, ground.axes}, {}, {r, r, r}, shell);
        }
    }
    void legs(double x, double hip, double r) {
        for (const double way : {-1.0, 1.0}) {
            const double lift = pose == Hop::down && way > 0 ? 3.5 : 0, drop = pose == Hop::up ? -1.5 : 0;
            const Vec3 foot = ground({way * (x + (pose == Hop::down ? 2 : 0)), r * 0.75 + lift + drop, 1.5});
            s.part().limb(body({way * x * 0.8, hip, 0}), foot, 2.2, 2.2, joint);
            s.part().ball({foot, ground.axes}, {}, {r, r * 0.75, r * 1.35}, accent);
        }
    }
};

void pebble(Builder& b) {
    b.legs(6.5, 14, 4.6);
    b.s.part()
        .ball(b.body, {0, 26, 0}, {17, 16 * b.squash, 16}, b.shell)
        .paint()
        .box(b.body, {0, 14, 0}, {30, 4.4, 30}, 0, b.accent)
        .ball(b.body, {0, 29, 14}, {11.5, 7, 9}, b.dark);
    b.eyes(b.body, 4.8, 29.5, 14);
    for (const double way : {-1.0, 1.0}) b.s.part().ball(b.body, {way * 17, 28, 0}, {3, 5.5, 5.5}, b.accent);
    b.s.part()
        .limb(b.body({0, 41 * b.squash, 0}), b.body({0, 48 * b.squash, 0}), 1.2, 1.2, b.joint)
        .part()
        .ball(b.body, {0, 50 * b.squash, 0}, {3, 3, 3}, b.light);
    b.arms(16, 20, 4.2);
}
void telly(Builder& b) {
    b.legs(5.5, 13, 4.4);
    b.s.part()
        .box(b.body, {0, 17.5, 0}, {9, 7, 7}, 3, b.accent)
        .paint()
        .box(b.body, {0, 18, 8}, {3.4, 2.4, 4}, 0, b.light);
    const double y = 38 * b.squash;
    b.s.part()
        .box(b.body, {0, y, 0}, {18.5, 13, 12}, 4, b.shell)
        .paint()
        .box(b.body, {0, y, 13}, {13.5, 9, 5}, 2.5, b.dark);
    b.eyes(b.body, 5.2, y + 1, 12);
    b.s.paint().box(b.body, {0, y - 5.5, 13}, {2.6, 1, 5}, 0, b.light);
    for (const double way : {-1.0, 1.0})
        b.s.part()
            .limb(b.body({way * 3, y + 12, 0}), b.body({way * 10, y + 23, 0}), 1.1, 1.1, b.joint)
            .part()
            .ball(b.body, {way * 10.5, y + 24, 0}, {2.4, 2.4, 2.4}, b.light);
    b.arms(10, 20, 3.8);
}
void kitten(Builder& b) {
    b.legs(5, 12, 4.2);
    b.s.part().cone(b.body, {0, 9, 0}, 16, 10.5, 7, 0.9, 3, b.accent);
    const double y = 36 * b.squash;
    b.s.part()
        .ball(b.body, {0, y, 0}, {18, 13, 14.5}, b.shell)
        .paint()
        .ball(b.body, {0, y - 1, 13}, {12.5, 7.5, 8}, b.dark);
    b.eyes(b.body, 5.4, y, 12);
    for (const double way : {-1.0, 1.0}) {
        const Frame ear{b.body({way * 10.5, y + 7, 0}), b.body.axes * roll(way * -20)};
        b.s.part().cone(ear, {}, 13, 6, 0.8, 0.6, 0.6, b.shell).paint().box(ear, {0, 3.5, 4}, {2.4, 4, 3}, 0, b.accent);
    }
    const Vec3 bend = b.body({7, 13, -15});
    b.s.part()
        .limb(b.body({0, 12, -8}), bend, 2, 2, b.joint)
        .limb(bend, b.body({9, 25, -17}), 2, 2, b.joint)
        .part()
        .ball({b.body({9, 27, -17}), b.body.axes}, {}, {3.4, 3.4, 3.4}, b.light);
    b.arms(9, 19, 3.8);
}
void bell(Builder& b) {  // on one wheel, with a single eye
    const double lift = b.pose == Hop::up ? -2 : 0;
    b.s.part().ball(b.ground, {0, 6 + lift, 0}, {3.4, 6, 6}, b.dark),
        b.s.part().ball(b.ground, {0, 6 + lift, 0}, {4.4, 2.4, 2.4}, b.light);
    b.s.part()
        .cone(b.body, {0, 9, 0}, 25, 15, 9.5, 1, 3, b.shell)
        .paint()
        .box(b.body, {0, 13, 0}, {30, 1.9, 30}, 0, b.accent)
        .box(b.body, {0, 29, 0}, {30, 1.2, 30}, 0, b.accent);
    const double y = 40 * b.squash;
    b.s.part().ball(b.body, {0, y, 0}, {13, 12, 13}, b.shell).paint().ball(b.body, {0, y + 1, 12}, {8, 7.5, 7}, b.dark);
    if (b.pose == Hop::up)
        for (int i = -2; i <= 2; i++)
            b.s.box(b.body, {i * 1.7, y + 2 - std::fabs(i) * 1.3, 12}, {0.95, 1, 7}, 0, b.light);
    else
        b.s.ball(b.body, {0, y + 1, 12}, {3.8, 4, 7}, b.light);
    b.s.part().limb(b.body({0, y + 11, 0}), b.body({0, y + 17, 0}), 1.2, 1.2, b.joint);
    const Frame blades{b.body({0, y + 17.5, 0}), b.body.axes * yaw(b.pose == Hop::rest ? 20
                                                                   : b.pose == Hop::up ? 75
                                                                                       : 130)};
    for (const double way : {-1.0, 1.0}) b.s.part().ball(blades, {way * 8, 0, 0}, {8, 1.1, 2.8}, b.accent);
    b.arms(11.5, 25, 3.8);
}

// Twice as tall as the crowd: he is seen from the far end.
void spinner(Builder& b) {
    const double beat = b.pose == Hop::rest ? 0 : b.pose == Hop::up ? 3 : -2;
    const Material gown{violet, 1, Finish::satin}, steel{cloth, 0, Finish::metal}, glow{neon, 2, Finish::glow},
        pink{sakura, 2, Finish::glow};
    for (const double way : {-1.0, 1.0}) {
        b.s.part().limb(b.ground({way * 13, 8, 0}), b.body({way * 10, 46, 0}), 7, 7, b.joint);
        b.s.part().ball(b.ground, {way * 14, 7, 4}, {12, 8, 16}, {sakura, 1, Finish::satin});
    }
    b.s.part()
        .cone(b.body, {0, 40, 0}, 46, 19, 29, 0.8, 6, gown)
        .paint()
        .box(b.body, {0, 70, 22}, {12, 3, 14}, 0, glow)
        .box(b.body, {0, 60, 22}, {7, 2.4, 14}, 0, pink);
    const double y = 112 + beat;
    b.s.part().box(b.body, {0, y, 0}, {32, 23, 24}, 10, steel).paint().box(b.body, {0, y, 25}, {26, 14, 8}, 4, b.dark);
    for (int i = -4; i <= 4; i++) {  // a level meter for a face
        const double h = (i % 2 ? 4 : 9) + (b.pose == Hop::up ? 3 : 0) - std::fabs(i);
        b.s.box(b.body, {i * 5.2, y, 25}, {1.8, std::max(2.0, h), 9}, 0, i % 3 ? glow : pink);
    }
    for (const double way : {-1.0, 1.0}) {
        b.s.part()
            .ball(b.body, {way * 34, y, 0}, {8, 15, 15}, {sakura, 1, Finish::satin})
            .paint()
            .ball(b.body, {way * 42, y, 0}, {5, 8, 8}, glow);
        const bool high = way > 0 ? b.pose != Hop::rest : b.pose == Hop::down;
        const Vec3 fist = b.body(high ? Vec3{way * 46, 128 + beat * 2, 8} : Vec3{way * 34, 62, 28});
        b.s.part()
            .limb(b.body({way * 28, 80, 0}), fist, 6, 6, b.joint)
            .part()
            .ball({fist, b.body.axes}, {}, {10, 10, 10}, steel);
    }
    const Material band{night, 2, Finish::satin};
    b.s.part()
        .limb(b.body({-35, y + 8, 0}), b.body({-27, y + 26, 0}), 3.5, 3.5, band)
        .limb(b.body({-27, y + 26, 0}), b.body({27, y + 26, 0}), 3.5, 3.5, band)
        .limb(b.body({27, y + 26, 0}), b.body({35, y + 8, 0}), 3.5, 3.5, band);
}

// As large as a player with a hat: names float at 2.7 metres.
void enlarge(Sculpt& sculpt, double by) {
    for (Part& part : sculpt.parts)
        for (Solid& solid : part.solids) {
            const double flatness = solid.size.z;
            solid.frame.at = solid.frame.at * by, solid.middle = solid.middle * by, solid.size = solid.size * by;
            solid.r1 *= by, solid.r2 *= by, solid.blend *= by, solid.reach *= by;
            if (solid.shape == Shape::cone) solid.size.z = flatness;
        }
}

constexpr void (*shapes[4])(Builder&) = {pebble, telly, kitten, bell};

}  // namespace

place::Stand draw(int figure, Hop pose, int side, const View& view) {
    const Frame ground{{}, yaw(side * 45)};
    const double squash = pose == Hop::up ? 1.07 : pose == Hop::down ? 0.97 : 1;
    Builder b{{},
              ground,
              {{0, pose == Hop::up ? 2.0 : 0, 0}, ground.axes * roll(pose == Hop::down ? 7 : 0)},
              dresses[(figure / 4 + figure % 4 * 2) % 6],
              pose,
              squash};
    figure == dj ? spinner(b) : shapes[figure % 4](b);
    enlarge(b.s, figure == dj ? 1.4 : 1.65);
    Sprite s = rendered(b.s, view);
    calm(s);
    s = inked(s);
    return {place::coloured(s, b.s), s.foot_x, s.foot_y};
}

const char* const names[crowd] = {"Lift B",   "Kettle",    "Printer 2",  "Doorbell", "Desk Lamp", "Backup",
                                  "Toaster",  "Turnstile", "Fan 4",      "Stapler",  "Projector", "Spare Part",
                                  "Freezer",  "Clock 9",   "Intern",     "Mop",      "Sprinkler", "Hand Dryer",
                                  "Lost Key", "Vending",   "Thermostat", "Intercom", "Shredder",  "Night Shift"};

}  // namespace art::robots
