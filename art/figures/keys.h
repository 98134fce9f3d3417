#pragma once
// A pose as one line of a table, and clips made of such lines.
#include "art/figures/motion.h"

namespace art {

// root, lean, twist | right hand, left hand, blade | right foot, left foot | loose ends | axis and degrees of the trail
struct Key {
    Vec3 root;
    double lean, twist;
    Vec3 right, left, blade, foot0, foot1, sway, arc{};
    double sweep = 0;
};

inline Pose posed(const Key& k, Mood mood = calm_face) {
    Pose p;
    p.root = k.root, p.lean = k.lean, p.twist = k.twist, p.look = k.twist * 0.25;
    p.hand = {{k.right, k.left}}, p.blade = k.blade;
    p.foot = {{k.foot0, k.foot1}};
    p.sway = k.sway, p.arc = k.arc, p.sweep = k.sweep;
    p.mood = mood;
    return p;
}

// Wind-up, blow, follow-through.
inline Clip blow(const char* name, const char* source, const Key& wind_up, const Key& hit, const Key& through) {
    return {name, source, false, 0.42, {{0, posed(wind_up)}, {0.1, posed(hit, effort)}, {0.2, posed(through)}}};
}

inline Clip guard(const Key& high, const Key& low) {
    return {"combat", "combat_guard", true, 0.9, {{0, posed(high)}, {0.45, posed(low)}}};
}

}  // namespace art
