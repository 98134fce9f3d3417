#include "game/places/meadow_solids.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Vec3;

namespace {

constexpr char physical_file[] = "ports/king-slime-v1/physical-v1.json",
               entrances_file[] = "ports/city-entrances-v1/policy-v1.json";
constexpr double turned_aside = 0.00001;        // metres
constexpr std::string_view map_thing = "map-";  // begins the ids of what stands on the map

}  // namespace

engine::Result<MeadowSolids> MeadowSolids::load(const engine::Package& package) {
    engine::Documents documents(package);
    std::vector<Hull> hulls{documents.read(
        entrances_file, [](const engine::JsonReader& json) { return Hull::read(json["clubFrontage"]["hull"]); })};
    return documents.done(documents.read(physical_file, [&](const engine::JsonReader& json) {
        for (const auto& hull : json["hulls"].items()) hulls.push_back(Hull::read(hull));
        const Rules rules{.foot_radius = json["supportFootRadiusMeters"].number(),
                          .landing_tolerance = json["landingToleranceMeters"].number(),
                          .step_rise = json["supportRiseMeters"].number(),
                          .falling_gap = json["fallingGapMeters"].number()};
        const double cell = json["spatialCellMeters"].number();
        if (cell > 0) return MeadowSolids(rules, HullIndex(std::move(hulls), cell));
        json["spatialCellMeters"].refuse("isn't above 0");
        return MeadowSolids(rules, {});
    }));
}

void MeadowSolids::set_map_things(std::vector<Hull> things) {
    for (Hull& thing : things) thing.id.insert(0, map_thing);
    std::ranges::copy_if(hulls_.hulls(), std::back_inserter(things),
                         [](const Hull& hull) { return !hull.id.starts_with(map_thing); });
    hulls_ = HullIndex(std::move(things), hulls_.cell_size());
}

const Hull* MeadowSolids::highest(Vec3 feet, double rise) const {
    const auto under = [&](const Hull& hull) {
        const double x = std::abs(feet.x - hull.x) - hull.half_width, z = std::abs(feet.z - hull.z) - hull.half_length;
        if (x > rules_.foot_radius || z > rules_.foot_radius) return false;
        return hull.corner == 0 || std::hypot(std::max(0.0, x + hull.corner), std::max(0.0, z + hull.corner)) <=
                                       hull.corner + rules_.foot_radius;
    };
    near_.clear();
    hulls_.find(feet, feet, rules_.foot_radius, near_);
    const Hull* highest = nullptr;
    for (const Hull* hull : near_)
        if (hull->support && hull->top <= feet.y + rise + 1e-7 && hull->top > (highest ? highest->top : 0) &&
            under(*hull))
            highest = hull;
    return highest;
}

MoveResult MeadowSolids::move(const Step& step) const {
    find(step.from, step.place.clamped(step.to), step.radius, step.things);
    Tread wish = tread(step.from, step.to, step.in_air);
    MoveResult result = slide(step, wish.target);
    // What turns the way aside stops neither a jump nor a fall: they go on above what is below that way.
    if (step.in_air && planar_distance(result.position, wish.target) > turned_aside) {
        wish = tread(step.from, {result.position.x, step.to.y, result.position.z}, true);
        result = slide(step, wish.target);
    }
    settle(result, wish, step.in_air);
    return result;
}

MoveResult MeadowSolids::slide(const Step& step, Vec3 to) const {
    constexpr double touching = 0.01;  // metres by which a body may be entered
    MoveResult result = move_on_ground(step.place, step.bodies, step.from, to);
    if (step.things.empty()) return result;
    const auto allowed = [&](Vec3 p) {
        return step.place.holds(p) && std::ranges::none_of(step.bodies, [&](const ContactBody& body) {
                   return std::hypot(p.x - body.x, p.z - body.z) < body.radius - touching;
               });
    };
    const Probe self{0, 0, step.radius};
    result.position = step.sweep.sweep(step.from, result.position, step.things, {&self, 1}, allowed);
    return result;
}

MeadowSolids::Tread MeadowSolids::tread(Vec3 from, Vec3 to, bool in_air) const {
    Tread next{to};
    const double below = floor_within({to.x, std::max(from.y, to.y), to.z}, rise(in_air));
    if (!in_air) {
        next.target.y = std::abs(below - from.y) <= rules_.step_rise + 0.00001 ? below : from.y;
    } else if (to.y <= from.y && to.y <= below + rules_.landing_tolerance &&
               from.y >= below - rules_.landing_tolerance) {
        next.target.y = below;
        next.lands = true;
    }
    if (next.target.y < 0) {
        next.target.y = 0;
        next.lands = true;
    }
    return next;
}

void MeadowSolids::settle(MoveResult& result, const Tread& tread, bool in_air) const {
    result.support = floor_within(result.position, rise(in_air));
    double above = result.position.y - result.support;
    result.landed = tread.lands && std::abs(above) <= rules_.landing_tolerance;
    result.falling = !in_air && above > rules_.falling_gap;
}

}  // namespace game
