#include "game/places/solids.h"

#include <algorithm>

namespace game {

using engine::Vec2;
using engine::Vec3;

MoveResult move_on_ground(const Place& place, const std::vector<ContactBody>& bodies, Vec3 from, Vec3 to) {
    constexpr double same_place = 0.0001;
    Vec3 point = place.clamped(to);
    for (const ContactBody& body : bodies) {
        Vec2 center{body.x, body.z}, away = Vec2{point.x, point.z} - center;
        if (!(away.length() < body.radius)) continue;
        if (away.length() < same_place) away = Vec2{from.x, from.z} - center;
        Vec2 direction = away.length() < same_place ? Vec2{1, 0} : away / away.length();
        Vec2 rim = center + direction * body.radius;
        point.x = rim.x, point.z = rim.y;
    }
    point = place.clamped(point);
    point.y = std::max(0.0, to.y);
    return {.position = point, .landed = to.y <= 0};
}

}  // namespace game
