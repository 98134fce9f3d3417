// Hair is one smooth cap with notches cut into its fringe; locks and tails are added to it. Every cut hides the cropped
// hair of the body. The cuts are drawn in one ramp and dyed from there.
#include "art/figures/wardrobe.h"

namespace art {
namespace {

const Material strand{hair_ramp, 1, Finish::silk};
const Material parting{hair_ramp, 0, Finish::silk};

// Players mostly see themselves from behind: partings run down the back of the head, wider toward their ends.
void partings(Tailor& t, double far, std::initializer_list<double> compass) {
    t.work.paint();
    for (const double c : compass)
        for (double height = 22; height > -30; height -= 13)
            t.work.limb(t.on_head(c, height + 13, far), t.on_head(c, height, far), 1.2, 1.6, parting);
    t.work.join();
}

void tie(Tailor& t, double compass, double height, double far) {
    t.part().ball({t.on_head(compass, height, far), t.b.head.axes}, {}, {3.4, 3.4, 3.4}, {ember, 2});
}

}  // namespace

void sew_hair_short(Tailor& t) {
    t.hair_cap(strand, 1.13, 0.16, -0.05, {{-62, 34, 3.4}, {-30, 24, 3}, {4, 36, 3.8}, {40, 26, 3.2}, {66, 34, 3}});
    t.side_locks(strand, 96, -14, 3.4, 1.6);
    for (int k = 0; k < 3; k++)  // tufts on the crown
        t.work.limb(t.on_head(150 + k * 40, 62, 1), t.on_head(160 + k * 30, 60 - k * 6, 1.36), 4, 0.8, strand, 2);
    for (const double compass : {135.0, 165.0, 195.0, 225.0})  // and on the nape
        t.work.limb(t.on_head(compass, 0, 1), t.on_head(compass + 6, -36, 1.22), 4, 0.8, strand, 1);
    partings(t, 1.16, {150, 180, 212});
}

void sew_hair_bob(Tailor& t) {
    t.hair_cap(strand, 1.16, 0.16, 0.1, {{-60, 30, 3}, {-30, 33, 3.4}, {2, 33, 3.4}, {34, 33, 3.4}});
    t.side_locks(strand, 88, -42, 4.6, 2.6);
    t.work.ball(t.b.head, {0, -4, -5}, {13.4, 9, 8.6}, strand, 3);
    partings(t, 1.2, {142, 168, 196, 220});
}

void sew_hair_ponytail(Tailor& t) {
    const Vec3 knot = t.on_head(180, 34, 1.5);
    t.hair_cap(strand, 1.13, 0.13, 0.1, {{-56, 33, 3.4}, {-20, 31, 3.4}, {14, 40, 4}, {50, 31, 3.4}});
    t.side_locks(strand, 99, -38, 3.4, 1.4);
    partings(t, 1.15, {136, 224});
    t.part()
        .limb(t.on_head(180, 40), knot, 3, 4.4, strand)
        .limb(knot, t.on_head(180, -24, 1.75) + t.b.pose.sway, 4.6, 1.3, strand);
    tie(t, 180, 36, 1.3);
}

void sew_hair_buns(Tailor& t) {
    t.hair_cap(strand, 1.13, 0.13, 0.1, {{-55, 31, 3.2}, {-25, 27, 3.2}, {25, 27, 3.2}, {55, 31, 3.2}});
    t.side_locks(strand, 94, -38, 3.4, 1.4);
    partings(t, 1.15, {180});
    for (int i : {0, 1}) {
        t.part().ball({t.on_head(side[i] * 112, 50, 1.38), t.b.head.axes}, {}, {5.2, 5.2, 5.2}, strand);
        t.work.paint().ball({t.on_head(side[i] * 112, 50, 1.1), t.b.head.axes}, {}, {4.4, 2.4, 4.4}, {ember, 2});
    }
}

void sew_hair_curls(Tailor& t) {  // a cloud
    t.hair_cap(strand, 1.16, 0.24, 0.05, {});
    for (int k = 0; k < 12; k++) {
        const double compass = k * 137.5, height = 12 + k % 4 * 19;
        if (cosine(compass) > 0.55 && height < 36) continue;  // the face stays free
        t.work.ball({t.on_head(compass, height, 1.08), t.b.head.axes}, {}, {5.2, 5, 5.2}, strand, 2);
    }
}

void sew_hair_long(Tailor& t) {
    t.hair_cap(strand, 1.14, 0.13, 0.1, {{-48, 36, 3.6}, {-6, 40, 4}, {36, 32, 3.4}, {62, 30, 3}});
    t.side_locks(strand, 98, -50, 3.8, 1.6);
    partings(t, 1.17, {146, 180, 214});
    const Vec3 half = t.b.pose.sway * 0.5;
    t.part().ball(t.b.head, {0, -6, -6}, {12, 11, 7.6}, strand, 3);
    for (const double x : {-6.0, -2.0, 2.0, 6.0}) {  // four locks, the outer ones shorter
        const Vec3 nape = t.b.head({x, -9, -9}),
                   tip = t.b.chest({x * 1.2, -5 + std::fabs(x) * 0.35, -10}) + t.b.pose.sway;
        t.work.limb(nape, mix(nape, tip, 0.5) + half, 4, 3.6, strand, 1.5)
            .limb(mix(nape, tip, 0.5) + half, tip, 3.6, 1, strand, 1.5);
    }
    t.work.paint();
    for (const double x : {-4.2, 0.0, 4.2}) {  // and what parts them
        const Vec3 nape = t.b.head({x, -4, -13.4}), tip = t.b.chest({x * 1.2, -4, -13.6}) + t.b.pose.sway;
        t.work.limb(nape, mix(nape, tip, 0.5) + half, 1.3, 1.5, parting)
            .limb(mix(nape, tip, 0.5) + half, tip, 1.5, 1.7, parting);
    }
    t.work.join();
}

}  // namespace art
