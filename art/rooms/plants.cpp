// Everything that grows in rooms.
#include "art/rooms/things.h"

namespace art::rooms {
namespace {

// The soil's middle lies at h + 0.35 r, about 0.49 for the palm and 0.51 for the monstera, so
// their stems, which start at 0.5 and 0.45, come out of it.
void pot(Model& m, double r, double h, Material glaze) {
    m.part().limb({0, r * 0.7, 0}, {0, h - 0.04, 0}, r * 0.8, r, glaze, 0.02);
    m.part().ball({0, h + r * 0.35, 0}, {r * 0.98, 0.08, r * 0.98}, soil);
}
void topiary(Model& m) {
    // Boxes are given by their middle and half their size: 0.24 either way from 0.24 stands on the
    // floor and ends at 0.48, where the rim sits.
    m.part().box({0, 0.24, 0}, {0.27, 0.24, 0.27}, white, 0.03).seams({0, 0.24, 0}, {0.27, 0.24, 0.27}, 2, {cloth, 0});
    m.part().box({0, 0.48, 0}, {0.30, 0.03, 0.30}, {cloth, 2, Finish::satin});
    m.part().limb({0, 0.45, 0}, {0, 0.9, 0}, 0.05, 0.045, dark_wood);
    m.puff(leaf, {0, 1.22, 0}, {0.42, 0.42, 0.42});
}
void palm(Model& m) {
    pot(m, 0.25, 0.4, teal);
    // Nine leaves, 40 degrees apart. Each rises to its top and then bends over: the tip is 2.1
    // times as far out and a quarter of a metre lower.
    for (int i = 0; i < 9; i++) {
        const double a = i * 40 + 10, tall = 0.9 + 0.5 * chance(i, 4), out = 0.35 + 0.2 * chance(i, 5);
        const Vec3 top{out * cosine(a), 0.5 + tall, out * sine(a)},
            tip{out * 2.1 * cosine(a), 0.25 + tall, out * 2.1 * sine(a)};
        const Material green{leaf, static_cast<std::uint8_t>(1 + i % 2), Finish::satin};
        m.part().limb({0, 0.5, 0}, top, 0.025, 0.06, green, 0.02).limb(top, tip, 0.06, 0.015, green, 0.03);
    }
}
// Grow on top of a wall, a little more than half a metre apart.
template <Ramp ramp>
void ledge_bush(Model& m) {
    m.puff(ramp, {0, 0.2, 0}, {0.4, 0.26, 0.3});
    // The blossoming one gets a second tuft, up to 0.66, which is why it is listed as 0.7 high and
    // the green one as 0.5.
    if (ramp == sakura) m.puff(ramp, {0.1, 0.46, 0}, {0.3, 0.2, 0.24});
}
// Grow over a railing, four to a panel.
template <Ramp ramp>
void rail_bush(Model& m) {
    // Each is 0.92 wide but they stand 0.75 apart, so neighbours overlap and leave no hole. The
    // upper tuft ends at 1.18, just above the railing's posts of 1.1.
    m.puff(ramp, {-0.05, 0.36, 0}, {0.46, 0.42, 0.3}), m.puff(ramp, {0.05, 0.86, 0}, {0.42, 0.32, 0.28});
}
// Rooms are seen from all sides, so these trees are as deep as they are wide.
void crown(Model& m, double low, double reach, double size) {
    const Material bark{earth, 1};
    m.part().limb({0, 0.2, 0}, {0, low, 0}, size * 0.24, size * 0.16, bark, 0.05);
    // Five boughs, 72 degrees apart and by turns lower and higher; with low 1.0 and reach 0.46
    // their blossoms are at 1.345 and 1.437. A bough stops at 0.8 of the way, so that its end is
    // hidden in the blossoms.
    for (int i = 0; i < 5; i++) {
        const Vec3 at{reach * cosine(i * 72 + 20), low + reach * (0.75 + 0.2 * (i % 2)), reach * sine(i * 72 + 20)};
        m.limb({0, low, 0}, mix(Vec3{0, low, 0}, at, 0.8), size * 0.13, size * 0.06, bark, 0.05);
        m.puff(sakura, at, {size, size * 0.64, size});
    }
    // Closes the top over the gap that the ring of boughs leaves in the middle.
    m.puff(sakura, {-0.1, low + reach * 1.55, 0}, {size * 1.05, size * 0.7, size * 1.05});
}
void potted_sakura(Model& m) {
    crown(m, 1.0, 0.46, 0.42);
    m.part().box({0, 0.2, 0}, {0.42, 0.2, 0.42}, wood, 0.03).seams({0, 0.2, 0}, {0.42, 0.2, 0.42}, 3, dark_wood);
    // The soil reaches 0.46 and the rim 0.44, so the narrower soil still shows inside it.
    m.part().box({0, 0.41, 0}, {0.46, 0.03, 0.46}, {earth, 2, Finish::satin}),
        m.part().box({0, 0.43, 0}, {0.36, 0.03, 0.36}, soil);
}
void atrium_sakura(Model& m) {
    crown(m, 1.45, 0.85, 0.66);
    m.part().drum({0, 0, 0}, {0, 0.42, 0}, 0.82, 0.86, {cloth, 1, Finish::satin}),
        m.part().drum({0, 0.42, 0}, {0, 0.5, 0}, 0.92, 0.92, white),
        m.part().drum({0, 0.45, 0}, {0, 0.52, 0}, 0.8, 0.8, soil);
    // Every third tuft blossoms: 0, 3 and 6, a third of a circle apart.
    for (int i = 0; i < 9; i++)
        m.puff(i % 3 ? leaf : sakura, {0.6 * cosine(i * 40), 0.55, 0.6 * sine(i * 40)}, {0.17, 0.12, 0.15});
}
void cabbages(Model& m) {
    // Centred on the middle, from -1.04 to 1.04; every other one stands 5 cm further forward, so
    // that the row isn't ruler-straight.
    for (int i = 0; i < 5; i++) m.puff(leaf, {i * 0.52 - 1.04, 0.1, 0.05 * (i % 2)}, {0.22, 0.16, 0.2});
}
void tomatoes(Model& m) {
    for (int i = 0; i < 4; i++) {
        m.part().limb({i * 0.6 - 0.9, 0, 0}, {i * 0.6 - 0.9, 0.9, 0}, 0.02, 0.02, wood);
        m.puff(leaf, {i * 0.6 - 0.9, 0.5, 0}, {0.2, 0.36, 0.18});
        // The fruits climb from lower left to upper right, at heights 0.32, 0.49 and 0.66. At z
        // 0.2 they stick out of the leaves, which are only 0.18 deep.
        for (int k = 0; k < 3; k++)
            m.part().ball({i * 0.6 - 1.0 + 0.1 * k, 0.32 + 0.17 * k, 0.2}, {0.06, 0.06, 0.06},
                          {ember, 1, Finish::satin});
    }
}

void fern(Model& m) {
    m.part().drum({0, 0, 0}, {0, 0.42, 0}, 0.2, 0.27, clay).drum({0, 0.38, 0}, {0, 0.46, 0}, 0.3, 0.3, clay);
    // Seven steps of 51 degrees make 357, near enough to a full circle.
    for (int i = 0; i < 7; i++)
        m.puff(leaf, {0.26 * cosine(i * 51), 0.62 + 0.12 * (i % 2), 0.26 * sine(i * 51)}, {0.2, 0.15, 0.2});
    m.puff(leaf, {0, 0.86, 0}, {0.26, 0.2, 0.26});
}
void bamboo(Model& m) {
    m.part().box({0, 0.2, 0}, {0.75, 0.2, 0.22}, {night, 2, Finish::satin}, 0.03);
    m.part().box({0, 0.41, 0}, {0.68, 0.02, 0.16}, soil);
    for (int i = 0; i < 7; i++) {
        const double x = i * 0.21 - 0.63, z = 0.1 * (i % 3 - 1), tall = 1.9 + 0.6 * chance(i, 3);
        m.part().limb({x, 0.4, z}, {x + 0.05 * (i % 2), tall, z}, 0.035, 0.03, {meadow, 2, Finish::satin});
        // Knots every 0.42 m below the tip: a cane of 1.9 has them at 0.75, 1.17 and 1.59. Being
        // 0.1 wide to each side, they still cross a cane that leans by 0.05.
        for (double y = 0.75; y < tall; y += 0.42) m.streak({x - 0.1, y, z}, {x + 0.1, y, z}, 0.02, {leaf, 0});
        for (int k = 0; k < 3; k++)
            m.puff(leaf, {x + 0.16 * (k - 1), tall - 0.28 * k, z + 0.06 * k}, {0.17, 0.1, 0.15});
    }
}
void monstera(Model& m) {
    pot(m, 0.27, 0.42, {cloth, 1, Finish::satin});
    for (int i = 0; i < 8; i++) {
        const double a = i * 45 + 12, high = 0.85 + 0.55 * chance(i, 8), out = 0.34 + 0.14 * chance(i, 9);
        const Vec3 at{out * cosine(a), high, out * sine(a)};
        m.part().limb({0, 0.45, 0}, at, 0.018, 0.018, {leaf, 1});
        // Flat and thick leaves take turns, as do the two shades of green.
        m.part().ball(at, {0.2, 0.05 + 0.1 * (i % 2), 0.2},
                      {leaf, static_cast<std::uint8_t>(1 + i % 2), Finish::satin});
    }
}
void sunflowers(Model& m) {
    for (int i = 0; i < 5; i++) {
        const double x = i * 0.5 - 1.0, tall = 1.15 + 0.4 * chance(i, 7);
        m.part().limb({x, 0, 0}, {x, tall, 0}, 0.025, 0.025, {leaf, 1});
        m.puff(leaf, {x, 0.45, 0}, {0.16, 0.12, 0.14});
        m.part().ball({x, tall, 0.03}, {0.19, 0.19, 0.06}, {gold, 2, Finish::satin});
        // The dark heart has to lie further forward than the petals, which end at z 0.09; it ends
        // at 0.13.
        m.part().ball({x, tall, 0.08}, {0.09, 0.09, 0.05}, {earth, 0});
    }
}

}  // namespace

// A size without width means no body: such plants may touch walls and take no room on the floor
// plan. The trees give the size of their tub, not of the crown, which spreads much wider.
std::vector<Thing> plants() {
    return {outdoor("planter"),
            {"topiary", topiary, {0.6, 1.6, 0.6}},
            {"palm", palm, {0.5, 1.9, 0.5}},
            {"ledge-leaf", ledge_bush<leaf>, {0, 0.5, 0}, 0, 0, Thing::front},
            {"ledge-rose", ledge_bush<sakura>, {0, 0.7, 0}, 0, 0, Thing::front},
            {"rail-leaf", rail_bush<leaf>, {0, 1.2, 0}, 0, 0, Thing::front},
            {"rail-rose", rail_bush<sakura>, {0, 1.2, 0}, 0, 0, Thing::front},
            {"potted-sakura", potted_sakura, {0.9, 2.3, 0.9}},
            {"atrium-sakura", atrium_sakura, {1.7, 3.4, 1.7}},
            {"cabbages", cabbages, {0, 0.3, 0}},
            {"tomatoes", tomatoes, {0, 0.9, 0}},
            {"fern", fern, {0.6, 1.0, 0.6}},
            {"bamboo", bamboo, {1.5, 2.4, 0.5}},
            {"monstera", monstera, {0.6, 1.4, 0.6}},
            {"sunflowers", sunflowers, {}}};
}

}  // namespace art::rooms
