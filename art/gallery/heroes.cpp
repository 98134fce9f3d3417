// Six players, each with a silhouette of their own.
#include "art/figures/tailor.h"
#include "art/gallery/cast.h"

namespace art::gallery {
namespace {

const Material brass{gold, 1, Finish::satin}, linen{cloth, 2};

// Sews one layer with the tools that all figures share.
struct Sewing : Tailor {
    Sewing(Hero& hero, Layer layer) : Tailor(hero.bones, hero.view), into_(hero.layers[layer]) {
        work = std::move(into_);
    }
    ~Sewing() { into_ = std::move(work); }

private:
    Sculpt& into_;
};

void skin_and_face(Hero& h, std::uint8_t tone, Paint iris) {
    const Skeleton& b = h.bones;
    const Material flesh{skin, tone, Finish::soft};
    const double r = b.build.head;
    h.iris = iris;
    h.mouth = paint(skin, tone ? tone - 1 : 0);
    h.cheek = tone == 2 ? paint(ember, 3) : paint(skin, tone);
    Sewing t(h, body);
    t.part(-0.2)
        .ball(b.head, {0, 0.5, 0}, {r, r * 0.95, r * 0.97}, flesh, 3)
        .ball(b.head, {0, -r * 0.42, r * 0.2}, {r * 0.8, r * 0.55, r * 0.72}, flesh, 3);
    t.part().limb(b.neck - Vec3{0, 3, 0}, b.head.at, 3, 2.8, flesh).limb(b.pelvis.at, b.chest.at, 3.8, 3.8, flesh);
    for (int i : {0, 1}) {
        t.part_at(b.hand[i])
            .limb(b.shoulder[i], b.elbow[i], 2.6, 2.4, flesh)
            .limb(b.elbow[i], b.hand[i], 2.4, 2.6, flesh)
            .ball(b.palm[i], {0, 1.5, 0}, {3.4, 4, 3.4}, flesh);
        t.part_at(b.knee[i])
            .limb(b.hip[i], b.knee[i], 3, 3.1, flesh)
            .limb(b.knee[i], b.ankle[i], 3.1, 2.6, flesh)
            .ball(b.foot[i], {0, -1, 2.4}, {3.6, 3, 5.6}, flesh, 2);
    }
}

void leaf_girl(Hero& h) {
    const Skeleton& b = h.bones;
    const Material green{leaf, 2, Finish::satin}, hide{earth, 1}, red{ember, 1, Finish::silk};
    skin_and_face(h, 2, paint(leaf, 2));
    {
        Sewing t(h, clothes);
        t.shirt(linen);
        t.sleeves(linen, 0.9, 3.4, 4);
        t.trousers(hide, 1.7, 4.2, 3.4);
        t.boots({earth, 0}, 0.4, green);
    }
    {
        Sewing t(h, armour);
        t.shirt(green, 1.1)
            .cut()
            .box(b.chest, {0, 8, 0}, {20, 4, 20}, 0, green)
            .paint()
            .box(b.pelvis, {0, 4.5, 0}, {20, 1.3, 20}, 0, hide);
        t.part().cone(b.pelvis, {0, -4, 0}, 7, 9.2, 7.5, 0.85, 1, {leaf, 1});
        for (int i = 0; i < 8; i++)  // a skirt of leaves
            t.part().ball({b.pelvis.at, b.pelvis.axes * yaw(i * 45 + 22.5) * pitch(-24)}, {0, -3.5, 6}, {3.5, 6, 1.6},
                          green);
        for (int i : {0, 1}) {
            const Frame pad{b.shoulder[i], b.chest.axes * roll(side[i] * -28)};
            t.part_at(b.shoulder[i]).ball(pad, {side[i] * 2, 1.2, 0}, {6.2, 3, 4.8}, green);
            t.part_at(b.hand[i]).limb(mix(b.elbow[i], b.hand[i], 0.3), mix(b.elbow[i], b.hand[i], 0.75), 3.3, 3.7,
                                      hide);
        }
    }
    {
        Sewing t(h, hair);
        t.hair_cap(red, 1.12, 0.12, 0.1, {{-58, 32, 3.5}, {-22, 30, 3.5}, {12, 40, 4}, {50, 30, 3.5}});
        t.side_locks(red, 94, -38, 3.4, 1.4);
        t.part()
            .limb(t.on_head(180, 40), t.on_head(180, 28, 1.6), 3, 4.5, red)
            .limb(t.on_head(180, 28, 1.6), t.on_head(180, -25, 1.75) + b.pose.sway, 4.5, 1.3, red);
        t.part().ball({t.on_head(180, 36, 1.25), b.head.axes}, {}, {4.2, 4.2, 2}, green);
    }
    Sewing t(h, weapon);  // a leaf for a blade
    t.part()
        .limb(b.grip({0, -17, 0}), b.grip({0, 34, 0}), 1.3, 1.3, {earth, 2})
        .ball(b.grip, {0, 30, 0}, {2.4, 1.2, 2.4}, {gold, 1}, 0);
    t.part().limb(b.grip({0, 35, 0}), b.grip({0, 46, 0}), 3.5, 0.6, {leaf, 2, Finish::metal});
}

void old_knight(Hero& h) {
    const Skeleton& b = h.bones;
    const Material steel{cloth, 0, Finish::metal}, red{ember, 1};
    const double r = b.build.head;
    skin_and_face(h, 1, paint(earth, 1));
    Sewing(h, body).part().ball(b.head, {0, -r * 0.72, r * 0.55}, {r * 0.62, r * 0.42, r * 0.45}, {cloth, 1},
                                2);  // his beard
    {
        Sewing t(h, clothes);
        t.shirt(red, 1.1);
        t.sleeves(red, 1.6, 4.2, 4.2);
        t.trousers({night, 1}, 1.8, 4.8, 4.2);
    }
    {
        Sewing t(h, armour);
        t.shirt(steel, 1.25).paint().box(b.pelvis, {0, 2.5, 0}, {20, 1.4, 20}, 0, brass);
        for (int i : {0, 1}) {
            const Frame pad{b.shoulder[i], b.chest.axes * roll(side[i] * -20)};
            const Frame flap{b.pelvis.at, b.pelvis.axes * yaw(i * 180.0) * pitch(-18)};
            t.part_at(b.shoulder[i])
                .ball(pad, {side[i] * 1.5, 1.5, 0}, {6.8, 5.4, 6.6}, steel)
                .paint()
                .box(pad, {0, -2.3, 0}, {20, 1.3, 20}, 0, brass);
            t.part_at(b.hand[i])
                .limb(mix(b.elbow[i], b.hand[i], 0.1), mix(b.elbow[i], b.hand[i], 0.7), 3.8, 4.8, steel)
                .ball(b.palm[i], {0, 1.5, 0}, {4.2, 4.9, 4.2}, steel);
            t.part_at(b.knee[i])
                .limb(b.knee[i], b.ankle[i], 5, 4.6, steel)
                .ball(b.foot[i], {0, -0.4, 2.8}, {5.2, 4.2, 7.4}, steel);
            t.part().box(flap, {0, -5, 6}, {3.8, 6, 1.2}, 1, red).paint().box(flap, {0, -10, 6}, {9, 1.3, 9}, 0, brass);
        }
    }
    {
        Sewing t(h, hair);  // an open helmet with a crest
        t.part()
            .ball(b.head, {0, 1, -0.5}, {r * 1.14, r * 1.1, r * 1.12}, steel)
            .cut()
            .box(b.head, {0, -r * 0.72, r * 1.15}, {r * 0.74, r * 0.98, r}, 4, steel)
            .box(b.head, {0, -r * 1.5, 0}, {r * 2, r * 0.8, r * 2}, 0, steel)
            .paint()
            .box(b.head, {0, r, r}, {1.3, r, r}, 0, brass)
            .box(b.head, {0, r * 0.28, 0}, {30, 1.3, 30}, 0, brass);
        t.part()
            .limb(t.on_head(0, 70, 1.15), t.on_head(180, 50, 1.35), 2.2, 3.6, red, 2)
            .limb(t.on_head(180, 50, 1.35), t.on_head(180, -5, 1.45) + b.pose.sway, 3.6, 1.4, red, 2);
    }
    Sewing t(h, weapon);
    t.part()
        .limb(b.grip({0, -5, 0}), b.grip({0, 15, 0}), 1.5, 1.5, {earth, 1})
        .ball(b.grip, {0, 18, 0}, {5, 5, 5}, steel, 0)
        .paint()
        .box(b.grip, {0, 18, 0}, {9, 1.3, 9}, 0, brass);
    const Frame shield{b.hand[1] + b.chest.axes * Vec3{3, 2, 2}, b.chest.axes * yaw(40)};
    t.part()
        .ball(shield, {}, {9.5, 10.5, 2.6}, brass, 0)
        .ball(shield, {0, 0, 0.8}, {7.8, 8.8, 2.8}, red, 0)
        .ball(shield, {0, 0, 3}, {2.8, 2.8, 2}, brass, 0);
}

void street_kid(Hero& h) {
    const Skeleton& b = h.bones;
    const Material wool{gold, 1}, curls{earth, 0}, teal{neon, 2}, cap{sakura, 1};
    const double r = b.build.head;
    skin_and_face(h, 0, paint(earth, 1));
    {
        Sewing t(h, clothes);
        t.trousers({night, 1}, 0.9, 4.9, 5.2);
        t.boots(linen, 0.25, teal, 3.6);
        t.sleeves(wool, 1.85, 4, 4.4);
        t.part()
            .ball(b.chest, {0, 0.5, 0}, {b.build.shoulder, b.build.chest * 0.62, 6.6}, wool, 3)
            .cone(b.pelvis, {0, -3, 0}, 10, 8.6, 8.2, 0.86, 2.5, wool, 2)
            .paint()
            .box(b.pelvis, {0, -2.6, 0}, {20, 1.2, 20}, 0, {gold, 0})
            .box(b.chest, {0, -1.5, 0}, {20, 2, 20}, 0, linen);
        t.part().ball(b.chest, {0, 6, -2}, {8.4, 3.4, 7}, wool);  // a hood on the shoulders
    }
    {
        Sewing t(h, hair);  // the cap is worn backwards
        t.hair_cap(curls, 1.06, 0.3, 0.05, {});
        t.part()
            .ball(b.head, {0, 1.5, -0.5}, {r * 1.14, r * 1.08, r * 1.14}, cap)
            .cut()
            .box(b.head, {0, -r * 0.7, 0}, {30, r, 30}, 0, cap)
            .ball(b.head, {0, r * 0.35, r * 1.1}, {4, 3.5, 5}, curls);
        t.part().ball({t.on_head(180, 12, 1.2), b.head.axes * pitch(14)}, {}, {8, 1.7, 6.5}, {sakura, 0});
    }
    Sewing t(h, armour);  // headphones
    for (double way : side) t.part().ball(b.head, {way * r * 1.1, -1, 0}, {2.8, 4.4, 4.4}, teal);
    t.part();
    const auto band = [&](double angle) { return b.head(Vec3{sine(angle), cosine(angle), 0} * (r * 1.2)); };
    for (int angle = -90; angle < 90; angle += 30) t.work.limb(band(angle), band(angle + 30), 1.3, 1.3, {night, 2});
}

void blade_boy(Hero& h) {
    const Skeleton& b = h.bones;
    const Frame neck{b.neck, b.chest.axes};
    const Material coat{night, 2}, white{cloth, 1, Finish::silk}, sash{sakura, 1};
    skin_and_face(h, 2, paint(violet, 2));
    {
        Sewing t(h, clothes);
        t.trousers({cloth, 1}, 1.7, 4.2, 3.6);
        t.boots({night, 0}, 0.4, {neon, 1});
        t.sleeves(coat, 1.7, 3.4, 4.3);
        t.shirt(coat, 1.05)
            .paint()
            .box(b.chest, {0, 4, 8}, {1.2, 7, 8}, 0, {neon, 1})
            .box(b.pelvis, {0, 3, 0}, {20, 1.8, 20}, 0, sash);
        t.part()
            .cone(b.pelvis, {0, -9, -1}, 12, 11.5, 7, 0.85, 1, coat)
            .cut()
            .box(b.pelvis, {0, -8, 12}, {5, 12, 12}, 0, coat);
        const Vec3 scarf = neck({8, -6, -10}) + b.pose.sway * 0.5, tip = neck({10, -15, -12}) + b.pose.sway * 1.6;
        t.part()
            .limb(neck({-4, 0, 2}), neck({4, 0, 2}), 3.4, 3.4, sash)
            .limb(neck({-3, 0, -3}), neck({3, 0, -3}), 3.4, 3.4, sash)
            .limb(neck({3, 0, -4}), scarf, 2.6, 2.2, sash)
            .limb(scarf, tip, 2.2, 2.8, sash);
    }
    {
        Sewing t(h, hair);
        t.hair_cap(white, 1.12, 0.12, 0.1, {{-50, 34, 3.5}, {-8, 38, 4}, {34, 30, 3.5}, {62, 30, 3}});
        t.side_locks(white, 92, -45, 3.4, 1.4);
        t.part()
            .limb(t.on_head(180, 50), t.on_head(180, 45, 1.5), 3, 3.8, white)
            .limb(t.on_head(180, 45, 1.5), b.chest({0, 2, -13}) + b.pose.sway, 3.8, 1.5, white);
    }
    Sewing t(h, weapon);
    t.part()
        .limb(b.grip({0, -4, 0}), b.grip({0, 3, 0}), 1.5, 1.5, {stone, 0})
        .ball(b.grip, {0, 4, 0}, {2.8, 1.2, 2.8}, {gold, 1});
    t.part().limb(b.grip({0, 5, 0}), b.grip({0, 31, 0}), 1.7, 1.2, {neon, 3, Finish::glow});
    t.trail(neon, 12, 31);
}

void flyer(Hero& h) {
    const Skeleton& b = h.bones;
    const Material suit{ember, 2}, bob{neon, 1, Finish::silk}, dark{night, 2}, strap{earth, 0};
    const double r = b.build.head;
    skin_and_face(h, 1, paint(earth, 1));
    {
        Sewing t(h, clothes);
        t.trousers(suit, 1.7, 4.6, 4.2);
        t.boots(dark, 0.45, linen);
        t.sleeves(suit, 1.7, 3.7, 3.7);
        t.shirt(suit, 1.02)
            .paint()
            .box(b.pelvis, {0, 5, 0}, {20, 1.4, 20}, 0, strap)
            .box(b.pelvis, {0, 5, 8}, {1.6, 1.5, 6}, 0, brass);
    }
    {
        Sewing t(h, hair);
        t.hair_cap(bob, 1.13, 0.16, 0.1, {{-60, 30, 3}, {-30, 34, 3.5}, {2, 34, 3.5}, {34, 34, 3.5}});
        t.side_locks(bob, 92, -40, 4, 2);
    }
    {
        Sewing t(h, armour);  // a white vest, gloves, goggles
        t.part()
            .ball(b.chest, {0, 2.5, 0.4}, {8.8, 5.4, 6.4}, linen, 2)
            .cut()
            .box(b.chest, {0, 9, 0}, {20, 3, 20}, 0, linen);
        t.part().ball(b.head, {0, r * 0.5, -0.5}, {r * 1.13, 1.5, r * 1.13}, strap);
        for (int i : {0, 1}) {
            t.part_at(b.hand[i]).ball(b.palm[i], {0, 1.5, 0}, {4, 4.7, 4}, dark);
            t.part()
                .ball(b.head, {side[i] * 4, r * 0.62, r * 0.98}, {3.4, 2.8, 2}, brass)
                .paint()
                .ball(b.head, {side[i] * 4, r * 0.62, r * 1.15}, {2.1, 1.7, 2.4}, {neon, 2});
        }
    }
    const Frame gun{b.grip({4.5, 0, 0}), b.grip.axes};  // x: up, y: where it aims
    Sewing t(h, weapon);
    t.part()
        .limb(gun({-5, -1, 0}), gun({0, 0, 0}), 1.7, 1.9, strap)
        .limb(gun({0, -3, 0}), gun({0, 5, 0}), 2.4, 3.3, linen, 0)
        .limb(gun({0, 7, 0}), gun({0, 13, 0}), 1.6, 1.6, {violet, 2}, 0)
        .ball(gun, {0, 7.5, 0}, {3.8, 1.2, 3.8}, brass, 0)
        .ball(gun, {0, 14.5, 0}, {2.3, 2.3, 2.3}, {neon, 3, Finish::glow}, 0);
}

void angel(Hero& h) {
    const Skeleton& b = h.bones;
    const Material dress{sakura, 2}, blond{gold, 1, Finish::silk};
    skin_and_face(h, 2, paint(neon, 1));
    {
        Sewing t(h, clothes);
        t.sleeves(linen, 0.7, 4.2, 4.6);
        t.boots({earth, 2}, 0.2, linen, 3.4);
        t.shirt(dress).paint().box(b.pelvis, {0, 4.5, 0}, {20, 1.4, 20}, 0, linen);
        t.part()
            .cone(b.pelvis, {0, -10, 0}, 14, 11, 5.5, 0.9, 1.5, dress)
            .paint()
            .box(b.pelvis, {0, -9, 0}, {20, 2, 20}, 0, linen);
    }
    {
        Sewing t(h, hair);
        t.hair_cap(blond, 1.12, 0.12, 0.1, {{-55, 30, 3.2}, {-25, 26, 3.2}, {25, 26, 3.2}, {55, 30, 3.2}});
        t.side_locks(blond, 94, -38, 3.4, 1.4);
        for (double way : side) t.part().ball({t.on_head(way * 115, 48, 1.35), b.head.axes}, {}, {5, 5, 5}, blond);
    }
    Sewing t(h, back);
    for (double way : side)
        for (int k = 0; k < 4; k++) {  // four feathers a wing, spread like a hand
            const double angle = 56 + k * 23, length = 24 - k * 3.5;
            const Vec3 out = b.chest.axes * (yaw(way * 16) * Vec3{way * sine(angle), cosine(angle), 0});
            const Frame feather{b.chest({way * 2.5, 2, -7 - k * 0.4}), along(out, b.chest.axes.z)};
            t.part().ball(feather, {0, length / 2, 0}, {3.3, length / 2, 1.6}, linen);
        }
}

}  // namespace

Build build_of(Who who) {
    Build build;
    if (who == Who::old_knight) build.leg = 18, build.shoulder = 10.5;
    if (who == Who::angel) build.leg = 18.5, build.shoulder = 8;
    return build;
}

void dress(Hero& hero, Who who) {
    switch (who) {
        case Who::leaf_girl:
            return leaf_girl(hero);
        case Who::old_knight:
            return old_knight(hero);
        case Who::street_kid:
            return street_kid(hero);
        case Who::blade_boy:
            return blade_boy(hero);
        case Who::flyer:
            return flyer(hero);
        case Who::angel:
            return angel(hero);
    }
}

}  // namespace art::gallery
