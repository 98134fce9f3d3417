// Things to wear and to drink, from the same solids and the same light as the world. Turned a little, so that they show
// two sides; what is hollow needs a dark inside, or clothes look like animals.
#include "art/core/fit.h"
#include "art/interface/icons.h"

namespace art {
namespace {

constexpr double side[2] = {-1, 1};
const Frame turned_a_little{{}, yaw(25)};
const Frame& o = turned_a_little;

const Material green{leaf, 2, Finish::satin}, hide{earth, 1}, steel{cloth, 0, Finish::metal},
    trim{gold, 1, Finish::satin}, red{ember, 1, Finish::satin}, white{cloth, 2}, dark{night, 2}, hollow{night, 0};

Sculpt leaf_cap() {
    Sculpt s;
    s.part().ball(o, {0, 1, 0}, {9.5, 10, 10.5}, green).cut().box(o, {0, -10, 0}, {20, 10, 20}, 0, green);
    s.part().cone(o, {0, 0, 0}, 3.4, 11, 10, 1, 0.5, hide);
    s.part().ball(o, {0, -0.5, 2}, {14, 1.6, 17}, green);
    s.part().ball({{}, o.axes * roll(-28) * pitch(-20)}, {8, 9, 0}, {2.8, 9, 1.5}, {ember, 2});
    return s;
}

Sculpt leaf_tunic() {
    Sculpt s;
    s.part()
        .ball(o, {0, 3, 0}, {9.5, 8, 7}, green, 3)
        .cone(o, {0, -9, 0}, 10, 7.6, 7, 0.8, 1, green, 3)
        .cut()
        .ball(o, {0, 12, 2}, {4.6, 6, 6}, green);
    s.part().ball(o, {0, 7.5, 0}, {4.8, 2, 5}, hollow);
    for (int i = 0; i < 8; i++)
        s.part().ball({o({0, -9, 0}), o.axes * yaw(i * 45 + 22.5) * pitch(-20)}, {0, -3, 6}, {3.8, 5.5, 1.8}, green);
    s.part().cone(o, {0, -7, 0}, 3, 9, 8.6, 0.85, 1, hide).paint().box(o, {0, -5.5, 8}, {2.2, 4, 6}, 0, trim);
    for (double way : side)
        for (int k : {1, 0})
            s.part().ball({o({way * (9.5 + k * 2), 7.0 - k * 3, 0}), o.axes * roll(way * (-36.0 - k * 20))}, {},
                          {5, 2.2, 4.8}, green);
    return s;
}

Sculpt leaf_boots() {
    Sculpt s;
    for (int i : {0, 1}) {
        const Frame f{o({side[i] * 6.5, 0, i * -3.0}), o.axes * yaw(side[i] * 8)};
        s.part()
            .ball(f, {0, 0, 3}, {5, 4.2, 8}, hide, 2)
            .limb(f({0, 0, 0}), f({0, 11, 0}), 4.4, 5, hide, 2)
            .paint()
            .box(f, {0, 11, 0}, {9, 2.4, 9}, 0, green)
            .box(f, {0, -4, 0}, {9, 1.2, 20}, 0, dark);
        s.part().ball({f({0, 11, 4}), f.axes * pitch(-25)}, {0, -2, 0}, {4, 5, 1.5}, green);
    }
    return s;
}

// Plates over the instep and a wide, open cuff: without them steel boots look like socks.
Sculpt steel_boots() {
    Sculpt s;
    for (int i : {0, 1}) {
        const Frame f{o({side[i] * 7, 0, i * -3.0}), o.axes * yaw(side[i] * 8)};
        s.part().limb(f({0, 0, 0}), f({0, 8, 0}), 4, 4, steel, 2).paint().box(f, {0, -4.4, 0}, {9, 1.2, 20}, 0, dark);
        for (int k : {2, 1, 0})
            s.part().ball({f({0, 0.5 - k * 1.1, 2.5 + k * 3.2}), f.axes * pitch(14)}, {},
                          {4.8 - k * 0.7, 3.6 - k * 0.5, 4.4}, steel);
        s.part().cone(f, {0, 7, 0}, 7, 4.4, 6.4, 0.95, 0.6, steel).paint().box(f, {0, 13.4, 0}, {9, 1.1, 9}, 0, trim);
        s.part().cone(f, {0, 12.6, 0}, 1.8, 4.8, 5.2, 0.95, 0.3, hollow);
    }
    return s;
}

Sculpt steel_helm() {
    const double r = 12.5;
    const Frame h{{}, o.axes * pitch(-22)};
    Sculpt s;
    s.part()
        .ball(h, {0, 1, -0.5}, {r * 1.1, r * 1.1, r * 1.1}, steel)
        .cut()
        .box(h, {0, -r * 0.72, r * 1.1}, {r * 0.74, r * 0.98, r}, 4, steel)
        .box(h, {0, -r * 1.5, 0}, {r * 2, r * 0.7, r * 2}, 0, steel)
        .paint()
        .box(h, {0, r, r}, {1.3, r, r}, 0, trim)
        .box(h, {0, r * 0.28, 0}, {30, 1.3, 30}, 0, trim);
    s.part().ball(h, {0, 0, -1.5}, {11, 10, 11}, hollow);
    s.part()
        .limb(h({0, 14, 5}), h({0, 16, -6}), 2.2, 3.6, red, 2)
        .limb(h({0, 16, -6}), h({0, 5, -17}), 3.6, 1.4, red, 2);
    return s;
}

Sculpt steel_plate() {
    Sculpt s;
    s.part()
        .ball(o, {0, 3, 0}, {10, 8.5, 7.5}, steel, 3)
        .cone(o, {0, -11, 0}, 10, 8.4, 7.4, 0.8, 1, steel, 3)
        .cut()
        .ball(o, {0, 12, 1}, {5, 5, 6}, steel)
        .join()
        .paint()
        .box(o, {0, -5, 0}, {20, 1.3, 20}, 0, trim)
        .box(o, {0, 3, 8}, {1, 7, 8}, 0, trim);
    s.part().ball(o, {0, 8, 0}, {5, 2, 5}, hollow);
    for (double way : side) {
        const Frame pad{o({way * 11, 6, 0}), o.axes * roll(way * -24)};
        s.part().ball(pad, {}, {5.8, 5, 6}, steel).paint().box(pad, {0, -3, 0}, {20, 1.3, 20}, 0, trim);
    }
    return s;
}

Sculpt steel_gauntlets() {
    Sculpt s;
    for (int i : {0, 1}) {
        const Frame f{o({side[i] * 7.5, i * 2.0, i * -3.0}), o.axes * roll(side[i] * -14)};
        for (int k = -1; k < 2; k++) s.part().limb(f({k * 2.6, 6, 1}), f({k * 2.8, 12, 2}), 1.8, 1.5, steel);
        s.part().limb(f({side[i] * -3.6, 2, 2}), f({side[i] * -6.4, 6.5, 3}), 1.8, 1.5, steel);
        s.part().ball(f, {0, 3.5, 1}, {4.6, 4.6, 3.4}, steel);
        s.part().cone(f, {0, -8, 0}, 9, 6, 3.8, 0.85, 0.6, steel).paint().box(f, {0, -7.6, 0}, {9, 1.2, 9}, 0, trim);
    }
    return s;
}

Sculpt leaf_trousers() {
    Sculpt s;
    for (int i : {0, 1})
        s.part()
            .limb(o({side[i] * 4, 6, 0}), o({side[i] * 6, -11, 0}), 4.8, 3.6, green, 2)
            .cut()
            .box(o, {side[i] * 6, -17, 0}, {9, 4, 9}, 0, green);
    s.part().ball(o, {0, 7, 0}, {8.6, 5.4, 6.2}, green, 2).cut().box(o, {0, 15, 0}, {20, 5, 20}, 0, green);
    s.part().cone(o, {0, 8, 0}, 2.8, 8.6, 8.2, 0.76, 0.6, hide).paint().box(o, {0, 9, 7}, {2, 4, 6}, 0, trim);
    s.part().cone(o, {0, 10.4, 0}, 1, 6.8, 6.8, 0.72, 0.2, hollow);
    return s;
}

void add_blade(Sculpt& s, const Frame& grip) {
    s.part().limb(grip({0, -5, 0}), grip({0, 3, 0}), 1.6, 1.6, {stone, 0}).ball(grip, {0, -6, 0}, {2, 2, 2}, trim);
    s.part().ball(grip, {0, 4, 0}, {5, 1.7, 2.8}, trim);
    s.part().limb(grip({0, 6, 0}), grip({0, 29, 0}), 2.4, 1.4, {neon, 2, Finish::metal});
}
Sculpt blade() {
    Sculpt s;
    add_blade(s, {{}, roll(-45)});
    return s;
}
Sculpt two_blades() {  // crossed
    Sculpt s;
    add_blade(s, {{-12, 0, 0}, roll(-45)});
    add_blade(s, {{12, 0, -5}, roll(45)});
    return s;
}

Sculpt light_sword() {
    const Frame grip{{}, roll(-45)};
    Sculpt s;
    s.part().limb(grip({0, -6, 0}), grip({0, 5, 0}), 2, 2, {stone, 2, Finish::metal});
    s.part().ball(grip, {0, -1, 0}, {2.6, 0.9, 2.6}, {night, 1}).ball(grip, {0, 2, 0}, {2.6, 0.9, 2.6}, {night, 1});
    s.part().limb(grip({0, 7, 0}), grip({0, 29, 0}), 2, 1.8, {sakura, 3, Finish::glow});
    s.part().limb(grip({0, 8, 3}), grip({0, 28, 3}), 0.8, 0.7, {cloth, 4, Finish::glow});
    return s;
}

Sculpt ray_pistol() {
    const Frame gun{{}, yaw(-20) * roll(-78)};
    Sculpt s;
    s.part().limb(gun({1, -1, 0}), gun({8, -4, 0}), 2.4, 2.7, hide);
    s.part().limb(gun({0, -5, 0}), gun({0, 5, 0}), 3.2, 4.4, white, 0);
    s.part()
        .limb(gun({0, 7, 0}), gun({0, 15, 0}), 2, 2, {violet, 2}, 0)
        .ball(gun, {0, 7.5, 0}, {5, 1.4, 5}, trim, 0)
        .ball(gun, {0, 11.5, 0}, {3.8, 1.3, 3.8}, trim, 0);
    s.part().ball(gun, {0, 17, 0}, {3, 3, 3}, {neon, 2, Finish::metal});
    return s;
}

Sculpt wings() {
    Sculpt s;
    for (double way : side)
        for (int k = 0; k < 4; k++) {
            const double angle = 38 + k * 26, length = 25 - k * 3.5;
            const Vec3 out{way * sine(angle), cosine(angle), 0};
            s.part().ball({{way * 1.2, 0, k * 0.6}, along(out, {0, 0, 1})}, {0, length / 2, 0}, {3.4, length / 2, 1.6},
                          white);
        }
    return s;
}

Sculpt saddle() {
    const Frame p{{}, pitch(-8) * yaw(84)};  // z: where the animal looks, -x: toward us
    const Material seat{earth, 2, Finish::satin}, flap{earth, 0, Finish::satin};
    Sculpt s;
    s.part().box(p, {0, 0, 0}, {7, 6, 14}, 3, red).paint().box(p, {0, -4.6, 0}, {20, 1.5, 20}, 0, trim);
    s.part()
        .ball(p, {-2, 6, 1}, {8, 3.4, 13}, seat, 4)
        .ball(p, {-1, 9, -11}, {7, 4.4, 2.8}, seat, 4)
        .ball(p, {-2, 9, 12}, {3, 4, 2.8}, seat, 4);
    s.part().ball(p, {-8, -4, 0}, {2.4, 10, 7.5}, flap);
    s.part();
    const Vec3 stirrup[4] = {p({-12, -1, 0}), p({-12, -10, -4}), p({-12, -10, 4}), p({-12, -1, 0})};
    for (int i = 0; i < 3; i++) s.limb(stirrup[i], stirrup[i + 1], 1.3, 1.3, trim, 0);
    return s;
}

Sculpt bottle(Ramp juice_colour, bool round) {
    const Material juice{juice_colour, 1, Finish::jelly};
    Sculpt s;
    if (round)
        s.part().ball(o, {}, {10, 9.5, 10}, juice);
    else
        s.part().cone(o, {0, -9, 0}, 17, 11, 3.5, 1, 2.5, juice);
    s.part().limb(o({0, 7, 0}), o({0, 12, 0}), 3.6, 3.6, white);
    s.part().cone(o, {0, 13, 0}, 5, 4, 4.6, 1, 1, {earth, 2});
    s.part().ball(o, {0, 8, 0}, {4.6, 1.5, 4.6}, trim);
    return s;
}
constexpr ItemModel potions[] = {{"hp_potion", [] { return bottle(ember, true); }},
                                 {"mana_potion", [] { return bottle(neon, false); }}};

Sculpt keepsake() {  // a pebble with light in a crack
    Sculpt s;
    s.part()
        .ball(o, {0, 0, 0}, {12, 9.5, 8}, {ember, 1, Finish::satin})
        .ball(o, {4, 3, 0}, {8, 7, 7}, {ember, 1, Finish::satin}, 4);
    s.paint().limb(o({-7, -4, 7}), o({-1, 1, 9}), 1.1, 1.5, {ember, 4, Finish::glow});
    s.limb(o({-1, 1, 9}), o({2, -2, 9}), 1.5, 1.2, {ember, 4, Finish::glow});
    s.limb(o({2, -2, 9}), o({8, 5, 7}), 1.2, 0.9, {ember, 4, Finish::glow}).join();
    return s;
}

constexpr ItemModel models[] = {{"leaf_cap", leaf_cap},
                                {"leaf_tunic", leaf_tunic},
                                {"leaf_trousers", leaf_trousers},
                                {"leaf_boots", leaf_boots},
                                {"steel_helm", steel_helm},
                                {"steel_plate", steel_plate},
                                {"steel_gauntlets", steel_gauntlets},
                                {"steel_boots", steel_boots},
                                {"blade", blade},
                                {"two_blades", two_blades},
                                {"light_sword", light_sword},
                                {"ray_pistol", ray_pistol},
                                {"wings", wings},
                                {"saddle", saddle},
                                {"keepsake", keepsake}};

}  // namespace

std::span<const ItemModel> item_models() { return models; }
std::span<const ItemModel> flasks() { return potions; }

Picture item(const ItemModel& item, const View& view, int size) {
    return coloured(fitted(item.model(), view, size, size));
}

}  // namespace art
