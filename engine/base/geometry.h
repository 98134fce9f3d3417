/*
 * Gives small value types for points, boxes and colours, with the arithmetic on them. They share
 * no state: an operation returns a new value, apart from += and -=, which assign to their left
 * side. The arithmetic of the vectors doesn't check its input, so NaN and infinity pass through
 * it, and is_finite finds them in a Vec3.
 */
#pragma once
// Points, boxes and colours. Screen space: x right, y down, in logical pixels. World space: metres, y up.
#include <algorithm>
#include <cmath>
#include <cstdint>

namespace engine {

struct Vec2 {
    double x = 0, y = 0;

    constexpr Vec2() = default;
    constexpr Vec2(double across, double down) : x(across), y(down) {}
    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec2 operator*(Vec2 a, double f) { return {a.x * f, a.y * f}; }
    friend Vec2 operator/(Vec2 a, double f) { return {a.x / f, a.y / f}; }
    friend bool operator==(Vec2, Vec2) = default;
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    double length() const { return std::hypot(x, y); }
};
inline double dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }

struct Vec3 {
    double x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(double east, double up, double south) : x(east), y(up), z(south) {}
    friend Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Vec3 operator*(Vec3 a, double f) { return {a.x * f, a.y * f, a.z * f}; }
    friend bool operator==(Vec3, Vec3) = default;
    Vec3& operator+=(Vec3 b) { return *this = *this + b; }
    double length() const { return std::sqrt(x * x + y * y + z * z); }
};
inline double dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// Right-handed: (1, 0, 0) with (0, 1, 0) gives (0, 0, 1). Swapping the arguments turns the sign,
// and parallel vectors give zero.
inline Vec3 cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }

struct Rect {
    double x = 0, y = 0, width = 0, height = 0;

    friend bool operator==(const Rect&, const Rect&) = default;
    double right() const { return x + width; }
    double bottom() const { return y + height; }
    Vec2 position() const { return {x, y}; }
    Vec2 size() const { return {width, height}; }
    Vec2 center() const { return {x + width / 2, y + height / 2}; }
    bool empty() const { return width <= 0 || height <= 0; }
    // The right and lower edges belong to the neighbour.
    bool contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < right() && p.y < bottom(); }
    // A negative amount shrinks the box and isn't clamped: a width of 10 grown by -6 becomes -2,
    // which empty() counts as empty.
    Rect grown(double by) const { return {x - by, y - by, width + 2 * by, height + 2 * by}; }
    Rect moved(Vec2 by) const { return {x + by.x, y + by.y, width, height}; }
    // Boxes that don't meet give a width or height of 0, never a negative one, so empty() tells.
    // For x from 0 to 10 and from 20 to 24, left is 20 and 10 - 20 is raised to 0.
    Rect intersection(const Rect& o) const {
        double left = std::max(x, o.x), top = std::max(y, o.y);
        return {left, top, std::max(0.0, std::min(right(), o.right()) - left),
                std::max(0.0, std::min(bottom(), o.bottom()) - top)};
    }
};

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    // 0xrrggbb, as palettes are written.
    static constexpr Color rgb(std::uint32_t hex, float alpha = 1) {
        // 0xff8000 gives 1, 128 / 255 and 0. Bits above the lower 24 are dropped, so alpha comes
        // from the parameter alone.
        return {static_cast<float>(hex >> 16 & 255) / 255, static_cast<float>(hex >> 8 & 255) / 255,
                static_cast<float>(hex & 255) / 255, alpha};
    }
    friend bool operator==(const Color&, const Color&) = default;
    // Part by part, alpha too, so the default opaque white leaves the other colour as it is.
    friend Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
    Color faded(float opacity) const { return {r, g, b, a * opacity}; }
};

inline bool is_finite(Vec3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

inline constexpr double pi = 3.14159265358979323846;

// t isn't clamped: below 0 or above 1 the result lies beyond a or b.
inline double lerp(double a, double b, double t) { return a + (b - a) * t; }
// Never negative, also for a negative value.
inline double positive_modulo(double value, double by) {
    // fmod keeps the sign of the value: -30 by 360 leaves -30, and adding 360 gives 330. The
    // divisor has to be positive; 0 gives NaN.
    double rest = std::fmod(value, by);
    return rest < 0 ? rest + by : rest;
}

}  // namespace engine
