// Fighting with a blade. Each blow has a wind-up, the blow and a follow-through.
#include "art/figures/motion.h"

namespace art {
namespace {

// root, lean, twist | right hand, left hand, blade | right foot, left foot | loose ends | axis and degrees of the trail
struct Key {
    Vec3 root;
    double lean, twist;
    Vec3 right, left, blade, foot0, foot1, sway, arc{};
    double sweep = 0;
};

Pose posed(const Key& k) {
    Pose p;
    p.root = k.root, p.lean = k.lean, p.twist = k.twist, p.look = k.twist * 0.25;
    p.hand = {{k.right, k.left}}, p.blade = k.blade;
    p.foot = {{k.foot0, k.foot1}};
    p.sway = k.sway, p.arc = k.arc, p.sweep = k.sweep;
    p.mood = k.sweep > 0 ? effort : calm_face;
    return p;
}

Clip blow(const char* name, const char* source, const Key& wind_up, const Key& hit, const Key& through) {
    return {name, source, false, 0.42, {{0, posed(wind_up)}, {0.1, posed(hit)}, {0.2, posed(through)}}};
}

}  // namespace

std::vector<Clip> sword_fight() {
    const Key guard{{0, -3, 0}, 10, -18, {-4, -8, 9}, {7, -10, 5}, {0.15, 0.75, 0.6}, {-2, 0, -4}, {2, 0, 4}, {0, 2, -2}};
    Key guard_low = guard;
    guard_low.root.y = -3.8;
    guard_low.right.y -= 1;

    const Key charge{{0, -5, -1}, 14, -30, {-8, -4, -4}, {6, -7, 9}, {-0.5, 0.8, -0.3}, {-2, 0, -5}, {2, 0, 5}, {0, 5, 0}};
    const Key thrust{{0, -4, 6}, 16, 26, {2, -3, 15}, {7, -9, -6}, {0.1, 0.05, 1}, {-1, 0, 9}, {2, 0, -8}, {0, 8, -8}};

    return {
        {"combat", "combat_guard", true, 0.9, {{0, posed(guard)}, {0.45, posed(guard_low)}}},
        {"pulse", "combat_pulse", false, 0.6, {{0, posed(charge)}, {0.22, posed(thrust)}, {0.45, posed(guard)}}},
        // From the right.
        blow("strike1", "combat_slash_1",
             {{0, -2, -2}, -4, -42, {-9, -1, -6}, {6, -9, 7}, {-1, 0.6, 0}, {-1, 0, -5}, {1, 0, 4}, {0, 2, -2}},
             {{0, -3, 4}, 12, 30, {3, -4, 14}, {8, -11, -5}, {0.5, -0.05, 1}, {-1, 0, 8}, {2, 0, -6}, {-4, 6, -7}, {0, 1, 0.1}, 130},
             {{0, -3, 4}, 14, 44, {8, -7, 11}, {8, -11, -6}, {0, -0.35, 1}, {-1, 0, 8}, {2, 0, -6}, {0, 2, -2}}),
        // Back again, rising.
        blow("strike2", "combat_slash_2",
             {{0, -4, 3}, 14, 50, {10, -9, 9}, {6, -10, -4}, {0.2, -0.1, 1}, {-1, 0, 8}, {2, 0, -6}, {0, 2, -2}},
             {{0, -1, 5}, 2, -12, {-4, 2, 14}, {8, -8, -4}, {-0.5, 0.5, 1}, {-1, 0, 8}, {2, 0, -5}, {4, 6, -7}, {-0.35, -1, 0}, 130},
             {{0, 0, 5}, -4, -38, {-10, 7, 6}, {7, -8, 5}, {-0.7, 1, -0.2}, {-1, 0, 8}, {2, 0, -5}, {0, 2, -2}}),
        // From above with both hands.
        blow("strike3", "combat_slash_3",
             {{0, 1, 1}, -14, -8, {4, 13, -1}, {-3, 12, 1}, {-0.5, 0.9, -0.5}, {-1, 0, 2}, {2, 0, -4}, {0, 2, -2}},
             {{0, -4, 6}, 24, 4, {6, -3, 14}, {-8, -5, 13}, {0.05, 0.1, 1}, {-1, 0, -6}, {2, 0, 10}, {0, 9, -7}, {1, 0.34, 0}, 140},
             {{0, -6, 7}, 30, 4, {6, -8, 12}, {-8, -10, 11}, {0.05, -0.1, 1}, {-1, 0, -6}, {2, 0, 10}, {0, 4, -2}}),
        // The great turn.
        blow("strike4", "combat_slash_4",
             {{0, -6, 0}, 12, -60, {-9, 0, -6}, {4, -8, 9}, {-1, 0.5, 0.1}, {-2, 0, -6}, {2, 0, 6}, {0, 2, -2}},
             {{0, -2, 8}, 12, 45, {0, -2, 15}, {12, -4, -5}, {0.1, 0.1, 1}, {-1, 0, 12}, {2, 2, -8}, {-5, 7, -8}, {0, 1, -0.1}, 230},
             {{0, -9, 8}, 22, 58, {5, -3, 14}, {12, -2, -4}, {0.2, 0.1, 1}, {-1, 0, 12}, {2, 0, -9}, {0, 3, -3}}),
    };
}

}  // namespace art
