#pragma once
// What makes a picture out of things that stand about: a shade, one strong light, and lamps.
#include <algorithm>
#include <functional>
#include <vector>

#include "art/core/numbers.h"
#include "art/core/palette.h"

namespace art::gallery {

// A colour, or what light does to one: 1 leaves it as it is.
struct Light {
    double r = 0, g = 0, b = 0;

    friend Light operator+(Light a, Light b) { return {a.r + b.r, a.g + b.g, a.b + b.b}; }
    friend Light operator*(Light a, Light b) { return {a.r * b.r, a.g * b.g, a.b * b.b}; }
    friend Light operator*(Light a, double k) { return {a.r * k, a.g * k, a.b * k}; }
};
inline Light blend(Light a, Light b, double t) { return a * (1 - t) + b * t; }
inline Light at_least(Light a, Light b) { return {std::max(a.r, b.r), std::max(a.g, b.g), std::max(a.b, b.b)}; }
inline Light shown_as(Paint p) {
    const std::uint32_t hex = hex_of(p);
    return {(hex >> 16 & 255) / 255.0, (hex >> 8 & 255) / 255.0, (hex & 255) / 255.0};
}

struct Lamp {
    Vec3 at;
    Light light;
    double range;
    double shine = 0;  // radius of its glow in the air
};

struct Rig {
    Light shade{1, 1, 1};  // what everything gets
    Vec3 to_key;           // the one strong light, far away, and what it adds
    Light key;
    // Whether it gets to a place at all, through windows and gaps; and the same for shafts in the air, without bars.
    std::function<bool(Vec3)> open = [](Vec3) { return true; };
    std::function<bool(Vec3)> air = open;
    std::vector<Lamp> lamps;
    Light outdoors;  // if any: what rules behind the back wall
};

}  // namespace art::gallery
