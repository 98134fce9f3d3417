#include "game/places/solids.h"

#include <algorithm>

namespace game {

using engine::Vec3;

MoveResult Solids::slide(const Step& step, Vec3 to) const {
    constexpr double touching = 0.01;  // metres by which a body may be entered
    MoveResult result = move_in_area(step.area, step.bodies, step.from, to);
    find(step.from, result.position, step.radius, step.things);
    if (step.things.empty()) return result;
    const auto allowed = [&](Vec3 p) {
        return step.area.holds(p) && std::ranges::none_of(step.bodies, [&](const ContactBody& body) {
                   return std::hypot(p.x - body.x, p.z - body.z) < body.radius - touching;
               });
    };
    const Probe self{0, 0, step.radius};
    result.position = step.sweep.sweep(step.from, result.position, step.things, {&self, 1}, allowed);
    return result;
}

void FlatSolids::find(Vec3 /*from*/, Vec3 /*to*/, double /*reach*/, HullSweep::Hulls& found) const {
    for (const Hull& thing : things_) found.push_back(&thing);
}

}  // namespace game
