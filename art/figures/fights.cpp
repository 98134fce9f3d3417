// Bare hands and the gun.
#include "art/figures/keys.h"

namespace art {
namespace {

constexpr Vec3 open{-0.4, -0.4, 0.8};

}  // namespace

std::vector<Clip> fist_fight() {
    const Key ready{{0, -4, 0}, {12, 18, 0}, {-1, -2, 11}, {1, -3, 9}, open, {-2, 0, 6}, {3, 0, -6}};
    std::vector<Clip> out{guard(ready)};
    Pose from = ready;  // each blow begins where the one before it ends
    {                   // A straight right from the shoulder.
        const Key wound{{0, -4, -3}, {6, -16, 0}, {-7, -6, -4}, {0, -2, 9}, open, {-2, 4, 7}, {3, 0, -5}};
        const Key hit{{0, -6, 5}, {4, 34, 0}, {-8, 4, 20}, {3, -3, 7}, open, {-2, 0, 12}, {3, 2, -5}};
        const Key through{{0, -6, 6}, {6, 44, 0}, {-11, 4, 19}, {4, -4, 6}, open, {-2, 0, 12}, {3, 3, -5}};
        const Key back{{0, -6, -1}, {12, 34, 0}, {0, -2, 11}, {4, -5, 4}, open, {-2, 0, 6}, {3, 0, -5}};
        out.push_back(strike("strike1", "combat_jab", light, from, wound,
                             swept(hit.stretched(1.35).faces(effort), wound, 12, Trail::right_hand),
                             through.stretched(1.35).faces(effort), back));
        from = out.back().frames.back().pose;
    }
    {  // A straight left out of the hips.
        const Key wound{{0, -5, -3}, {6, 52, 4}, {1, -1, 12}, {8, -4, -6}, open, {-2, 0, 6}, {3, 0, -5}};
        const Key hit{{0, -7, 6}, {8, -44, -4}, {-5, -4, 5}, {9, 4, 20}, open, {-2, 0, 6}, {3, 3, -3}};
        const Key through{{0, -8, 8}, {12, -58, -6}, {-5, -6, 3}, {13, 4, 18}, open, {-2, 0, 6}, {3, 4, -3}};
        const Key back{{0, -7, 0}, {16, -26, -6}, {-7, -6, 3}, {1, -2, 9}, open, {-2, 0, 6}, {3, 0, -5}};
        out.push_back(strike("strike2", "combat_cross", light, from, wound,
                             swept(hit.stretched(1.35).faces(effort), wound, 12, Trail::left_hand),
                             through.stretched(1.35).faces(effort), back));
        from = out.back().frames.back().pose;
    }
    {  // A right hook around the guard: the elbow is as high as the hand.
        const Key wound{{0, -7, -1}, {14, -48, -10}, {-12, -4, -6}, {0, -2, 9}, open, {-2, 2, 6}, {3, 0, -5}};
        const Key hit{{0, -5, 5}, {6, 16, 4}, {-8, 5, 17}, {3, -4, 6}, open, {-2, 3, 8}, {3, 0, -5}};
        const Key through{{0, -5, 6}, {8, 56, 8}, {0, 4, 17}, {6, -5, 0}, open, {-2, 4, 8}, {3, 0, -5}};
        const Key back{{0, -8, 0}, {22, -30, -4}, {-5, -9, 4}, {2, -3, 10}, open, {-2, 0, 6}, {3, 0, -5}};
        out.push_back(strike("strike3", "punch_jab", third, from, wound,
                             swept(hit.stretched(1.2).faces(effort), wound, 80, Trail::right_hand),
                             swept(through.stretched(1.2).faces(effort), hit, 80, Trail::right_hand), back));
        from = out.back().frames.back().pose;
    }
    {  // An uppercut that takes the feet along.
        const Key wound{{0, -13, 0}, {34, -52, -8}, {-7, -13, -3}, {2, -4, 10}, open, {-2, 0, 6}, {3, 0, -5}};
        const Key hit{{0, -5, 4}, {2, 10, 4}, {-7, 0, 16}, {7, -7, 0}, open, {-2, 0, 6}, {3, 3, -4}};
        const Key through{{0, 9, 5}, {-16, 30, 8}, {-9, 19, 9}, {10, -9, -6}, open, {-1, 18, 7}, {2, 9, -6}};
        const Key back{{0, -10, 2}, {24, 6, 0}, {-4, -5, 8}, {5, -6, 8}, open, {-3, 0, 6}, {4, 0, -5}};
        out.push_back(strike("strike4", "punch_cross", fourth, from, wound,
                             swept(hit.faces(effort), wound, 70, Trail::right_hand),
                             swept(through.stretched(1.3).faces(effort), hit, 90, Trail::right_hand), back));
        from = ready;
    }
    {  // Heavy: both palms, with everything behind them.
        const Key wound{{0, -9, -5}, {4, 62, 8}, {1, -5, 11}, {8, -7, -7}, open, {-2, 5, 6}, {3, 0, -7}};
        const Key hit{{0, -9, 6}, {6, -4, 0}, {3, 3, 22}, {-3, 4, 22}, open, {-2, 0, 14}, {3, 3, -7}};
        const Key through{{0, -10, 9}, {8, -4, 0}, {2, 4, 23}, {-2, 6, 23}, open, {-2, 0, 14}, {3, 4, -7}};
        const Key back{{0, -5, 1}, {12, 14, 0}, {-1, -3, 11}, {1, -4, 10}, open, {-2, 3, 8}, {3, 0, -5}};
        out.push_back(strike("heavy", "combat_heavy", fourth, from, wound,
                             swept(hit.stretched(1.45).faces(effort), wound, 16, Trail::right_hand),
                             through.stretched(1.45).faces(effort), back));
    }
    {  // Pulse: a ball grows between the hands at the hip.
        const Key draw{{0, -7, -3}, {14, 50, 6}, {2, -9, 9}, {3, -11, 5}, open, {-2, 0, 5}, {3, 0, -6}};
        const Key full{{0, -9, -4}, {18, 58, 8}, {3, -8, 9}, {4, -11, 2}, open, {-2, 3, 6}, {3, 0, -6}};
        const Key send{{0, -7, 5}, {8, -4, 0}, {4, 3, 18}, {-4, 3, 18}, open, {-2, 0, 12}, {3, 2, -6}};
        const Key held{{0, -6, 4}, {10, -6, 0}, {3, 1, 14}, {-3, 1, 14}, open, {-2, 3, 9}, {3, 2, -6}};
        out.push_back(clip("pulse", "combat_pulse", false, 0.6,
                           {{0, draw},
                            {0.1, swept(full, draw, 5, Trail::left_hand)},
                            {0.2, swept(send.stretched(1.2).faces(effort), full, 18, Trail::right_hand)},
                            {0.34, held},
                            {0.46, ready}}));
        const Key cock{{0, -5, -1}, {8, 40, 0}, {-2, -4, 10}, {7, 0, 1}, open, {-2, 0, 5}, {3, 0, -5}};
        const Key fling{{0, -5, 3}, {8, -30, 0}, {-7, -8, 0}, {6, 3, 18}, open, {-2, 0, 6}, {3, 2, -5}};
        out.push_back(clip("shot", "combat_pulse_cast_v1", false, 0.4,
                           {{0, cock},
                            {0.08, swept(fling.stretched(1.2).faces(effort), cock, 14, Trail::left_hand)},
                            {0.18, held},
                            {0.29, ready}}));
    }
    return out;
}

// Every shot kicks the arm up and the shoulder back; the length of the flash says how strong it was.
std::vector<Clip> gun_fight() {
    const Key ready{{0, -3, 0}, {4, 24, 0}, {-6, -3, 14}, {3, -12, 4}, {-0.4, 0.06, 0.9}, {1, 0, 6}, {-1, 0, -5}};
    std::vector<Clip> out{guard(ready)};
    auto fired = [](const Key& k, double flash) {
        Pose p = k.faces(effort);
        p.sweep = flash;
        return p;
    };
    {  // Aimed, at the end of a straight arm.
        const Key level{{0, -3, 1}, {6, 30, 0}, {-7, 0, 14}, {4, -11, 0}, {-0.5, 0.02, 0.85}, {1, 0, 6}, {-1, 0, -5}};
        const Key kick{{0, -3, -2}, {-6, 18, -2}, {-6, 5, 12}, {6, -9, -2}, {-0.35, 0.5, 0.85}, {1, 1, 6}, {-1, 0, -5}};
        const Key down{{0, -3, 0}, {2, 24, 0}, {-6, 0, 14}, {4, -11, 2}, {-0.4, 0.2, 0.9}, {1, 0, 6}, {-1, 0, -5}};
        out.push_back(clip("strike1", "combat_slash_1", false, 0.4,
                           {{0, level}, {0.04, fired(level, 31)}, {0.09, kick}, {0.17, down}, {0.27, ready}}));
        out.push_back(clip("shot", "combat_pulse_cast_v1", false, 0.34,
                           {{0, fired(level, 31)}, {0.06, kick}, {0.15, down}, {0.24, ready}}));
    }
    {  // From the hip, in a side step.
        const Key low{{-3, -6, 1}, {4, 10, -8}, {-5, -11, 8}, {10, -2, -3}, {-0.2, 0.1, 1}, {-4, 0, 4}, {0, 0, -4}};
        const Key kick{{-4, -6, -1}, {-4, -4, -10}, {-7, -8, 4}, {11, 0, -3}, {0.05, 0.45, 1}, {-4, 0, 4}, {-1, 2, -5}};
        const Key down{{-3, -5, 0}, {2, 6, -6}, {-6, -9, 8}, {8, -6, 0}, {-0.1, 0.2, 1}, {1, 2, 6}, {-1, 0, -5}};
        out.push_back(clip("strike2", "combat_slash_2", false, 0.4,
                           {{0, low}, {0.04, fired(low, 31)}, {0.09, kick}, {0.17, down}, {0.27, ready}}));
    }
    {  // Kneeling, both hands on the grip.
        const Key knee{{0, -12, 0}, {8, 4, 0}, {3, 0, 14}, {-5, -1, 13}, {0, 0.02, 1}, {1, 0, 6}, {-2, 2, -7}};
        const Key kick{{0, -12, -2}, {-4, 2, 0}, {3, 4, 12}, {-5, 3, 11}, {0, 0.5, 1}, {1, 0, 6}, {-2, 2, -7}};
        const Key down{{0, -12, 0}, {6, 4, 0}, {3, 0, 13}, {-5, -1, 12}, {0, 0.2, 1}, {1, 0, 6}, {-2, 2, -7}};
        out.push_back(clip("strike3", "combat_slash_3", false, 0.4,
                           {{0, knee}, {0.04, fired(knee, 31)}, {0.09, kick}, {0.17, down}, {0.27, ready}}));
    }
    {  // Around once, then a shot that pushes the shooter back.
        const Key turn{{0, -4, 1}, {8, -20, 0}, {-6, -8, 9}, {10, -6, 2}, {-0.3, 0.5, 0.8}, {1, 5, 3}, {-1, 0, 0}};
        const Key set{{0, -8, 3}, {12, 20, 0}, {-2, 0, 15}, {-2, -3, 14}, {-0.35, 0.02, 0.95}, {1, 0, 9}, {-2, 0, -6}};
        const Key kick{{0, -5, -5}, {-16, 10, -4}, {-5, 9, 11}, {8, 2, 4}, {-0.2, 0.9, 0.6}, {1, 4, 8}, {-2, 2, -8}};
        const Key down{{0, -6, -3}, {0, 20, 0}, {-6, 0, 13}, {7, -8, 1}, {-0.4, 0.25, 0.9}, {1, 0, 6}, {-1, 0, -5}};
        out.push_back(clip(
            "strike4", "combat_slash_4", false, 0.5,
            {{0, turn.spun(-150)}, {0.06, set}, {0.1, fired(set, 42)}, {0.17, kick}, {0.26, down}, {0.38, ready}}));
        out.push_back(clip("heavy", "combat_heavy", false, 0.8,
                           {{0, set},
                            {0.14, between(set, ready, -0.2)},
                            {0.217, fired(set, 52)},
                            {0.3, kick},
                            {0.42, down},
                            {0.6, ready}}));
    }
    {  // Pulse: the free hand feeds it.
        const Key load{{0, -5, -2}, {4, 4, 0}, {0, -4, 12}, {-4, -4, 13}, {-0.1, 0.5, 0.9}, {1, 0, 6}, {-1, 0, -5}};
        const Key full{{0, -7, -3}, {8, -10, -4}, {-4, -7, 7}, {0, -5, 11}, {-0.1, 0.35, 1}, {1, 2, 6}, {-1, 0, -5}};
        const Key send{{0, -7, 3}, {10, 30, 0}, {-7, 0, 14}, {9, -2, -8}, {-0.5, 0.05, 0.85}, {1, 0, 10}, {-1, 1, -6}};
        const Key kick{{0, -5, -1}, {-8, 20, -2}, {-6, 5, 12}, {9, -2, -6}, {-0.4, 0.5, 0.8}, {1, 3, 8}, {-1, 0, -5}};
        out.push_back(clip("pulse", "combat_pulse", false, 0.6,
                           {{0, load}, {0.1, full}, {0.2, fired(send, 42)}, {0.28, kick}, {0.44, ready}}));
    }
    return out;
}

}  // namespace art
