/*
 * Sine by series, hashed chance with the soft noise built on it, and the turns that use the sine.
 */
#include "art/core/numbers.h"

namespace art {

double sine(double degrees) {
    double t = degrees / 360, sign = 1;
    // Folds any angle into a quarter turn, where the series is short: 210° becomes 30° with sign
    // −1, so −0.5.
    t -= std::floor(t);
    if (t >= 0.5) t -= 0.5, sign = -1;
    if (t > 0.25) t = 0.5 - t;
    const double a = t * 2 * engine::pi, q = a * a;
    return sign * a * (1 - q / 6 * (1 - q / 20 * (1 - q / 42 * (1 - q / 72 * (1 - q / 110 * (1 - q / 156))))));
}

double chance(int a, int b, int c) {
    std::uint32_t h = static_cast<std::uint32_t>(a) * 0x9E3779B1u ^ static_cast<std::uint32_t>(b) * 0x85EBCA77u ^
                      static_cast<std::uint32_t>(c) * 0xC2B2AE3Du;
    h = (h ^ (h >> 15)) * 0x2C1B3C6Du;
    h = (h ^ (h >> 12)) * 0x297A2D39u;
    // The upper 24 bits over 2^24: always below 1.
    return ((h ^ (h >> 15)) >> 8) / 16777216.0;
}

double noise(double x, double y, int seed, int period) {
    const int ix = static_cast<int>(std::floor(x)), iy = static_cast<int>(std::floor(y));
    auto at = [&](int i, int j) {
        // The second remainder brings negative cells into range: −1 with period 8 is 7.
        return chance((i % period + period) % period, (j % period + period) % period, seed);
    };
    const double tx = smooth_step(0, 1, x - ix), ty = smooth_step(0, 1, y - iy);
    return mix(mix(at(ix, iy), at(ix + 1, iy), tx), mix(at(ix, iy + 1), at(ix + 1, iy + 1), tx), ty);
}

// The axis must have length 1.
Vec3 turned(Vec3 v, Vec3 axis, double degrees) {
    const double c = cosine(degrees), s = sine(degrees);
    return v * c + cross(axis, v) * s + axis * (dot(axis, v) * (1 - c));
}

Axes yaw(double degrees) {
    const double c = cosine(degrees), s = sine(degrees);
    return {{c, 0, -s}, {0, 1, 0}, {s, 0, c}};
}
Axes pitch(double degrees) {
    const double c = cosine(degrees), s = sine(degrees);
    return {{1, 0, 0}, {0, c, s}, {0, -s, c}};
}
Axes roll(double degrees) {
    const double c = cosine(degrees), s = sine(degrees);
    return {{c, s, 0}, {-s, c, 0}, {0, 0, 1}};
}
// y keeps to `up`; z is the hint without its share along `up`. The hint must not be parallel to
// `up`.
Axes along(Vec3 up, Vec3 hint) {
    const Vec3 y = unit(up), x = unit(cross(y, hint));
    return {x, y, cross(x, y)};
}

}  // namespace art
