// The body, in the linen that everybody wears below their clothes, with closely cropped hair.
#include "art/figures/wardrobe.h"

namespace art {

// Also worn as a piece over the body, dyed: that is how skin gets its colour.
void sew_skin(Tailor& t) {
    const Skeleton& b = t.b;
    const Material flesh{skin, 2, Finish::soft};
    const double r = b.build.head, fist = 1 + (b.pose.stretch - 1) * 0.8;
    t.part(-0.2)  // the first part is the skull: faces are stamped on it
        .ball(b.head, {0, 0.5, 0}, {r, r * 0.95, r * 0.97}, flesh, 3)
        .ball(b.head, {0, -r * 0.42, r * 0.2}, {r * 0.8, r * 0.55, r * 0.72}, flesh, 3);
    t.part().limb(b.neck - Vec3{0, 3, 0}, b.head.at, 3, 2.8, flesh);
    for (int i : {0, 1}) {
        t.part_at(b.hand[i])
            .limb(b.shoulder[i], b.elbow[i], 2.6, 2.4, flesh)
            .limb(b.elbow[i], b.hand[i], 2.4, 2.6, flesh)
            .ball(b.palm[i], {0, 1.5, 0}, Vec3{3.4, 4, 3.4} * fist, flesh);
        t.part_at(b.knee[i])
            .limb(b.hip[i], b.knee[i], 3, 3.1, flesh)
            .limb(b.knee[i], b.ankle[i], 3.1, 2.6, flesh)
            .ball(b.foot[i], {0, -1, 2.4}, {3.6, 3, 5.6}, flesh, 2);
    }
}

void sew_body(Tailor& t) {
    const Skeleton& b = t.b;
    const Material linen{cloth, 1}, shorts{stone, 1};
    sew_skin(t);
    t.hair_cap({hair_ramp, 0, Finish::silk}, 1.05, 0.3, 0.05,
               {{-50, 42, 2.6}, {-16, 46, 2.4}, {20, 40, 2.8}, {52, 44, 2.4}});
    t.shirt(linen, 0.92);
    for (int i : {0, 1}) t.part_at(b.hand[i]).limb(b.shoulder[i], mix(b.shoulder[i], b.elbow[i], 0.5), 3.3, 3.5, linen);
    t.part().ball(b.pelvis, {0, -0.5, 0}, {b.build.hip + 2, 3.8, 5.2}, shorts, 2);
    for (int i : {0, 1}) t.part_at(b.knee[i]).limb(b.hip[i], mix(b.hip[i], b.knee[i], 0.8), 3.7, 3.8, shorts);
    if (b.pose.trail != Trail::weapon) {  // of a fist or a foot
        const Vec3 end =
            b.pose.trail == Trail::right_foot ? b.foot[0]({0, 0, 4}) : b.hand[b.pose.trail == Trail::left_hand];
        const bool straight = b.pose.sweep < thrust;
        const Vec3 out = unit(end - (straight ? b.shoulder[b.pose.trail == Trail::left_hand] : b.chest.at));
        if (straight)
            t.part().limb(end + out * 3, end + out * (3 + b.pose.sweep), 4.6, 0.6, {cloth, 4, Finish::glow});
        else
            t.crescent(cloth, 2, end - out * 4, end + out * 4);
    }
    if (!b.pose.flask) return;
    const Frame flask{b.palm[1]({0, 3, 0}),
                      b.chest.axes * pitch(b.pose.mood == blink ? -140 : -10)};  // emptied into the mouth
    t.part()
        .ball(flask, {0, 3, 2}, {5, 5, 5}, {sakura, 1, Finish::jelly})
        .limb(flask({0, 7, 2}), flask({0, 11, 2}), 2.2, 2.2, {cloth, 2});
}

}  // namespace art
