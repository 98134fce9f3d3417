#include "game/places/hull.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Vec2;
using engine::Vec3;

Vec2 Hull::local(Vec3 point) const {
    double dx = point.x - x, dz = point.z - z, c = std::cos(yaw), s = std::sin(yaw);
    return {dx * c - dz * s, dx * s + dz * c};
}

Vec3 Hull::world(Vec2 local, double y) const {
    double c = std::cos(yaw), s = std::sin(yaw);
    return {x + local.x * c + local.y * s, y, z - local.x * s + local.y * c};
}

Hull Hull::at(double part) const {
    if (!previous) return *this;
    Hull hull = *this;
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
