#pragma once
// Numbers that are the same, bit for bit, on every machine: only exact operations (+ − × ÷, root, floor) and our own
// sine. Angles are in degrees. Axes: x right, y up, z toward the viewer.
#include <algorithm>
#include <cmath>
#include <cstdint>

#include "engine/base/geometry.h"

namespace art {

using engine::Vec3;

double sine(double degrees);
inline double cosine(double degrees) { return sine(degrees + 90); }

// Chance without state, 0 to 1: the same place always gets the same number.
double chance(int a, int b = 0, int c = 0);
// Soft chance between whole places; with a period it repeats after so many cells.
double noise(double x, double y, int seed, int period = 1 << 20);

inline int whole(double v) { return static_cast<int>(std::floor(v + 0.5)); }
inline double mix(double a, double b, double t) { return a + (b - a) * t; }
inline double smooth_step(double low, double high, double v) {
    double t = std::clamp((v - low) / (high - low), 0.0, 1.0);
    return t * t * (3 - 2 * t);
}

inline Vec3 mix(Vec3 a, Vec3 b, double t) { return a + (b - a) * t; }
inline Vec3 unit(Vec3 a) {
    double l = a.length();
    return l > 1e-9 ? a * (1 / l) : Vec3{0, 1, 0};
}
Vec3 turned(Vec3 v, Vec3 axis, double degrees);

// Three directions at right angles; axes * v leads out of the frame, axes.into(v) back into it.
struct Axes {
    Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};

    friend Vec3 operator*(const Axes& a, Vec3 v) { return a.x * v.x + a.y * v.y + a.z * v.z; }
    friend Axes operator*(const Axes& a, const Axes& b) { return {a * b.x, a * b.y, a * b.z}; }
    Vec3 into(Vec3 v) const { return {dot(x, v), dot(y, v), dot(z, v)}; }
};
Axes yaw(double degrees);    // + turns the front toward +x
Axes pitch(double degrees);  // + leans forward
Axes roll(double degrees);   // + tips the top toward −x
Axes along(Vec3 up, Vec3 hint);

// Axes at a place: something that solids can hang on.
struct Frame {
    Vec3 at;
    Axes axes;
    Vec3 operator()(Vec3 p) const { return at + axes * p; }
};

}  // namespace art
