#include "local_world/rules/ground.h"

#include <cmath>
#include <numbers>

namespace local_world {
namespace {

constexpr std::int64_t crouch_msec = 120, flight_msec = 360;

bool touches(const game::Hull& wall, const Point& place, double body) {
    const engine::Vec2 at = wall.local({place.x, 0, place.z});
    return std::abs(at.x) < wall.half_width + body && std::abs(at.y) < wall.half_length + body;
}

}  // namespace

float yaw_between(const Point& from, const Point& to) { return std::atan2(to.x - from.x, to.z - from.z); }

Point ahead(const Point& from, float yaw, float metres) {
    return {from.x + std::sin(yaw) * metres, from.y, from.z + std::cos(yaw) * metres};
}

float turned(float yaw) { return std::remainder(yaw, 2 * std::numbers::pi_v<float>); }

Point meadow_place(const engine::JsonReader& fights, engine::Vec2 at) {
    return Point::at(fights["origin"].vec2() + at);
}

bool Patch::covers(const Point& place, float body) const {
    const float x = place.x - from.x, z = place.z - from.z;
    if (lane > 0) {
        const float along = x * std::sin(yaw) + z * std::cos(yaw), across = x * std::cos(yaw) - z * std::sin(yaw);
        return along >= 0 && along <= reach + body && std::abs(across) <= lane + body;
    }
    if (x * x + z * z > (reach + body) * (reach + body)) return false;
    return angle >= 360 || std::abs(turned(std::atan2(x, z) - yaw)) <= angle * degree / 2;
}

Hop::Hop(const Point& start, const Point& end, std::int64_t now)
    : Hop(start, end, now + crouch_msec, now + crouch_msec + flight_msec) {}

Hop::Hop(const Point& start, const Point& end, std::int64_t leaves, std::int64_t lands)
    : from(start), to(end), leaves_at(leaves), lands_at(lands) {}

Point Hop::at(std::int64_t now) const {
    if (now <= leaves_at) return from;
    if (now >= lands_at) return to;
    const float way = static_cast<float>(now - leaves_at) / static_cast<float>(lands_at - leaves_at);
    return {std::lerp(from.x, to.x, way), to.y, std::lerp(from.z, to.z, way)};
}

Ground::Ground(const engine::Rect& bounds)
    : left_(static_cast<float>(bounds.x)),
      top_(static_cast<float>(bounds.y)),
      right_(static_cast<float>(bounds.right())),
      bottom_(static_cast<float>(bounds.bottom())) {}

Ground::Ground(const game::Place& place) : Ground(place.bounds) {
    const engine::Rect& all = place.bounds;
    game::HullSweep::Hulls hulls;
    place.solids->find({all.x, 0, all.y}, {all.right(), 0, all.bottom()}, 0, hulls);
    for (const game::Hull* hull : hulls) add(*hull);
}

bool Ground::holds(const Point& place) const {
    return place.x >= left_ && place.x <= right_ && place.z >= top_ && place.z <= bottom_;
}

bool Ground::is_free(const Point& place, float body) const {
    return place.x >= left_ + body && place.x <= right_ - body && place.z >= top_ + body && place.z <= bottom_ - body &&
           !is_wall(place, body);
}

bool Ground::is_wall(const Point& place, float body) const {
    return std::ranges::any_of(
        walls_, [&](const game::Hull& wall) { return wall.top > place.y && touches(wall, place, body); });
}

}  // namespace local_world
