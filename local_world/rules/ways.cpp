/*
 * Judges whether somebody can have moved between two points, by testing straight lines against the
 * hulls of a place. leads() gathers the hulls near the way into near_ and tries the direct line,
 * then ways around one corner; is_free() only knows what leads() has just gathered. As near_ is
 * shared by the calls on one object, two threads can't ask it at once.
 */
#include "local_world/rules/ways.h"

#include <cmath>

namespace local_world {

using engine::Vec2;
using engine::Vec3;
using game::Hull;

namespace {

constexpr double grazing = 0.1;  // metres; a game rounds

Vec3 point_of(const Point& place) { return {place.x, place.y, place.z}; }

// Whether a straight way leads through it. Whoever is in it already may leave.
bool blocks(const Hull& hull, const Vec3& from, const Vec3& to) {
    constexpr double step_up = 0.2, head = 1;
    // On level ground at height 0, a hull that ends at 0.2 is stepped over, and one that begins at
    // 1 is passed beneath.
    if (hull.top <= std::max(from.y, to.y) + step_up || hull.bottom >= std::min(from.y, to.y) + head) return false;
    // Adding up both halves and the whole way overestimates on purpose: a hull is skipped early
    // only if it can't be touched, however it is turned.
    const double reach = hull.half_width + hull.half_length + std::abs(to.x - from.x) + std::abs(to.z - from.z);
    if (std::abs(hull.x - from.x) > reach || std::abs(hull.z - from.z) > reach) return false;
    const auto sure = [&](double half) {  // its corners may be missing, and its faces are touched
        half -= hull.corner * 0.3;
        // Without corners, a half of 0.5 shrinks to 0.4, but one of 0.1 only to 0.05: a thin wall
        // never shrinks away to nothing.
        return half - std::min(grazing, half / 2);
    };
    return hull.is_crossed(from, to, {sure(hull.half_width), sure(hull.half_length)});
}

}  // namespace

const game::Place* Ways::place_at(const Point& feet) const { return places_.within(point_of(feet)); }

float Ways::floor(const Point& feet) const {
    const game::Place* where = place_at(feet);
    return where ? static_cast<float>(where->solids->floor(point_of(feet))) : 0;
}

float Ways::lowest(const Point& feet, float from_height) const {
    const Point before{feet.x, std::max(feet.y, from_height), feet.z};
    const game::Place* where = place_at(before);
    const Hull* thing = where ? where->solids->below(point_of(before)) : nullptr;
    // The search starts from the feet only if a thing lies below the greater height and doesn't
    // cover them; otherwise it starts from that height.
    return floor(thing && !thing->covers(point_of(feet)) ? feet : before);
}

bool Ways::is_free(const Vec3& from, const Vec3& to) const {
    return std::ranges::none_of(near_, [&](const Hull* hull) { return blocks(*hull, from, to); });
}

bool Ways::leads(const Point& from, const Point& to, float reach) const {
    const Vec3 start = point_of(from), end = point_of(to);
    const game::Place* where = place_at(from);
    if (!where) return true;
    const auto inside = [where](const Vec3& point) {
        return game::planar_distance(point, where->clamped(point)) <= grazing;
    };
    if (!inside(end)) return false;
    near_.clear();
    where->solids->find(start, end, reach, near_);
    if (is_free(start, end)) return true;

    constexpr int ways = 16, rings = 3;
    const Vec3 middle = (start + end) * 0.5;
    for (int ring = 1; ring <= rings; ++ring)
        for (int way = 0; way < ways; ++way) {
            // A reach of 6 puts the corners 2, 4 and 6 metres from the middle, 22.5 degrees apart:
            // 48 tries at most.
            const double yaw = way * 2 * engine::pi / ways, away = reach * ring / rings;
            const Vec3 corner = middle + Vec3{std::sin(yaw), 0, std::cos(yaw)} * away;
            if (inside(corner) && is_free(start, corner) && is_free(corner, end)) return true;
        }
    return false;
}

}  // namespace local_world
