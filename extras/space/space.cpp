/*
 * Does the arithmetic of turns and places. A Quaternion becomes a Basis of three columns,
 * to_quaternion() leads back, and a Space adds an origin; its rows() are what a shader reads.
 * Normalizing something without length gives the zero vector or the unturned state instead of a
 * division by zero. The inverses have no such way out and need a determinant other than zero.
 */
#include "extras/space/space.h"

namespace engine::model {

Vec3 normalized(Vec3 v) {
    const double length = v.length();
    return length > 0 ? v * (1 / length) : Vec3();
}
Vec3 scaled(Vec3 v, Vec3 by) { return {v.x * by.x, v.y * by.y, v.z * by.z}; }

Quaternion Quaternion::normalized() const {
    const double length = std::sqrt(x * x + y * y + z * z + w * w);
    return length > 0 ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion();
}

Quaternion Quaternion::around(Vec3 axis, double radians) {
    const Vec3 way = model::normalized(axis) * std::sin(radians / 2);
    return {way.x, way.y, way.z, std::cos(radians / 2)};
}

Quaternion slerp(Quaternion from, Quaternion to, double amount) {
    double alike = from.x * to.x + from.y * to.y + from.z * to.z + from.w * to.w;
    // A quaternion and its negative are the same turn, so a negative likeness is flipped to go the
    // shorter way.
    const double side = alike < 0 ? -1 : 1;
    alike = std::min(1.0, alike * side);
    double a = 1 - amount, b = amount;
    // For nearly equal turns sin(angle) comes close to zero, so the plain linear weights stay.
    if (alike < 0.9999) {
        const double angle = std::acos(alike), whole = std::sin(angle);
        a = std::sin(a * angle) / whole, b = std::sin(b * angle) / whole;
    }
    b *= side;
    return Quaternion{a * from.x + b * to.x, a * from.y + b * to.y, a * from.z + b * to.z, a * from.w + b * to.w}
        .normalized();
}

Basis::Basis(Quaternion turn, Vec3 scale) {
    const auto [a, b, c, w] = turn;
    x = Vec3(1 - 2 * (b * b + c * c), 2 * (a * b + c * w), 2 * (a * c - b * w)) * scale.x;
    y = Vec3(2 * (a * b - c * w), 1 - 2 * (a * a + c * c), 2 * (b * c + a * w)) * scale.y;
    z = Vec3(2 * (a * c + b * w), 2 * (b * c - a * w), 1 - 2 * (a * a + b * b)) * scale.z;
}

// The way must be neither zero nor vertical, as the cross product with up would then give no
// right.
Basis Basis::looking(Vec3 way) {
    const Vec3 back = model::normalized(way * -1), right = model::normalized(cross({0, 1, 0}, back));
    return {right, cross(back, right), back};
}

Basis Basis::inverse() const {
    const double part = 1 / determinant();
    const Vec3 a = cross(y, z) * part, b = cross(z, x) * part, c = cross(x, y) * part;
    return {{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}};
}

Quaternion to_quaternion(const Basis& m) {
    // The largest part first, so that nothing is divided by almost nothing.
    const double parts[] = {1 + m.x.x - m.y.y - m.z.z, 1 - m.x.x + m.y.y - m.z.z, 1 - m.x.x - m.y.y + m.z.z,
                            1 + m.x.x + m.y.y + m.z.z};
    const auto largest = std::max_element(std::begin(parts), std::end(parts)) - std::begin(parts);
    const double a = m.y.z - m.z.y, b = m.z.x - m.x.z, c = m.x.y - m.y.x;
    const double xy = m.x.y + m.y.x, xz = m.z.x + m.x.z, yz = m.y.z + m.z.y;
    // For a pure turn each candidate is the quaternion times four times its largest part, which
    // normalizing removes: without a turn, {0, 0, 0, 4} becomes {0, 0, 0, 1}.
    const Quaternion found = largest == 0   ? Quaternion{parts[0], xy, xz, a}
                             : largest == 1 ? Quaternion{xy, parts[1], yz, b}
                             : largest == 2 ? Quaternion{xz, yz, parts[2], c}
                                            : Quaternion{a, b, c, parts[3]};
    return found.normalized();
}

Space Space::inverse() const {
    const Basis back = basis.inverse();
    // This is place = basis * p + origin solved for p, so the origin goes through the inverted
    // basis as well.
    return {back, back * (origin * -1)};
}

// Turns columns into rows, so that a shader gets x as the dot of the first row with (p, 1).
std::array<std::array<float, 4>, 3> Space::rows() const {
    const auto row = [](double a, double b, double c, double d) {
        return std::array{float(a), float(b), float(c), float(d)};
    };
    return {row(basis.x.x, basis.y.x, basis.z.x, origin.x), row(basis.x.y, basis.y.y, basis.z.y, origin.y),
            row(basis.x.z, basis.y.z, basis.z.z, origin.z)};
}

}  // namespace engine::model
