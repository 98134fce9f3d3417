// What people wear when nothing attacks them. Drawn in one colour each and dyed from there.
#include "art/figures/wardrobe.h"

namespace art {
namespace {

const Material white{cloth, 2}, wool{gold, 1};

}  // namespace

void sew_hoodie(Tailor& t) {
    const Skeleton& b = t.b;
    t.sleeves(wool, 1.85, 4, 4.5);
    t.part()
        .ball(b.chest, {0, 0.5, 0}, {b.build.shoulder, b.build.chest * 0.62, 6.8}, wool, 3)
        .cone(b.pelvis, {0, -3, 0}, 10, 8.8, 8.2, 0.88, 2.5, wool, 2)
        .paint()
        .box(b.pelvis, {0, -2.6, 0}, {20, 1.2, 20}, 0, {gold, 0})
        .box(b.chest, {0, -1.5, 0}, {20, 2, 20}, 0, white);
    t.part().ball(b.chest, {0, 6, -2}, {8.6, 3.6, 7.2}, wool);  // the hood lies on the shoulders
}

void sew_dress(Tailor& t) {
    const Skeleton& b = t.b;
    const Material fabric{sakura, 2};
    t.sleeves(white, 0.7, 4.2, 4.6);
    t.shirt(fabric, 1.02).paint().box(b.pelvis, {0, 4.5, 0}, {20, 1.4, 20}, 0, white);
    t.skirt(fabric, 15, 11.5).paint().box(b.pelvis, {0, -9.5, 0}, {30, 1.6, 30}, 0, white);
}

void sew_jacket(Tailor& t) {
    const Skeleton& b = t.b;
    const Material leather{ember, 1, Finish::satin};
    t.sleeves(leather, 1.7, 3.9, 4.2);
    t.shirt(leather, 1.09)
        .cut()
        .box(b.chest, {0, 1, 9}, {1.8, 12, 6}, 1, leather)
        .join()
        .paint()
        .box(b.pelvis, {0, 1, 0}, {20, 1.6, 20}, 0, {night, 2})
        .box(b.chest, {0, 6.5, 0}, {20, 1.6, 20}, 0, white);
}

void sew_jeans(Tailor& t) { t.trousers({night, 2}, 1.8, 4.4, 4.1); }

void sew_sneakers(Tailor& t) { t.boots(white, 0.2, {neon, 2}, 3.6); }

void sew_cap(Tailor& t) {
    const Skeleton& b = t.b;
    const double r = b.build.head;
    const Material felt{sakura, 1}, dark{sakura, 0};
    t.part()
        .ball(b.head, {0, 1.5, -0.5}, {r * 1.23, r * 1.25, r * 1.28}, felt)
        .cut()
        .box(b.head, {0, -r * 0.62, 0}, {30, r, 30}, 0, felt)
        .paint()
        .ball(b.head, {0, r * 0.86, r * 1.1}, {6.5, 5, 9}, white)  // a badge above the peak
        .box(b.head, {0, r * 0.43, 0}, {30, 0.9, 30}, 0, dark);
    t.part().ball({t.on_head(0, 27, 1.36), b.head.axes * pitch(16)}, {}, {8.8, 1.7, 6.6}, dark);  // the peak
    t.part().ball(b.head, {0, r * 1.37, -0.5}, {1.8, 1.2, 1.8}, white);
}

void sew_headphones(Tailor& t) {
    const Skeleton& b = t.b;
    const double r = b.build.head;
    for (int i : {0, 1}) t.part().ball(b.head, {side[i] * r * 1.17, -1, 0}, {3, 4.6, 4.6}, {neon, 2});
    t.part();
    auto band = [&](double a) { return b.head(Vec3{sine(a), cosine(a), 0} * (r * 1.27)); };
    for (int a = -90; a < 90; a += 30) t.work.limb(band(a), band(a + 30), 1.4, 1.4, {night, 2});
}

void sew_scarf(Tailor& t) {
    const Frame neck{t.b.neck, t.b.chest.axes};
    const Material knit{ember, 2};
    const Vec3 middle = neck({8, -6, -10}) + t.b.pose.sway * 0.5, tip = neck({10, -15, -12}) + t.b.pose.sway * 1.6;
    t.part()
        .limb(neck({-4, 0, 2.4}), neck({4, 0, 2.4}), 3.6, 3.6, knit)
        .limb(neck({-3, 0, -3}), neck({3, 0, -3}), 3.6, 3.6, knit)
        .limb(neck({3, 0, -4}), middle, 2.8, 2.4, knit)
        .limb(middle, tip, 2.4, 3, knit);
}

void sew_herb_satchel(Tailor& t) {
    const Skeleton& b = t.b;
    const Material hide{earth, 1};
    const Frame bag{b.pelvis({9.5, 0.5, -1}), b.pelvis.axes * yaw(80)};
    t.part()
        .box(bag, {}, {5, 4.4, 2.6}, 1.5, hide)
        .paint()
        .box(bag, {0, 0, 2}, {1, 2.6, 2}, 0, {leaf, 3})
        .box(bag, {0, 0, 2}, {2.6, 1, 2}, 0, {leaf, 3});
    t.part()
        .limb(b.chest({-7, 6, 4}), b.chest({0, 0.5, 7}), 1.3, 1.3, hide)
        .limb(b.chest({0, 0.5, 7}), b.pelvis({8.5, 2, 3}), 1.3, 1.3, hide);
}

}  // namespace art
