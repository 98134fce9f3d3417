#pragma once
// Light as factors of what it falls on; a colour channel may exceed 1.
#include "engine/base/geometry.h"

namespace game {

struct Light {
    double r = 0, g = 0, b = 0;

    friend Light operator+(Light a, Light b) { return {a.r + b.r, a.g + b.g, a.b + b.b}; }
    friend Light operator*(Light a, double f) { return {a.r * f, a.g * f, a.b * f}; }
    friend bool operator==(const Light&, const Light&) = default;

    static Light of(engine::Color color, double energy = 1) {
        return {color.r * energy, color.g * energy, color.b * energy};
    }
    engine::Color tint() const {  // for sprites, whose tints end at 1
        return {float(std::min(r, 1.0)), float(std::min(g, 1.0)), float(std::min(b, 1.0)), 1};
    }
};

}  // namespace game
