// The green outfit that every newcomer gets: a short coat with leaf lapels over a light shirt.
#include "art/figures/wardrobe.h"

namespace art {
namespace {

const Material green{leaf, 1, Finish::satin}, dark_green{leaf, 1}, linen{cloth, 2}, hide{earth, 1}, brass{gold, 1, Finish::satin};

}  // namespace

void sew_verdant_coat(Tailor& t) {
    const Skeleton& b = t.b;
    t.sleeves(green, 1.62, 3.6, 4.3);
    for (int i : {0, 1}) {  // rolled cuffs
        const Vec3 cuff = mix(b.elbow[i], b.hand[i], 0.56);
        t.part_at(b.hand[i]).limb(cuff, mix(b.elbow[i], b.hand[i], 0.68), 4.4, 4.4, linen);
    }
    t.shirt(green, 1.08)
        .cut()
        .box(b.chest, {0, 2, 8}, {2.6, 9, 6}, 1, green)  // open in front
        .join()
        .paint()
        .box(b.chest, {0, 3, 8}, {4.6, 9, 7}, 0, {leaf, 2});
    t.skirt(green, 11, 10.5).cut().box(b.pelvis, {0, -6, 12}, {3.4, 12, 11}, 0, green).join();
    t.work.paint().box(b.pelvis, {0, 3.6, 0}, {20, 1.2, 20}, 0, hide).box(b.pelvis, {0, 3.6, 8}, {1.8, 1.4, 6}, 0, brass);
    for (int i : {0, 1}) {  // a leaf on each shoulder
        const Frame pad{b.shoulder[i], b.chest.axes * roll(side[i] * -28)};
        t.part_at(b.shoulder[i]).ball(pad, {side[i] * 1.6, 1.4, 0}, {5.4, 2.8, 4.8}, {leaf, 2});
    }
}

void sew_verdant_top(Tailor& t) {
    const Skeleton& b = t.b;
    t.shirt(linen, 0.99).paint().box(b.chest, {0, 7.5, 0}, {20, 1.3, 20}, 0, {sakura, 2});
    t.sleeves(linen, 0.8, 3.3, 3.8);
}

void sew_verdant_trousers(Tailor& t) { t.trousers(hide, 1.75, 4.3, 3.6); }

void sew_verdant_boots(Tailor& t) { t.boots({earth, 0}, 0.42, dark_green); }

}  // namespace art
