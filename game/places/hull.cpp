/*
 * Does the geometry of a yawed box. Points are turned into the box's own frame, where questions
 * about it become comparisons with its halves, and turned back for answers in the world. A box
 * that moves during a step can be asked for its pose partway.
 */
#include "game/places/hull.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Vec2;
using engine::Vec3;

// The result's y is the box's z. world() is the exact inverse, so a change to the signs here has
// to be made there too.
Vec2 Hull::local(Vec3 point) const {
    double dx = point.x - x, dz = point.z - z, c = std::cos(yaw), s = std::sin(yaw);
    return {dx * c - dz * s, dx * s + dz * c};
}

Vec3 Hull::world(Vec2 local, double y) const {
    double c = std::cos(yaw), s = std::sin(yaw);
    return {x + local.x * c + local.y * s, y, z - local.x * s + local.y * c};
}

bool Hull::is_crossed(Vec3 from, Vec3 to, Vec2 half) const {
    const Vec2 start = local(from), way = local(to) - start;
    // Whoever starts inside crosses nothing, so the box doesn't bar the way out of itself.
    if (std::abs(start.x) < half.x && std::abs(start.y) < half.y) return false;
    double enters = 0, leaves = 1;
    // Narrows the part of the way that lies between two opposite faces. From -3 to 3 with an edge
    // of 1, that is from 1/3 to 2/3.
    const auto clip = [&](double at, double along, double edge) {
        if (along == 0) {
            // Parallel to the faces and not between them: -1 is below any value of enters, so the
            // answer is no.
            if (std::abs(at) >= edge) leaves = -1;
            return;
        }
        const double a = (-edge - at) / along, b = (edge - at) / along;
        enters = std::max(enters, std::min(a, b));
        leaves = std::min(leaves, std::max(a, b));
    };
    clip(start.x, way.x, half.x);
    clip(start.y, way.y, half.y);
    return enters < leaves;
}

Hull Hull::at(double part) const {
    if (!previous) return *this;
    Hull hull = *this;
    // The shorter way round: from a yaw of 3 to -3 it turns by about 0.28, not by -6.
    double turn = std::remainder(yaw - previous->yaw, 2 * engine::pi);
    hull.x = engine::lerp(previous->x, x, part);
    hull.z = engine::lerp(previous->z, z, part);
    hull.yaw = previous->yaw + turn * part;
    return hull;
}

Hull Hull::read(const engine::JsonReader& json) {
    const auto is = [&](const char* key) { return json.has(key) && json[key].boolean(); };
    const double half_width = json["halfWidth"].number(), half_length = json["halfLength"].number();
    return {.id = json["id"].text(),
            .x = json["x"].number(),
            .z = json["z"].number(),
            .yaw = json["yaw"].number(),
            .half_width = half_width,
            .half_length = half_length,
            .corner = is("round") ? std::min(half_width, half_length) : 0,
            .bottom = json["bottom"].number(),
            .top = json["top"].number(),
            .support = is("support")};
}

}  // namespace game
