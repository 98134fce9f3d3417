// What every fighter does, whatever is in the hand: the kick, the dash, being hit, falling, lying, getting up,
// drinking, picking up, and the burst that begins the second form.
#include "art/figures/keys.h"

namespace art {

std::vector<Clip> feats(Hold hold, const Pose& ready) {
    const Vec3 up{-0.3, 1, 0.1}, out_right{-1, 0.1, 0.1}, flat{-1, 0.35, 0}, low{-0.6, -0.5, 0.7}, aside{-1, 0.7, -0.4},
        away = hold == Hold::gun ? Vec3{-0.4, 0.5, 0.8} : Vec3{-0.8, -0.2, 0.4};
    const Vec3 front = ready.foot[0], rear = ready.foot[1];
    std::vector<Clip> out;
    {  // The kick comes out of the right hip; the chest goes the other way.
        const Key chamber{{1, -3, -4}, {-4, -10, 6}, {-10, -6, 0}, {7, -5, 7}, aside, {0, 14, 1}, rear};
        const Key hit{{1, -2, -3}, {-26, 10, 12}, {-12, -6, -5}, {11, -2, 4}, aside, {2, 26, 21}, rear};
        const Key held{{1, -3, -2}, {-24, 26, 12}, {-12, -5, -6}, {11, -3, 3}, aside, {9, 24, 21}, rear};
        out.push_back(
            strike("kick", "combat_kick", kicking, ready, chamber.kicks(30),
                   hit.kicks(-40).looks({16, 0, 0}).stretched(1.25).faces(effort),
                   swept(held.kicks(-36).looks({16, 0, 0}).stretched(1.25).faces(effort), hit, 100, Trail::right_foot),
                   chamber.kicks(30)));
    }
    {  // Dash: out of a crouch, flat over the ground, and a skid.
        const Key crouch{{0, -12, -2}, {40, -10, 0}, {-12, -6, -5}, {5, -10, 9}, out_right, {-2, 0, -8}, {2, 0, 4}};
        const Key shot{{0, -10, 6}, {52, 0, 0}, {-14, -2, -5}, {11, -6, -8}, out_right, {-1, 5, -15}, {1, 4, 4}};
        const Key glide{{0, -11, 6}, {54, 0, 0}, {-14, -1, -5}, {12, -4, -8}, out_right, {-1, 2, 3}, {1, 6, -13}};
        const Key skid{{0, -11, -3},      {6, 20, -6}, {-13, -1, -3}, {9, -6, 8},
                       {-0.8, 0.5, -0.4}, {-3, 0, 11}, {3, 0, -6}};
        out.push_back(
            clip("roll", "combat_roll", false, 0.36,
                 {{0, crouch}, {0.05, shot.looks({-6, 0, 0})}, {0.15, glide.looks({-6, 0, 0})}, {0.26, skid}}));
    }
    {  // Being hit: first the chest gives, then the knees.
        const Key jolt{{0, -4, -4}, {-22, 16, 6}, {-10, -4, 6}, {10, -3, 7}, away, {front.x, 3, front.z + 2}, rear};
        const Key fold{{0, -8, -3}, {20, 10, 4}, {-7, -9, 7}, {4, -9, 9}, away, front, rear};
        out.push_back(
            clip("hurt", "combat_stagger", false, 0.32,
                 {{0, jolt.looks({-8, 6, 8}).faces(hurt)}, {0.1, fold.looks({10, 0, 0}).faces(hurt)}, {0.22, ready}}));
    }
    const Key lying = Key{{0, -20, 7}, {0, 0, 0}, {-12, -8, -3}, {11, 2, -4}, flat, {-4, -9, -1}, {4, -9, 2}}
                          .tumbled(-88)
                          .stretched(1.3)
                          .looks({26, 14, 0})
                          .faces(hurt);  // long legs: a coat hides half of them
    Pose breath = lying;
    breath.hand[0].z += 1, breath.hand[1].z += 1;
    {
        const Key hit{{0, -1, -4}, {-26, 12, 4}, {-10, -2, 7}, {10, -1, 9}, away, {-2, 0, 0}, {2, 4, 7}};
        const Key thrown{{0, -7, -3}, {16, 0, 0}, {-10, 2, 9}, {10, 4, 10}, {-1, 0.6, 0.2}, {-3, 4, 6}, {3, 6, 9}};
        const Key bounce{{0, -18, 5}, {8, 0, 0}, {-12, 0, 4}, {12, 3, 5}, {-1, 0.6, 0.1}, {-3, 3, 8}, {3, 4, 12}};
        out.push_back(clip("fall", "combat_fall", false, 0.6,
                           {{0, hit.looks({-6, 8, 6}).faces(hurt)},
                            {0.09, thrown.tumbled(-42).looks({20, 0, 0}).faces(hurt)},
                            {0.2, bounce.tumbled(-80).looks({30, 8, 0}).faces(hurt)},
                            {0.32, lying}}));
        out.push_back(clip("down", "combat_down", true, 2.4, {{0, lying}, {1.2, breath}}));
        const Key sit{{0, -20, 2}, {20, 10, 0}, {-8, -11, -4}, {6, -10, 8}, away, {-4, 1, 14}, {3, 0, 8}};
        const Key knee{{0, -13, 1}, {34, 6, 0}, {-7, -12, 6}, {5, -7, 9}, away, {-3, 2, -8}, {3, 0, 7}};
        const Key push{{0, -8, 2}, {30, -4, 0}, {-7, -11, 5}, {5, -13, 8}, away, {-3, 2, -7}, {3, 2, 4}};
        out.push_back(clip("getup", "combat_getup", false, 0.5,
                           {{0, lying},
                            {0.07, sit.looks({10, 0, 8}).faces(hurt)},
                            {0.18, knee.looks({4, 0, 0})},
                            {0.29, push},
                            {0.39, ready}}));
    }
    {
        const Key gather{{0, -11, 0}, {32, 0, 0}, {3, -8, 11}, {-3, -8, 11}, up, {-3, 0, 0}, {3, 0, 0}};
        const Key lift{{0, -7, 0}, {14, 0, 0}, {0, -2, 13}, {0, -2, 13}, up, {-3, 0, 0}, {3, 0, 0}};
        const Key burst{{0, 6, 0}, {-20, 0, 0}, {-12, 8, 0}, {12, 8, 0}, {-0.7, 1, 0.1}, {-4, 6, -2}, {4, 6, -2}};
        const Key hover{{0, 4, 0}, {-14, 0, 0}, {-13, 5, 0}, {13, 5, 0}, {-0.8, 0.9, 0.1}, {-3, 5, -1}, {3, 4, -3}};
        out.push_back(
            clip("bankai", "bankai", false, 0.9,
                 {{0, gather}, {0.2, lift}, {0.34, burst.faces(effort)}, {0.52, hover.faces(effort)}, {0.74, ready}}));
    }
    // The left hand does the rest, so nobody puts a weapon away.
    const Pose stand = idle(hold).frames[0].pose;
    const Vec3 right{}, left{};
    {
        const Key grab{{0, -2, 0}, {6, 14, 6}, {-7, -12, 2}, {4, -14, -1}, low, right, left};
        const Key raise{{0, -1, 0}, {0, -6, 0}, {-7, -12, 0}, {-1, -2, 13}, low, right, left};
        const Key gulp{{0, -1, -1}, {-14, -10, -2}, {-8, -12, -1}, {-3, 5, 13}, low, right, left};
        out.push_back(clip("drink", "drink", false, 0.9,
                           {{0, grab.drinks()},
                            {0.12, raise.drinks()},
                            {0.26, gulp.looks({-14, 0, 0}).faces(blink).drinks()},
                            {0.6, raise.drinks()},
                            {0.74, stand}}));
    }
    {
        const Key bend{{0, -7, -1}, {36, 8, 4}, {-8, -11, -4}, {5, -13, 8}, low, right, left};
        const Key take{{0, -13, -1}, {58, 16, 8}, {-9, -8, -7}, {3, -13, 9}, low, {0, 2, 0}, left};
        const Key lift{{0, -4, 0}, {10, 0, 0}, {-7, -12, 0}, {2, -5, 12}, low, right, left};
        out.push_back(clip("pickup", "pickup", false, 0.6,
                           {{0, bend.looks({8, 0, 0})},
                            {0.1, take.looks({14, 0, 0})},
                            {0.26, bend.looks({8, 0, 0})},
                            {0.36, lift},
                            {0.48, stand}}));
    }
    return out;
}

}  // namespace art
