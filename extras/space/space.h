#pragma once
// Places and turns in three dimensions: metres, x east, y up, z south.
#include <array>

#include "engine/base/geometry.h"

namespace engine::model {

Vec3 normalized(Vec3 v);  // of nothing: nothing
Vec3 scaled(Vec3 v, Vec3 by);

struct Quaternion {
    double x = 0, y = 0, z = 0, w = 1;

    Quaternion normalized() const;
    friend bool operator==(const Quaternion&, const Quaternion&) = default;
    static Quaternion around(Vec3 axis, double radians);
};
Quaternion slerp(Quaternion from, Quaternion to, double amount);  // the shorter way

// Three columns: where east, up and south lead.
struct Basis {
    Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};

    Basis() = default;
    Basis(Vec3 east, Vec3 up, Vec3 south) : x(east), y(up), z(south) {}
    explicit Basis(Quaternion turn, Vec3 scale = {1, 1, 1});
    static Basis looking(Vec3 way);  // along its -z, upright

    friend Vec3 operator*(const Basis& basis, Vec3 v) { return basis.x * v.x + basis.y * v.y + basis.z * v.z; }
    friend Basis operator*(const Basis& a, const Basis& b) { return {a * b.x, a * b.y, a * b.z}; }
    friend bool operator==(const Basis&, const Basis&) = default;
    double determinant() const { return dot(x, cross(y, z)); }
    Basis inverse() const;
};

Quaternion to_quaternion(const Basis& turn);  // of one that only turns

struct Space {
    Basis basis;
    Vec3 origin;

    friend Vec3 operator*(const Space& space, Vec3 point) { return space.basis * point + space.origin; }
    friend Space operator*(const Space& a, const Space& b) { return {a.basis * b.basis, a * b.origin}; }
    friend bool operator==(const Space&, const Space&) = default;
    Space inverse() const;
    std::array<std::array<float, 4>, 3> rows() const;  // as shaders take it
};

// As skeletons move: scaled, then turned, then put in its place.
struct Pose {
    Vec3 position;
    Quaternion rotation;
    Vec3 scale{1, 1, 1};

    Space space() const { return {Basis(rotation, scale), position}; }
    friend bool operator==(const Pose&, const Pose&) = default;
};

}  // namespace engine::model
