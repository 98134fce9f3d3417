#pragma once
// Ways from one thing to another.
#include "engine/base/geometry.h"

namespace engine {

// From 0 to 1 like t, but gently at both ends; before and after that it stays.
inline double smooth(double t) {
    t = std::clamp(t, 0.0, 1.0);
    return t * t * (3 - 2 * t);
}

inline Color lerp(Color a, Color b, double t) {
    const auto part = [t](float from, float to) { return static_cast<float>(lerp(from, to, t)); };
    return {part(a.r, b.r), part(a.g, b.g), part(a.b, b.b), part(a.a, b.a)};
}

}  // namespace engine
