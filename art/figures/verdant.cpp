// The green outfit that every newcomer gets: a short coat with leaf lapels over a light shirt.
#include "art/figures/wardrobe.h"

namespace art {
namespace {

const Material green{leaf, 1, Finish::satin}, edge{leaf, 3}, linen{cloth, 2}, sand{earth, 2}, hide{earth, 0},
    blossom{sakura, 2}, brass{gold, 1, Finish::satin};

}  // namespace

void sew_verdant_coat(Tailor& t) {
    const Skeleton& b = t.b;
    t.sleeves(green, 1.62, 3.6, 4.2);
    for (int i : {0, 1}) {  // turned-up cuffs
        const Vec3 from = mix(b.elbow[i], b.hand[i], 0.5), to = mix(b.elbow[i], b.hand[i], 0.66);
        t.part_at(b.hand[i]).limb(from, to, 4.5, 4.5, linen);
    }
    t.shirt(green, 1.08)
        .cut()
        .box(b.chest, {0, 2, 9}, {2.4, 9, 6}, 1, green)  // open in front
        .join()
        .paint()
        .box(b.chest, {0, 2, 8}, {3.8, 10, 7}, 0, edge);
    t.skirt(green, 9.5, 10.4)
        .cut()
        .box(b.pelvis, {0, -6, 12}, {2.6, 12, 11}, 0, green)
        .paint()
        .box(b.pelvis, {0, -5.2, 0}, {20, 1.1, 20}, 0, edge)
        .box(b.pelvis, {0, 3.4, 0}, {20, 1.2, 20}, 0, hide)
        .box(b.pelvis, {0, 3.4, 8}, {1.8, 1.5, 6}, 0, brass);
    for (int i : {0, 1}) {  // a leaf on each shoulder
        const Frame pad{b.shoulder[i], b.chest.axes * roll(side[i] * -28)};
        t.part_at(b.shoulder[i]).ball(pad, {side[i] * 1.6, 1.4, 0}, {5.2, 2.6, 4.6}, {leaf, 2});
    }
}

void sew_verdant_top(Tailor& t) {
    const Skeleton& b = t.b;
    t.shirt(linen, 0.99);
    t.sleeves(linen, 0.8, 3.3, 3.8);
    const Frame neck{b.neck, b.chest.axes};  // a neckerchief in the colour of the trees
    t.part()
        .limb(neck({-3.6, -0.4, 2.4}), neck({3.6, -0.4, 2.4}), 3.4, 3.4, blossom)
        .limb(neck({-3, -0.4, -2.6}), neck({3, -0.4, -2.6}), 3.4, 3.4, blossom)
        .limb(neck({0, -2, 5.4}), neck({0.6, -6.5, 6.4}), 2.4, 1.2, blossom);
}

void sew_verdant_trousers(Tailor& t) { t.trousers(sand, 1.75, 4.2, 3.7); }

void sew_verdant_boots(Tailor& t) { t.boots(hide, 0.45, {leaf, 1}); }

}  // namespace art
