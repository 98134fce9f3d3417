/*
 * Keeps points within a rectangle drawn in by an inset, and ends a step there after pushing it out
 * of the circles in its way. Testing whether a point is inside uses the same clamping, so the two
 * can't disagree.
 */
#include "game/places/area.h"

#include <algorithm>

namespace game {

using engine::Vec2;
using engine::Vec3;

AreaDefinition AreaDefinition::read(const engine::JsonReader& json) {
    return {.id = json["id"].text(),
            .origin = {json["origin"]["x"].number(), json["origin"]["z"].number()},
            .width = json["width"].number(),
            .depth = json["depth"].number()};
}

// A width of 10 lets x go 5 - 0.8 = 4.2 to either side of the origin. The origin's y holds z.
Vec3 AreaDefinition::clamped(Vec3 point) const {
    // An area smaller than its insets is a point.
    double half_width = std::max(0.0, width / 2 - inset), half_depth = std::max(0.0, depth / 2 - inset);
    return {std::clamp(point.x, origin.x - half_width, origin.x + half_width), point.y,
            std::clamp(point.z, origin.y - half_depth, origin.y + half_depth)};
}

bool AreaDefinition::holds(Vec3 point) const { return clamped(point) == point; }

MoveResult move_in_area(const AreaDefinition& area, const std::vector<ContactBody>& bodies, Vec3 from, Vec3 to) {
    constexpr double same_place = 0.0001;
    Vec3 point = area.clamped(to);
    for (const ContactBody& body : bodies) {
        Vec2 center{body.x, body.z}, away = Vec2{point.x, point.z} - center;
        if (!(away.length() < body.radius)) continue;
        // On the centre itself no direction leads out, so the side the step came from decides, and
        // failing that +x.
        if (away.length() < same_place) away = Vec2{from.x, from.z} - center;
        Vec2 direction = away.length() < same_place ? Vec2{1, 0} : away / away.length();
        Vec2 rim = center + direction * body.radius;
        point.x = rim.x, point.z = rim.y;
    }
    // A push may have led over the edge; the area has the last word, even against a body.
    point = area.clamped(point);
    point.y = std::max(0.0, to.y);
    return {.position = point, .landed = to.y <= 0};
}

}  // namespace game
