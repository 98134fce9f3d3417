// The metal set: open helmet with a crest, cuirass, gauntlets, greaves.
#include "art/figures/wardrobe.h"

namespace art {
namespace {

const Material steel{cloth, 0, Finish::metal}, trim{gold, 1, Finish::satin}, red{ember, 1};

}  // namespace

void sew_metal_helmet(Tailor& t) {
    const Skeleton& b = t.b;
    const double r = b.build.head;
    t.part()
        .ball(b.head, {0, 1, -0.5}, {r * 1.19, r * 1.15, r * 1.17}, steel)
        .cut()
        .box(b.head, {0, -r * 0.72, r * 1.2}, {r * 0.76, r * 0.98, r}, 4, steel)
        .box(b.head, {0, -r * 1.5, 0}, {r * 2, r * 0.75, r * 2}, 0, steel)
        .paint()
        .box(b.head, {0, r, r}, {1.4, r, r}, 0, trim)
        .box(b.head, {0, r * 0.3, 0}, {30, 1.4, 30}, 0, trim);
    t.part()
        .limb(t.on_head(0, 70, 1.2), t.on_head(180, 50, 1.4), 2.2, 3.6, red, 2)
        .limb(t.on_head(180, 50, 1.4), t.on_head(180, -5, 1.5) + b.pose.sway, 3.6, 1.4, red, 2);
}

void sew_metal_cuirass(Tailor& t) {
    const Skeleton& b = t.b;
    const Material dark{cloth, 0};
    t.sleeves(red, 1.3, 3.6, 3.8);
    t.shirt(steel, 1.16)
        .paint()
        .box(b.chest, {0, 6.4, 0}, {20, 1.3, 20}, 0, trim)    // the rim of the collar
        .box(b.chest, {0, 0, 8}, {0.8, 6, 6}, 0, {cloth, 2})  // the ridge of the breastplate
        .ball(b.chest, {0, 2.6, 8}, {2.4, 2.6, 4}, {neon, 2, Finish::satin})
        .box(b.chest, {0, -4.6, 0}, {20, 0.8, 20}, 0, dark)
        .box(b.pelvis, {0, 2.5, 0}, {20, 1.3, 20}, 0, trim);
    for (int i : {0, 1}) {
        const Frame pad{b.shoulder[i], b.chest.axes * roll(side[i] * -20)};
        t.part_at(b.shoulder[i])
            .ball(pad, {side[i] * 1.5, 1.5, 0}, {6.2, 5, 6}, steel)
            .paint()
            .box(pad, {0, -2.3, 0}, {20, 1.3, 20}, 0, trim);
    }
    // Plates hang from the belt, over red cloth.
    t.skirt(red, 9.5, 8.8).paint().box(b.pelvis, {0, -5, 0}, {30, 1, 30}, 0, trim);
    for (const double way : {-38.0, 38.0, 142.0, 218.0}) {
        const Frame plate{b.pelvis.at, b.pelvis.axes * yaw(way) * pitch(-14)};
        t.part()
            .box(plate, {0, -1.6, 7.6}, {4, 4.2, 1.2}, 1.2, steel)
            .paint()
            .box(plate, {0, -5, 7}, {9, 1, 9}, 0, trim);
    }
}

void sew_metal_gauntlets(Tailor& t) {
    const Skeleton& b = t.b;
    for (int i : {0, 1})
        t.part_at(b.hand[i])
            .limb(mix(b.elbow[i], b.hand[i], 0.1), mix(b.elbow[i], b.hand[i], 0.7), 3.4, 4.6, steel)
            .ball(b.palm[i], {0, 1.5, 0}, {4.1, 4.8, 4.1}, steel)
            .paint()
            .limb(mix(b.elbow[i], b.hand[i], 0.1), mix(b.elbow[i], b.hand[i], 0.25), 6, 6, trim);
}

void sew_metal_greaves(Tailor& t) {
    const Skeleton& b = t.b;
    t.trousers({night, 2}, 1.5, 4.2, 3.8);
    for (int i : {0, 1})
        t.part_at(b.knee[i])
            .limb(mix(b.hip[i], b.knee[i], 0.85), b.ankle[i], 4.7, 4.3, steel)
            .ball(b.foot[i], {0, -0.4, 2.8}, {5, 4.1, 7.2}, steel)
            .paint()
            .ball({b.knee[i], b.foot[i].axes}, {0, 0, 3}, {2.4, 2.4, 4}, trim);
}

}  // namespace art
