// Three ways to fight with a blade. The sword leads from the shoulder and leaves the left hand free for a second one,
// the light sword fences sideways at arm's length, and the great form is swung from the hips with both hands.
#include "art/figures/keys.h"

namespace art {

std::vector<Clip> sword_fight() {
    const Vec3 front{-2, 0, 6}, rear{2, 0, -6}, heel{2, 2, -6}, lunge{-2, 0, 13};
    const Key ready{{0, -4, 0}, {10, -6, 0}, {-5, -8, 10}, {6, -8, 8}, {-0.4, 0.9, 0.4}, front, rear};
    const Key home{{0, -5, 1},       {10, 4, 0}, {-6, -6, 11}, {8, -8, 4},
                   {-0.4, 0.7, 0.7}, {-2, 3, 9}, rear};  // on the way back to it
    std::vector<Clip> out{guard(ready)};
    Pose from = ready;  // each blow begins where the one before it ends
    {                   // From the right, level.
        const Key wound{{0, -4, -4}, {-4, -50, -6}, {-10, 0, -7}, {3, -5, 12}, {-0.3, 0.3, -1}, {-2, 5, 5}, rear};
        const Key hit{{0, -7, 4}, {14, 10, 4}, {-3, -2, 15}, {10, -6, -2}, {-0.4, 0.05, 1}, lunge, heel};
        const Key through{{0, -8, 5}, {16, 46, 6}, {6, -4, 14}, {12, -4, -6}, {1, 0, 0.15}, lunge, heel};
        const Key back{{0, -6, 1}, {14, 44, 6}, {9, -10, 9}, {7, -8, 2}, {1, -0.2, 0.2}, front, rear};
        out.push_back(strike("strike1", "combat_slash_1", light, from, wound, swept(hit.faces(effort), wound, 80),
                             swept(through.second({0.2, 0.5, -1}).faces(effort), hit, 130), back));
        from = out.back().frames.back().pose;
    }
    {  // Back again and up, until the fighter stands tall.
        const Key wound{{0, -10, 0}, {22, 58, 8}, {10, -12, 7}, {6, -7, 5}, {0.9, -0.25, -0.4}, {-2, 4, 7}, rear};
        const Key hit{{0, -4, 3}, {4, 4, -2}, {-3, -1, 15}, {10, -6, -3}, {-0.1, 0.1, 1}, {-2, 0, 10}, heel};
        const Key through{{0, -2, 3}, {-10, -30, -8}, {-10, 5, 11}, {11, -6, 0}, {-0.85, 0.7, 0.3}, {-2, 0, 10}, heel};
        const Key back{{0, -11, -1}, {22, -10, 0}, {-6, -5, 10}, {5, -8, 9}, {-0.6, 0.9, 0.3}, front, rear};
        out.push_back(strike("strike2", "combat_slash_2", light, from, wound, swept(hit.faces(effort), wound, 90),
                             swept(through.faces(effort), hit, 130), back));
        from = out.back().frames.back().pose;
    }
    {  // A hop, and down with all the weight.
        const Key wound{{0, 8, 1}, {-18, -14, -4}, {-10, 12, 1}, {11, 4, 7}, {-0.5, 1, -0.4}, {-1, 15, 6}, {1, 9, -8}};
        const Key hit{{0, -4, 5}, {22, 6, 0}, {-1, 3, 15}, {11, -2, -6}, {-0.15, 0.5, 1}, {-2, 0, 11}, {2, 2, -8}};
        const Key through{{0, -11, 6}, {36, 10, 0}, {2, -5, 14}, {12, -2, -9}, {0, -0.25, 1}, {-2, 0, 11}, {2, 2, -8}};
        const Key back{{0, -9, 0}, {16, -50, -4}, {-10, -6, -6}, {4, -7, 11}, {0.05, 0, -1}, front, rear};
        out.push_back(strike("strike3", "combat_slash_3", third, from, wound, swept(hit.faces(effort), wound, 100),
                             swept(through.second({0.4, 0.6, -1}).faces(effort), hit, 130), back));
        from = out.back().frames.back().pose;
    }
    {  // Once around on one foot, with the arm as far out as it goes.
        const Key wound{{0, -6, 2}, {14, -30, 0}, {-12, -4, 1}, {8, -6, 9}, {-1, 0.1, 0}, {-2, 8, 8}, {1, 0, 0}};
        const Key hit{{0, -7, 6}, {14, 0, 4}, {-4, -2, 15}, {13, -1, -3}, {-0.5, 0, 1}, {-2, 0, 14}, {2, 2, -6}};
        const Key through{{0, -9, 7}, {18, 46, 8}, {6, -3, 14}, {14, -1, -5}, {1, 0.1, 0.1}, {-2, 0, 14}, {2, 3, -6}};
        Pose ring = swept(hit.faces(effort), wound, 230);
        ring.arc = {0, 1, -0.05};
        out.push_back(strike("strike4", "combat_slash_4", fourth, from, wound.spun(-150), ring,
                             swept(through.second({0.6, 0.2, -1}).faces(effort), hit, 150), home));
        from = ready;
    }
    {  // Heavy: drawn from far behind, and up until the feet leave the ground.
        const Key wound{{0, -13, -2}, {28, -62, -6}, {-9, -10, -8}, {3, -5, 12}, {-0.2, 0, -1}, {-2, 3, 8}, rear};
        const Key hit{{0, -7, 5}, {10, 6, 4}, {-3, -4, 15}, {11, -5, -4}, {-0.3, -0.1, 1}, {-2, 0, 12}, heel};
        const Key through{{0, 8, 6}, {-20, 26, 8}, {-5, 14, 7}, {13, -3, -6}, {-0.3, 1, 0.25}, {-2, 14, 9}, {2, 7, -4}};
        Pose low = swept(hit.faces(effort), wound, 120);
        low.arc = {0, 1, 0.2};
        out.push_back(
            strike("heavy", "combat_heavy", fourth, from, wound, low, swept(through.faces(effort), hit, 140), home));
    }
    {  // Pulse: light gathers along the blade and is sent off its point.
        const Key gather{{0, -5, -1}, {4, -20, 0}, {-5, -2, 12}, {3, -3, 13}, {-0.2, 1, 0.15}, front, rear};
        const Key draw{{0, -8, -5}, {4, -40, -4}, {-12, 6, 0}, {3, -2, 13}, {-0.3, 0.05, 1}, {-2, 4, 4}, rear};
        const Key send{{0, -9, 6}, {18, 34, 0}, {-8, 0, 14}, {12, -1, -9}, {-0.1, 0.05, 1}, {-2, 0, 14}, heel};
        const Key held{{0, -8, 5}, {14, 30, 0}, {-8, 0, 13}, {11, -3, -8}, {-0.1, 0.2, 1}, {-2, 0, 14}, heel};
        out.push_back(clip("pulse", "combat_pulse", false, 0.6,
                           {{0, gather},
                            {0.1, draw},
                            {0.2, swept(send.second({0.4, 0.3, -1}).faces(effort), draw, 12)},
                            {0.34, held.second({0.4, 0.3, -1})},
                            {0.46, home}}));
    }
    {  // Shot: a flick of the wrist.
        const Key cock{{0, -4, -1}, {2, -30, -2}, {-10, 4, 4}, {6, -7, 9}, {-0.8, 0.9, -0.1}, front, rear};
        const Key flick{{0, -5, 3}, {14, 10, 0}, {-4, 0, 15}, {10, -7, -2}, {-0.3, 0.1, 1}, front, heel};
        const Key low{{0, -5, 2}, {14, 12, 0}, {-3, -5, 14}, {9, -8, 0}, {-0.2, -0.1, 1}, front, heel};
        out.push_back(clip("shot", "combat_pulse_cast_v1", false, 0.4,
                           {{0, cock}, {0.08, swept(flick.faces(effort), cock, 80)}, {0.16, low}, {0.28, home}}));
    }
    return out;
}

std::vector<Clip> saber_fight() {
    const Vec3 front{2, 0, 8}, rear{-2, 0, -8}, heel{-2, 2, -8}, lunge{2, 0, 15};
    const Key ready{{0, -6, -1}, {2, 40, 0}, {-9, -7, 11}, {8, 3, -11}, {-0.25, 0.45, 0.9}, front, rear};
    const Key home{{0, -8, 2},       {8, 42, 0}, {-9, -5, 11}, {9, 2, -11},
                   {-0.2, 0.4, 0.9}, {2, 4, 13}, rear};  // on the way back to it
    std::vector<Clip> out{guard(ready)};
    Pose from = ready;  // each blow begins where the one before it ends
    {                   // Down across, from over the right shoulder.
        const Key wound{{0, -4, -4}, {-10, -14, -8}, {-11, 10, 0}, {10, -3, 7}, {-0.8, 0.8, -0.3}, {2, 6, 7}, rear};
        const Key hit{{0, -8, 4}, {12, 30, 4}, {-7, 1, 14}, {9, 1, -10}, {-0.25, 0.35, 1}, lunge, heel};
        const Key through{{0, -10, 5}, {20, 56, 8}, {0, -10, 12}, {10, 4, -11}, {0.8, -0.3, 0.7}, lunge, heel};
        const Key back{{0, -9, 1}, {14, 58, 4}, {4, -11, 9}, {9, 1, -10}, {1, -0.2, 0.2}, front, rear};
        out.push_back(strike("strike1", "combat_slash_1", light, from, wound, swept(hit.faces(effort), wound, 100),
                             swept(through.faces(effort), hit, 120), back));
        from = out.back().frames.back().pose;
    }
    {  // Turned in the wrist, and up again on the other side.
        const Key wound{{0, -9, 0}, {12, 64, 6}, {5, -9, 9}, {8, 0, -9}, {0.8, -0.15, -0.5}, {2, 4, 8}, rear};
        const Key hit{{0, -6, 4}, {2, 36, -2}, {-9, -2, 13}, {9, -1, -11}, {-0.1, 0, 1}, {2, 0, 13}, heel};
        const Key through{{0, -3, 4}, {-12, 6, -8}, {-12, 8, 9}, {11, -6, -7}, {-0.8, 0.8, 0.3}, {2, 0, 13}, heel};
        const Key back{{0, -8, 0}, {6, 20, 0}, {-9, 9, 8}, {9, -5, -6}, {-0.5, 0.9, 0}, front, rear};
        out.push_back(strike("strike2", "combat_slash_2", light, from, wound, swept(hit.faces(effort), wound, 100),
                             swept(through.faces(effort), hit, 130), back));
        from = out.back().frames.back().pose;
    }
    {  // The left foot passes, the blade circles overhead and cuts level from the left.
        const Key wound{{0, -7, 3}, {8, 54, 8}, {8, 0, 11}, {8, -7, -6}, {1, 0.2, 0}, front, {-2, 7, 2}};
        const Key hit{{0, -7, 7}, {8, 0, 0}, {-4, -1, 15}, {11, -3, -4}, {-0.2, 0, 1}, {2, 2, 6}, {1, 0, 17}};
        const Key through{{0, -9, 8}, {8, -44, -8}, {-13, -1, 8}, {12, -1, 4}, {-1, 0.1, 0.35}, {2, 3, 6}, {1, 0, 17}};
        const Key back{{0, -7, -3}, {0, 10, 0}, {-9, -4, 3}, {9, -2, 4}, {-0.2, 0.2, 1}, front, rear};
        out.push_back(strike("strike3", "combat_slash_3", third, from, wound, swept(hit.faces(effort), wound, 110),
                             swept(through.faces(effort), hit, 130), back));
        from = out.back().frames.back().pose;
    }
    {  // The lunge: one line from the heel to the point.
        const Key wound{{0, -9, -7}, {-8, -24, -8}, {-10, -2, -6}, {4, 0, 14}, {-0.1, 0.1, 1}, {2, 7, 4}, rear};
        const Key hit{{0, -12, 7}, {24, 52, 4}, {-12, 2, 11}, {11, 4, -12}, {0, 0.05, 1}, {2, 0, 20}, {-2, 2, -9}};
        const Key through{{0, -13, 9}, {28, 58, 4}, {-13, 3, 10}, {11, 5, -12}, {0, 0.03, 1}, {2, 0, 20}, {-2, 3, -9}};
        out.push_back(strike("strike4", "combat_slash_4", fourth, from, wound, swept(hit.faces(effort), wound, 14),
                             swept(through.faces(effort), hit, 8), home));
        from = ready;
    }
    {  // Heavy: off the ground, around once, and down.
        const Key crouch{{0, -12, 0}, {22, 40, 0}, {-2, -11, 10}, {8, -7, -6}, {0.8, -0.1, 0.6}, front, rear};
        const Key wound{{0, 11, 2}, {4, -20, -6}, {-13, 4, 2}, {12, 5, 2}, {-1, 0.5, 0}, {1, 20, 7}, {-1, 13, -7}};
        const Key hit{{0, -5, 5}, {22, 24, 0}, {-6, 5, 14}, {11, 3, -8}, {-0.2, 0.5, 1}, {2, 0, 13}, {-3, 1, -8}};
        const Key through{{0, -13, 6}, {34, 44, 4}, {-4, -7, 13}, {11, 5, -11}, {0, -0.2, 1}, {2, 0, 13}, {-3, 2, -8}};
        out.push_back(strike("heavy", "combat_heavy", fourth, crouch, wound.spun(-130),
                             swept(hit.faces(effort), wound, 120), swept(through.faces(effort), hit, 140), home));
    }
    {
        const Key salute{{0, -3, -1}, {-2, 20, 0}, {-5, 0, 12}, {9, -5, -6}, {-0.15, 1, 0.1}, front, rear};
        const Key draw{{0, -8, -6}, {0, -20, -4}, {-12, 7, 1}, {4, 1, 13}, {-0.2, 0.05, 1}, {2, 5, 6}, rear};
        const Key send{{0, -10, 5}, {14, 48, 2}, {-11, 2, 12}, {10, 6, -11}, {0, 0.1, 1}, lunge, heel};
        const Key held{{0, -9, 4}, {10, 46, 2}, {-11, 2, 11}, {10, 4, -11}, {0, 0.25, 1}, lunge, heel};
        out.push_back(
            clip("pulse", "combat_pulse", false, 0.6,
                 {{0, salute}, {0.1, draw}, {0.2, swept(send.faces(effort), draw, 12)}, {0.34, held}, {0.46, home}}));
        const Key cock{{0, -6, -2}, {0, 30, 0}, {-11, 2, 9}, {8, 2, -10}, {-0.7, 0.9, 0.2}, front, rear};
        const Key flick{{0, -7, 2}, {8, 46, 0}, {-11, 0, 12}, {9, 4, -11}, {-0.05, 0.05, 1}, front, heel};
        out.push_back(clip("shot", "combat_pulse_cast_v1", false, 0.4,
                           {{0, cock}, {0.08, swept(flick.faces(effort), cock, 70)}, {0.18, home}, {0.3, ready}}));
    }
    return out;
}

std::vector<Clip> great_fight() {
    constexpr Beat wave{0.117, 0.42};  // in this form a blow follows the other faster
    const Vec3 front{-3, 0, 7}, rear{3, 0, -7}, heel{3, 2, -7}, lunge{-3, 0, 14};
    auto both = [](Vec3 hips, Vec3 chest, Vec3 hands, Vec3 blade, Vec3 foot0, Vec3 foot1) {
        return Key{hips, chest, hands, {}, blade, foot0, foot1}.two_handed();
    };
    const Key ready = both({0, -6, 0}, {8, -24, -4}, {3, -3, 10}, {-0.65, 0.9, -0.1}, front, rear);
    const Key home =
        both({0, -7, 1}, {10, -12, 0}, {4, -4, 12}, {-0.6, 0.8, 0.5}, {-3, 3, 10}, rear);  // on the way back to it
    std::vector<Clip> out{guard(ready)};
    Pose from = ready;  // each blow begins where the one before it ends
    {                   // All the way round from the right.
        const Key wound = both({0, -6, -5}, {0, -52, -8}, {3, -3, 11}, {-1, 0.45, 0.05}, {-3, 6, 5}, rear);
        const Key hit = both({0, -9, 4}, {18, 0, 6}, {7, -4, 13}, {-0.4, 0.05, 1}, lunge, heel);
        const Key through = both({0, -10, 6}, {20, 46, 10}, {10, -4, 12}, {1, 0.1, 0.1}, lunge, heel);
        const Key back = both({0, -9, 2}, {20, 52, 8}, {10, -10, 9}, {1, -0.15, 0.1}, front, rear);
        out.push_back(strike("strike1", "combat_slash_1", wave, from, wound, swept(hit.faces(effort), wound, 100),
                             swept(through.faces(effort), hit, 140), back));
        from = out.back().frames.back().pose;
    }
    {  // From low on the left to high on the right.
        const Key wound = both({0, -12, 1}, {26, 62, 10}, {10, -11, 8}, {0.9, -0.1, -0.4}, {-3, 5, 8}, rear);
        const Key hit = both({0, -5, 4}, {6, 4, -2}, {6, -3, 13}, {-0.1, 0.1, 1}, {-3, 0, 12}, heel);
        const Key through = both({0, -4, 3}, {-12, -32, -8}, {4, 5, 13}, {-0.9, 0.7, 0.4}, {-3, 0, 12}, heel);
        const Key back = both({0, -12, -2}, {14, -18, 0}, {4, -3, 12}, {-0.7, 0.9, 0.1}, front, rear);
        out.push_back(strike("strike2", "combat_slash_2", wave, from, wound, swept(hit.faces(effort), wound, 110),
                             swept(through.faces(effort), hit, 140), back));
        from = out.back().frames.back().pose;
    }
    {  // Over the head and down to the ground.
        const Key wound = both({0, 10, 1}, {-16, -22, -8}, {3, 8, 13}, {-0.65, 1, -0.3}, {-2, 18, 7}, {2, 11, -7});
        const Key hit = both({0, -5, 5}, {24, 0, 0}, {7, 2, 14}, {-0.1, 0.5, 1}, {-3, 0, 11}, {3, 1, -9});
        const Key through = both({0, -14, 6}, {38, 0, 0}, {8, -2, 14}, {0, -0.25, 1}, {-4, 0, 11}, {4, 2, -9});
        const Key back = both({0, -10, 0}, {16, -48, -6}, {7, -11, 10}, {0.2, 0.05, -1}, front, rear);
        out.push_back(strike("strike3", "combat_slash_3", wave, from, wound, swept(hit.faces(effort), wound, 120),
                             swept(through.faces(effort), hit, 140), back));
        from = out.back().frames.back().pose;
    }
    {  // The weight of the blade turns the fighter.
        const Key wound = both({0, -7, 1}, {12, -20, 0}, {5, -4, 13}, {-1, 0.1, 0.3}, {-3, 8, 8}, {2, 0, 0});
        const Key hit = both({0, -9, 6}, {18, 0, 4}, {7, -3, 13}, {-0.4, 0.1, 1}, lunge, heel);
        const Key through = both({0, -11, 7}, {20, 46, 10}, {10, -3, 12}, {1, 0.2, 0.05}, lunge, heel);
        Pose ring = swept(hit.faces(effort), wound, 250);
        ring.arc = {0, 1, -0.05};
        out.push_back(strike("strike4", "combat_slash_4", wave, from, wound.spun(-160), ring,
                             swept(through.faces(effort), hit, 150), home));
        from = ready;
    }
    {  // Heavy: as high as one can jump, and the blade stays in the ground for a moment.
        const Key crouch = both({0, -13, -2}, {22, -40, -8}, {7, -11, 10}, {0.2, 0.05, -1}, front, rear);
        const Key wound = both({0, 15, 2}, {-20, -24, -8}, {3, 9, 13}, {-0.7, 1, -0.3}, {-2, 25, 7}, {2, 16, -7});
        const Key hit = both({0, -4, 6}, {26, 0, 0}, {7, 3, 14}, {-0.1, 0.6, 1}, {-3, 0, 12}, {3, 2, -8});
        const Key through = both({0, -15, 7}, {40, 0, 0}, {8, -1, 14}, {0, -0.25, 1}, {-4, 0, 12}, {5, 2, -8});
        out.push_back(strike("heavy", "combat_heavy", fourth, crouch, wound, swept(hit.faces(effort), wound, 130),
                             swept(through.faces(effort), hit, 150), home));
    }
    {
        const Key raise = both({0, -4, -1}, {-2, -10, 0}, {4, 0, 13}, {-0.3, 1, 0.2}, front, rear);
        const Key draw = both({0, -9, -5}, {4, -54, -8}, {3, -3, 11}, {-0.9, 0.5, -0.5}, {-3, 5, 5}, rear);
        const Key send = both({0, -10, 5}, {22, 10, 4}, {8, -2, 13}, {0, 0.05, 1}, lunge, heel);
        out.push_back(
            clip("pulse", "combat_pulse", false, 0.6,
                 {{0, raise}, {0.1, draw}, {0.2, swept(send.faces(effort), draw, 120)}, {0.34, send}, {0.46, home}}));
        out.push_back(clip("shot", "combat_pulse_cast_v1", false, 0.4,
                           {{0, draw}, {0.08, swept(send.faces(effort), draw, 90)}, {0.18, send}, {0.29, home}}));
    }
    return out;
}

}  // namespace art
