// What stands and hangs in rooms, from solids.
#include "art/rooms/pieces.h"

namespace art::rooms {
namespace {

using place::Model;

constexpr Material wood{earth, 1, Finish::satin}, dark_wood{earth, 0}, iron{night, 0}, slate{night, 2},
    steel{stone, 1, Finish::satin}, white{cloth, 2}, brass{gold, 1, Finish::satin}, teal{neon, 1, Finish::satin},
    rose{sakura, 1}, red{ember, 1}, paper{gold, 2, Finish::glow}, neon_light{neon, 1, Finish::glow}, clay{earth, 2},
    soil{earth, 0}, purple{violet, 1};

void pot(Model& m, double r, double h, Material glaze) {
    m.part().limb({0, r * 0.7, 0}, {0, h - 0.04, 0}, r * 0.8, r, glaze, 0.02);
    m.part().ball({0, h + r * 0.35, 0}, {r * 0.98, 0.08, r * 0.98}, soil);
}
void topiary(Model& m) {
    m.part().box({0, 0.24, 0}, {0.27, 0.24, 0.27}, white, 0.03).seams({0, 0.24, 0}, {0.27, 0.24, 0.27}, 2, {cloth, 0});
    m.part().box({0, 0.48, 0}, {0.30, 0.03, 0.30}, {cloth, 2, Finish::satin});
    m.part().limb({0, 0.45, 0}, {0, 0.9, 0}, 0.05, 0.045, dark_wood);
    m.puff(leaf, {0, 1.22, 0}, {0.42, 0.42, 0.42});
}
void palm(Model& m) {
    pot(m, 0.25, 0.4, teal);
    for (int i = 0; i < 9; i++) {
        const double a = i * 40 + 10, tall = 0.9 + 0.5 * chance(i, 4), out = 0.35 + 0.2 * chance(i, 5);
        const Vec3 top{out * cosine(a), 0.5 + tall, out * sine(a)},
            tip{out * 2.1 * cosine(a), 0.25 + tall, out * 2.1 * sine(a)};
        const Material green{leaf, static_cast<std::uint8_t>(1 + i % 2), Finish::satin};
        m.part().limb({0, 0.5, 0}, top, 0.025, 0.06, green, 0.02).limb(top, tip, 0.06, 0.015, green, 0.03);
    }
}
void sofa(Model& m) {
    m.part().box({0, 0.10, 0}, {0.95, 0.06, 0.32}, dark_wood);
    for (const int x : {-1, 1}) m.part().box({x * 0.41, 0.30, 0.06}, {0.40, 0.15, 0.34}, rose, 0.07);
    for (const int x : {-1, 1})
        m.part().box({x * 0.41, 0.62, -0.26}, {0.40, 0.28, 0.12}, {sakura, 1, Finish::satin}, 0.08);
    for (const int x : {-1, 1}) m.part().box({x * 0.93, 0.38, 0.0}, {0.12, 0.25, 0.38}, {sakura, 1}, 0.08);
    m.part().box({-0.55, 0.55, -0.02}, {0.17, 0.15, 0.07}, {gold, 1, Finish::satin}, 0.05);
}
void armchair(Model& m) {
    m.part().box({0, 0.10, 0}, {0.42, 0.06, 0.32}, dark_wood);
    m.part().box({0, 0.30, 0.06}, {0.34, 0.15, 0.34}, teal, 0.07);
    m.part().box({0, 0.62, -0.26}, {0.36, 0.28, 0.12}, {neon, 1}, 0.09);
    for (const int x : {-1, 1}) m.part().box({x * 0.42, 0.38, 0.0}, {0.11, 0.23, 0.36}, {neon, 1}, 0.08);
}
void cup(Model& m, Vec3 at, Material m1) { m.part().limb(at, at + Vec3{0, 0.07, 0}, 0.05, 0.06, m1); }
void coffee_table(Model& m) {
    m.part().limb({0, 0.05, 0}, {0, 0.36, 0}, 0.05, 0.05, iron);
    m.part().ball({0, 0.03, 0}, {0.22, 0.04, 0.22}, iron);
    m.part().ball({0, 0.42, 0}, {0.46, 0.045, 0.46}, wood);
    cup(m, {0.16, 0.46, 0.1}, white), cup(m, {-0.15, 0.46, -0.05}, white);
    m.part().box({-0.02, 0.47, 0.2}, {0.13, 0.015, 0.09}, {sakura, 2}, 0);
}
void lunch_table(Model& m) {
    for (const int x : {-1, 1}) m.part().box({x * 0.62, 0.33, 0}, {0.05, 0.33, 0.22}, dark_wood);
    m.part().box({0, 0.70, 0}, {0.85, 0.04, 0.40}, {earth, 2, Finish::satin}, 0.03);
    for (const int x : {-1, 1}) {  // a bowl of noodles each
        m.part().box({x * 0.42, 0.755, 0.05}, {0.24, 0.015, 0.19}, x < 0 ? red : teal, 0);
        m.part().ball({x * 0.42, 0.80, 0.05}, {0.13, 0.08, 0.13}, white);
        m.part().ball({x * 0.42, 0.86, 0.05}, {0.11, 0.03, 0.11}, {gold, 2});
        m.part().ball({x * 0.42 + 0.04, 0.89, 0.08}, {0.04, 0.02, 0.04}, {x < 0 ? leaf : ember, 1});
    }
    m.part().limb({0, 0.74, -0.12}, {0, 0.90, -0.12}, 0.045, 0.03, red);
}
void stool(Model& m) {
    for (const int x : {-1, 1}) m.part().limb({x * 0.12, 0.03, 0.08}, {x * 0.07, 0.42, 0}, 0.025, 0.025, iron);
    m.part().limb({0, 0.03, -0.12}, {0, 0.42, -0.03}, 0.025, 0.025, iron);
    m.part().ball({0, 0.46, 0}, {0.22, 0.07, 0.22}, {sakura, 1, Finish::satin});
}
// Hung so high that its cable leaves the picture; `y` of a hanging thing is where its lower end is.
void paper_moon(Model& m) {
    m.part().box({0, 2.9, 0}, {0.013, 2.4, 0.013}, slate, 0);
    m.part().ball({0, 0.30, 0}, {0.36, 0.30, 0.36}, paper);
    m.part().ball({0, 0.60, 0}, {0.12, 0.035, 0.12}, dark_wood),
        m.part().ball({0, 0.0, 0}, {0.12, 0.035, 0.12}, dark_wood);
}
void pendant(Model& m) {
    m.part().box({0, 2.9, 0}, {0.013, 2.5, 0.013}, slate, 0);
    m.part().drum({0, 0.10, 0}, {0, 0.4, 0}, 0.30, 0.07, teal), m.part().ball({0, 0.08, 0}, {0.24, 0.07, 0.24}, paper);
}
// Many paper lamps on one ring of cables.
void lamp_cloud(Model& m) {
    constexpr double lamps[8][4] = {{-1.55, 1.7, -0.3, 0.20}, {-1.05, 0.95, 0.2, 0.27}, {-0.5, 1.55, -0.2, 0.23},
                                    {-0.1, 0.45, 0.1, 0.36},  {0.42, 1.25, 0.3, 0.2},   {0.85, 0.8, -0.2, 0.28},
                                    {1.25, 1.75, 0.1, 0.24},  {1.65, 1.15, -0.1, 0.18}};
    for (const auto& [x, y, z, r] : lamps) {
        m.part().limb({x, y + r, z}, {x, 6, z}, 0.012, 0.012, slate);
        m.part().ball({x, y, z}, {r, r * 0.86, r}, r < 0.21 ? Material{sakura, 2, Finish::glow} : paper);
        m.part().ball({x, y + r * 0.86, z}, {r * 0.35, 0.03, r * 0.35}, dark_wood),
            m.part().ball({x, y - r * 0.86, z}, {r * 0.3, 0.03, r * 0.3}, dark_wood);
    }
}
// Grow on top of a wall, a little more than half a metre apart.
template <Ramp ramp>
void ledge_bush(Model& m) {
    m.puff(ramp, {0, 0.2, 0}, {0.4, 0.26, 0.3});
    if (ramp == sakura) m.puff(ramp, {0.1, 0.46, 0}, {0.3, 0.2, 0.24});
}
void banner(Model& m) {  // hangs from far above
    for (const int x : {-1, 1}) m.part().box({x * 0.4, 5.4, 0}, {0.012, 2.6, 0.012}, slate, 0);
    m.part().box({0, 2.8, 0}, {0.52, 0.05, 0.05}, brass, 0.02);
    m.part().box({0, 1.45, 0}, {0.46, 1.32, 0.02}, {sakura, 0, Finish::satin}, 0);
    m.part().box({0, 0.25, 0.02}, {0.46, 0.05, 0.01}, brass, 0);
    m.part().ball({0, 1.7, 0.02}, {0.34, 0.34, 0.03}, {night, 0});
    for (int i = 0; i < 5; i++)
        m.part().ball({0.17 * cosine(i * 72 + 90), 1.7 + 0.17 * sine(i * 72 + 90), 0.06}, {0.1, 0.1, 0.02},
                      {sakura, 2, Finish::satin});
}
void cable_bridge(Model& m) {  // hangs over the racks
    for (const int x : {-1, 1}) m.part().box({x * 1.8, 2.6, 0}, {0.02, 2.4, 0.02}, slate, 0);
    m.part().box({0, 0.2, 0}, {2.0, 0.05, 0.3}, {night, 2}, 0);
    constexpr Ramp cables[4] = {neon, violet, sakura, neon};
    for (int i = 0; i < 4; i++)
        m.part().limb({-2, 0.3, i * 0.13 - 0.2}, {2, 0.3, i * 0.13 - 0.2}, 0.055, 0.055, {cables[i], 0, Finish::satin});
    for (int i = 0; i < 5; i++) {  // some lead down to the racks, with a light at their end
        const double x = i * 0.8 - 1.6, low = -0.2 - 0.7 * chance(i, 12);
        m.part().limb({x, 0.2, 0.32}, {x, low, 0.32}, 0.03, 0.03, {cables[i % 4], 0, Finish::satin}),
            m.part().ball({x, low, 0.32}, {0.07, 0.07, 0.07}, {cables[i % 4], 2, Finish::glow});
    }
    for (int i = 0; i < 7; i++) m.part().box({i * 0.5 - 1.5, 0.2, 0.31}, {0.04, 0.025, 0.01}, neon_light, 0);
}
void starfield(Model& m) {
    for (int i = 0; i < 34; i++) {
        const double r = i % 7 ? 0.035 : 0.065;
        m.part().ball({11 * chance(i, 1) - 5.5, 4.5 * chance(i, 2), 0}, {r, r, r},
                      {i % 5 ? cloth : gold, 2, Finish::glow});
    }
}
void counter_food(Model& m) {
    constexpr Ramp fruit[3] = {ember, gold, leaf};
    for (int i = 0; i < 3; i++) {
        m.part().box({i * 0.62 - 0.62, 0.03, 0}, {0.27, 0.03, 0.2}, white, 0.01);
        for (int k = 0; k < 5; k++)
            m.part().ball({i * 0.62 - 0.78 + k % 3 * 0.15, 0.11 + k / 3 * 0.07, 0.07 - k / 3 * 0.12},
                          {0.085, 0.08, 0.085}, {fruit[i], 1, Finish::satin});
    }
}
void cake_bell(Model& m) {
    m.part().limb({0, 0.02, 0}, {0, 0.10, 0}, 0.10, 0.04, brass),
        m.part().ball({0, 0.13, 0}, {0.26, 0.03, 0.26}, brass);
    m.part().limb({0, 0.16, 0}, {0, 0.24, 0}, 0.16, 0.16, rose), m.part().ball({0, 0.36, 0}, {0.17, 0.05, 0.17}, white);
    for (int i = 0; i < 5; i++)
        m.part().ball({0.11 * cosine(i * 72), 0.42, 0.11 * sine(i * 72)}, {0.035, 0.035, 0.035}, red);
}
void kettle(Model& m) {
    m.part().box({0, 0.05, 0}, {0.22, 0.05, 0.2}, iron, 0.01);
    m.part().limb({0, 0.2, 0}, {0, 0.34, 0}, 0.19, 0.15, steel, 0.02).ball({0, 0.52, 0}, {0.04, 0.04, 0.04}, iron);
    m.part().limb({0.18, 0.25, 0.04}, {0.32, 0.42, 0.06}, 0.035, 0.02, steel);
}
void flowers(Model& m) {
    m.part().limb({0, 0.06, 0}, {0, 0.16, 0}, 0.07, 0.05, teal);
    for (int i = 0; i < 6; i++)
        m.part().ball({0.11 * cosine(i * 60), 0.32 + 0.05 * (i % 2), 0.09 * sine(i * 60)}, {0.075, 0.065, 0.075},
                      {i % 3 ? sakura : gold, 2, Finish::satin});
}
void screen(Model& m) {
    m.part().box({0, 0.03, 0}, {0.12, 0.03, 0.08}, iron), m.part().box({0, 0.12, -0.02}, {0.03, 0.1, 0.02}, iron);
    m.part()
        .box({0, 0.32, 0}, {0.28, 0.18, 0.03}, slate, 0.02)
        .box({0, 0.32, 0.03}, {0.24, 0.14, 0.01}, {neon, 0, Finish::glow}, 0);
}
// One round robot waits behind the desk, another sweeps.
void host(Model& m) {
    m.part().limb({0, 0.3, 0}, {0, 0.75, 0}, 0.22, 0.26, {cloth, 1, Finish::satin}, 0.03);
    m.part().box({0, 0.86, 0.24}, {0.09, 0.035, 0.03}, red, 0.02);
    m.part().box({0, 1.28, 0}, {0.34, 0.26, 0.27}, {cloth, 1, Finish::satin}, 0.12);
    m.part().box({0, 1.28, 0.25}, {0.27, 0.18, 0.035}, iron, 0.03);
    for (const int x : {-1, 1}) {
        m.part().box({x * 0.12, 1.30, 0.295}, {0.032, 0.065, 0.01}, {neon, 2, Finish::glow}, 0);
        m.part().ball({x * 0.36, 1.28, 0}, {0.07, 0.11, 0.11}, {sakura, 1, Finish::satin});
        m.part().limb({x * 0.27, 0.85, 0}, {x * 0.40, 0.62, 0.12}, 0.055, 0.07, {cloth, 1, Finish::satin});
    }
    m.part().limb({0, 1.52, 0}, {0, 1.70, 0}, 0.018, 0.018, iron),
        m.part().ball({0, 1.73, 0}, {0.06, 0.06, 0.06}, {gold, 2, Finish::glow});
}
void sweeper(Model& m) {
    m.part().limb({0, 0.13, 0}, {0, 0.17, 0}, 0.27, 0.25, {cloth, 1, Finish::satin});
    m.part().box({0, 0.2, 0.24}, {0.13, 0.05, 0.04}, iron, 0.02);
    for (const int x : {-1, 1}) m.part().box({x * 0.06, 0.2, 0.285}, {0.022, 0.03, 0.01}, {neon, 2, Finish::glow}, 0);
    m.part().ball({0, 0.43, 0}, {0.05, 0.05, 0.05}, {sakura, 2, Finish::glow});
}
void telescope(Model& m) {
    for (int i = 0; i < 3; i++)
        m.part().limb({0.62 * cosine(i * 120 + 30), 0.03, 0.62 * sine(i * 120 + 30)}, {0, 1.25, 0}, 0.055, 0.075, wood);
    m.part().ball({0, 1.36, 0}, {0.19, 0.17, 0.19}, brass);
    m.part()
        .limb({-0.75, 1.05, 0.2}, {0.3, 1.72, -0.1}, 0.13, 0.17, {violet, 2, Finish::satin})
        .limb({0.3, 1.72, -0.1}, {1.12, 2.25, -0.33}, 0.23, 0.25, {violet, 2, Finish::satin});
    m.part().limb({0.26, 1.70, -0.1}, {0.33, 1.745, -0.12}, 0.265, 0.265, brass),
        m.part().limb({1.1, 2.24, -0.33}, {1.17, 2.285, -0.35}, 0.29, 0.29, brass);
    m.part().limb({-0.95, 0.93, 0.25}, {-0.75, 1.05, 0.2}, 0.075, 0.075, iron);
}
template <int kind>
void planet(Model& m) {
    constexpr Ramp ramps[4] = {gold, neon, sakura, violet};
    constexpr double sizes[4] = {0.62, 0.3, 0.36, 0.46};
    const double r = sizes[kind];
    m.part().box({0, 2 * r + 2.2, 0}, {0.013, 2.2, 0.013}, brass, 0);
    m.part().ball(
        {0, r, 0}, {r, r, r},
        {ramps[kind], static_cast<std::uint8_t>(kind == 0 ? 2 : 1), kind == 0 ? Finish::glow : Finish::satin});
    if (kind != 0)
        for (const double y : {0.65, 1.2})
            m.streak({-r, r * y, r * 0.9}, {r, r * y + 0.04, r * 0.9}, r * 0.13, {ramps[kind], 2});
    if (kind == 3)
        for (int i = 0; i < 20; i++)
            m.part().limb({0.78 * cosine(i * 18), r + 0.16 * cosine(i * 18), 0.78 * sine(i * 18)},
                          {0.78 * cosine(i * 18 + 18), r + 0.16 * cosine(i * 18 + 18), 0.78 * sine(i * 18 + 18)}, 0.045,
                          0.045, brass);
}
void books(Model& m) {
    constexpr Ramp covers[4] = {ember, neon, gold, violet};
    for (int i = 0; i < 5; i++)
        m.part().box({0.03 * (i % 2), 0.04 + i * 0.08, 0}, {0.20 - 0.02 * (i % 3), 0.035, 0.15}, {covers[i % 4], 1},
                     0.01);
}
void terminal(Model& m) {
    m.part().box({0, 0.45, 0}, {0.42, 0.45, 0.22}, slate, 0.02),
        m.part().box({0, 0.93, 0.08}, {0.46, 0.035, 0.32}, steel, 0.02);
    m.part()
        .box({0, 1.25, -0.08}, {0.38, 0.26, 0.05}, slate, 0.03)
        .box({0, 1.25, -0.03}, {0.33, 0.21, 0.01}, {neon, 0, Finish::glow}, 0);
    for (int i = 0; i < 4; i++)
        m.part().box({-0.08 + 0.05 * (i % 2), 1.38 - i * 0.09, -0.015}, {0.2 - 0.05 * (i % 2), 0.018, 0.01}, neon_light,
                     0);
    m.part().box({0, 0.975, 0.18}, {0.3, 0.012, 0.09}, iron, 0);
}
void garland(Model& m) {  // of lamps, four metres from end to end
    const auto sag = [](int i) { return Vec3{-2 + i * 0.5, 0.15 + 0.5 * (i - 4) * (i - 4) / 16.0, 0}; };
    constexpr Ramp colours[3] = {gold, sakura, neon};
    for (int i = 0; i < 8; i++) m.part().limb(sag(i), sag(i + 1), 0.014, 0.014, slate);
    for (int i = 1; i < 8; i++)
        m.part().ball(sag(i) - Vec3{0, 0.12, 0}, {0.095, 0.11, 0.095}, {colours[i % 3], 2, Finish::glow});
}
void lamp_post(Model& m) {
    m.part().limb({0, 0, 0}, {0, 4.4, 0}, 0.055, 0.04, dark_wood).ball({0, 4.45, 0}, {0.07, 0.07, 0.07}, brass);
}
// Rooms are seen from all sides, so these trees are as deep as they are wide.
void crown(Model& m, double low, double reach, double size) {
    const Material bark{earth, 1};
    m.part().limb({0, 0.2, 0}, {0, low, 0}, size * 0.24, size * 0.16, bark, 0.05);
    for (int i = 0; i < 5; i++) {
        const Vec3 at{reach * cosine(i * 72 + 20), low + reach * (0.75 + 0.2 * (i % 2)), reach * sine(i * 72 + 20)};
        m.limb({0, low, 0}, mix(Vec3{0, low, 0}, at, 0.8), size * 0.13, size * 0.06, bark, 0.05);
        m.puff(sakura, at, {size, size * 0.64, size});
    }
    m.puff(sakura, {-0.1, low + reach * 1.55, 0}, {size * 1.05, size * 0.7, size * 1.05});
}
void potted_sakura(Model& m) {
    crown(m, 1.0, 0.46, 0.42);
    m.part().box({0, 0.2, 0}, {0.42, 0.2, 0.42}, wood, 0.03).seams({0, 0.2, 0}, {0.42, 0.2, 0.42}, 3, dark_wood);
    m.part().box({0, 0.41, 0}, {0.46, 0.03, 0.46}, {earth, 2, Finish::satin}),
        m.part().box({0, 0.43, 0}, {0.36, 0.03, 0.36}, soil);
}
void atrium_sakura(Model& m) {
    crown(m, 1.45, 0.85, 0.66);
    m.part().drum({0, 0, 0}, {0, 0.42, 0}, 0.82, 0.86, {cloth, 1, Finish::satin}),
        m.part().drum({0, 0.42, 0}, {0, 0.5, 0}, 0.92, 0.92, white),
        m.part().drum({0, 0.45, 0}, {0, 0.52, 0}, 0.8, 0.8, soil);
    for (int i = 0; i < 9; i++)
        m.puff(i % 3 ? leaf : sakura, {0.6 * cosine(i * 40), 0.55, 0.6 * sine(i * 40)}, {0.17, 0.12, 0.15});
}
void cabbages(Model& m) {
    for (int i = 0; i < 5; i++) m.puff(leaf, {i * 0.52 - 1.04, 0.1, 0.05 * (i % 2)}, {0.22, 0.16, 0.2});
}
void tomatoes(Model& m) {
    for (int i = 0; i < 4; i++) {
        m.part().limb({i * 0.6 - 0.9, 0, 0}, {i * 0.6 - 0.9, 0.9, 0}, 0.02, 0.02, wood);
        m.puff(leaf, {i * 0.6 - 0.9, 0.5, 0}, {0.2, 0.36, 0.18});
        for (int k = 0; k < 3; k++)
            m.part().ball({i * 0.6 - 1.0 + 0.1 * k, 0.32 + 0.17 * k, 0.2}, {0.06, 0.06, 0.06},
                          {ember, 1, Finish::satin});
    }
}
void moon(Model& m) {
    m.part().ball({0, 0, 0}, {0.9, 0.9, 0.9}, {cloth, 2, Finish::glow});
    m.solids.paint();
    for (const auto& [x, y, r] :
         {std::array{-0.35, 0.3, 0.2}, {0.3, -0.1, 0.28}, {-0.2, -0.45, 0.15}, {0.35, 0.5, 0.1}})
        m.ball({x, y, 0.8}, {r, r, 0.6}, {cloth, 1, Finish::glow});
    m.solids.join();
}

// What also stands on the meadow.
Thing outdoor(const char* name) {
    const place::Thing& thing = place::thing(name);
    return {name, thing.build, {2 * thing.body.half_x, thing.body.height, 2 * thing.body.half_z}};
}

}  // namespace

const std::vector<Thing>& things() {
    static const std::vector<Thing> all = {outdoor("bench"),
                                           outdoor("bench-cat"),
                                           outdoor("planter"),
                                           {"topiary", topiary, {0.6, 1.6, 0.6}},
                                           {"palm", palm, {0.5, 1.9, 0.5}},
                                           {"sofa", sofa, {2.1, 0.9, 0.8}},
                                           {"armchair", armchair, {1.0, 0.9, 0.8}},
                                           {"coffee-table", coffee_table, {0.9, 0.5, 0.9}},
                                           {"lunch-table", lunch_table, {1.7, 0.9, 0.8}},
                                           {"stool", stool, {0.4, 0.5, 0.4}},
                                           {"paper-moon", paper_moon, {0, 0.6, 0}, 0.8, 0.3, true},
                                           {"pendant", pendant, {0, 0.4, 0}, 0.55, 0.1, true},
                                           {"lamp-cloud", lamp_cloud, {0, 2.4, 0}, 0, 0, true},
                                           {"ledge-leaf", ledge_bush<leaf>, {0, 0.5, 0}, 0, 0, true},
                                           {"ledge-rose", ledge_bush<sakura>, {0, 0.7, 0}, 0, 0, true},
                                           {"banner", banner, {0, 2.9, 0}, 0, 0, true},
                                           {"starfield", starfield, {0, 4.5, 0}, 0, 0, true},
                                           {"cable-bridge", cable_bridge, {0, 0.4, 0}},
                                           {"food", counter_food, {0, 0.2, 0}},
                                           {"cake", cake_bell, {0, 0.45, 0}},
                                           {"kettle", kettle, {0, 0.55, 0}},
                                           {"flowers", flowers, {0, 0.4, 0}},
                                           {"screen", screen, {0, 0.5, 0}},
                                           {"host", host, {0.7, 1.75, 0.6}},
                                           {"sweeper", sweeper, {0.55, 0.45, 0.55}},
                                           {"telescope", telescope, {1.3, 2.4, 1.3}},
                                           {"sun", planet<0>, {0, 1.2, 0}, 1.1, 0.62, true},
                                           {"sea-planet", planet<1>, {0, 0.6, 0}},
                                           {"rose-planet", planet<2>, {0, 0.7, 0}},
                                           {"ring-planet", planet<3>, {0, 0.9, 0}},
                                           {"books", books, {0.4, 0.4, 0.3}},
                                           {"terminal", terminal, {0.9, 1.5, 0.6}},
                                           {"garland", garland, {0, 0.7, 0}, 0, 0, true},
                                           {"lamp-post", lamp_post, {0.15, 4.5, 0.15}},
                                           {"potted-sakura", potted_sakura, {0.9, 2.3, 0.9}},
                                           {"atrium-sakura", atrium_sakura, {1.7, 3.4, 1.7}},
                                           {"cabbages", cabbages, {0, 0.3, 0}},
                                           {"tomatoes", tomatoes, {0, 0.9, 0}},
                                           {"moon", moon, {0, 1.8, 0}, 0, 0, true}};
    return all;
}

}  // namespace art::rooms
