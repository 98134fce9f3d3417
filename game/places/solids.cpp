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

MoveResult Solids::slide(const Step& step, Vec3 to) const {
    constexpr double touching = 0.01;  // metres by which a body may be entered
    MoveResult result = move_on_ground(step.place, step.bodies, step.from, to);
    find(step.from, result.position, step.radius, step.things);
    if (step.things.empty()) return result;
    const auto allowed = [&](Vec3 p) {
        return step.place.holds(p) && std::ranges::none_of(step.bodies, [&](const ContactBody& body) {
                   return std::hypot(p.x - body.x, p.z - body.z) < body.radius - touching;
               });
    };
    const Probe self{0, 0, step.radius};
    const auto go = [&](Vec3 goal) { return step.sweep.sweep(step.from, goal, step.things, {&self, 1}, allowed); };
    const Vec3 wish = result.position;
    result.position = go(wish);
    if (step.in_air && result.position == step.from)  // what stops the way stops neither a jump nor a fall beside it
        result.position = go({step.from.x, wish.y, step.from.z});
    return result;
}

void FlatSolids::find(Vec3 /*from*/, Vec3 /*to*/, double /*reach*/, HullSweep::Hulls& found) const {
    for (const Hull& thing : things_) found.push_back(&thing);
}

}  // namespace game
