#include "game/places/tower_solids.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::JsonReader;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char physical_file[] = "ports/solid-world-v1/tamrik-physical-v1.json";
constexpr double half_width = 36, half_depth = 44;                   // of the building
constexpr double ramp_half_width = 8, ramp_from = 41, ramp_to = 44;  // before its door; level for the first metre
constexpr double longest_step = 0.08;
constexpr int most_steps = 128;
constexpr double walking_rise = 0.16, flying_rise = 0.025, falling_gap = 0.04;
constexpr double rounding = 1e-7;

// Out of the circles, each once.
Vec3 pushed_aside(Vec3 point, double feet, const std::vector<ContactBody>& bodies) {
    constexpr double clearance = 0.00001, same_place = 1e-8;
    for (const ContactBody& body : bodies) {
        if (std::abs(body.foot - feet) >= body.height) continue;
        const Vec2 center{body.x, body.z}, away = Vec2{point.x, point.z} - center;
        const double distance = away.length();
        if (distance >= body.radius) continue;
        const Vec2 rim = center + (distance <= same_place ? Vec2{1, 0} : away / distance) * (body.radius + clearance);
        point.x = rim.x, point.z = rim.y;
    }
    return point;
}

}  // namespace

engine::Result<TowerSolids> TowerSolids::load(const engine::Package& package) {
    return engine::read_document(package, physical_file, [](const JsonReader& json) {
        TowerSolids tower;
        const JsonReader profile = json["profile"], geometry = json["geometry"];
        tower.center_ = {profile["center"]["x"].number(), profile["center"]["z"].number()};
        tower.level_ = tower.ramp_ = profile["baseOffset"].number();
        tower.body_height_ = profile["body"]["height"].number();

        const auto read = [&](const char* group, auto take) {
            if (!geometry.has(group)) return;
            for (const JsonReader& row : geometry[group].items()) {
                const Box box{.x = tower.center_.x + row["x"].number(),
                              .z = tower.center_.y + row["z"].number(),
                              .half_width = row["width"].number() / 2,
                              .half_depth = row["depth"].number() / 2,
                              .bottom = tower.level_ + row["bottom"].number(),
                              .top = tower.level_ + row["top"].number()};
                take(box, row["id"].text());
            }
        };
        std::vector<Hull> hulls;
        for (const char* group : {"walls", "floors", "fixtures", "rails", "cabins", "ceilings"})
            read(group, [&](const Box& box, std::string id) {
                hulls.push_back({.id = std::move(id),
                                 .x = box.x,
                                 .z = box.z,
                                 .half_width = box.half_width,
                                 .half_length = box.half_depth,
                                 .bottom = box.bottom,
                                 .top = box.top});
            });
        tower.hulls_ = HullIndex(std::move(hulls), 8);
        read("surfaces", [&](const Box& box, const std::string&) { tower.surfaces_.push_back(box); });
        tower.ceilings_ = tower.surfaces_;
        read("ceilings", [&](const Box& box, const std::string&) { tower.ceilings_.push_back(box); });
        return tower;
    });
}

bool TowerSolids::Box::covers(Vec3 point) const {
    return std::abs(point.x - x) <= half_width + rounding && std::abs(point.z - z) <= half_depth + rounding;
}

bool TowerSolids::contains(Vec3 point) const {
    return std::abs(point.x - center_.x) < half_width && std::abs(point.z - center_.y) < half_depth;
}

std::optional<TowerSolids::Support> TowerSolids::support(Vec3 feet, double rise, double ground) const {
    if (!contains(feet)) return {};
    const Vec2 local{feet.x - center_.x, feet.z - center_.y};
    const double limit = feet.y + rise + rounding;
    Support found{ground};
    if (std::abs(local.x) <= ramp_half_width && local.y >= ramp_from) {
        const double ramp =
            level_ - ramp_ * std::clamp((local.y - ramp_from - 1) / (ramp_to - ramp_from - 1), 0.0, 1.0);
        if (ramp <= limit) found = {ramp, true};
    }
    for (const Box& surface : surfaces_)
        if (surface.top > found.height - rounding && surface.top <= limit && surface.covers(feet))
            found = {surface.top, true};
    return found;
}

double TowerSolids::floor(Vec3 feet) const {
    const auto found = support(feet, flying_rise);
    return found ? found->height : 0;
}

// A head that already is above an underside isn't held back by it.
double TowerSolids::under_ceilings(Vec3 point, double feet, double wish) const {
    constexpr double grazing = 0.025;
    if (wish <= feet) return wish;
    double highest = wish;
    for (const Box& ceiling : ceilings_)
        if (feet + body_height_ <= ceiling.bottom + grazing && ceiling.covers(point))
            highest = std::min(highest, ceiling.bottom - body_height_);
    return highest;
}

MoveResult TowerSolids::walk(Vec3 from, Vec3 to, bool in_air, const std::vector<ContactBody>& bodies,
                             const Land* land) const {
    const int steps = static_cast<int>(
        std::clamp(std::ceil(planar_distance(from, to) / longest_step), 1.0, static_cast<double>(most_steps)));
    const double middle = land ? land->height(center_.x, center_.y) : 0;
    const auto ground = [&](double x, double z) { return land ? land->height(x, z) - middle : 0; };
    const auto next = [&](Vec3 at, double feet) {
        const Vec3 wish{at.x + (to.x - from.x) / steps, 0, at.z + (to.z - from.z) / steps};
        if (!land) return pushed_aside(wish, feet, bodies);
        std::vector<ContactBody> near;
        for (const ContactBody& body : bodies)
            if (std::abs(ground(body.x, body.z) + body.foot - feet) < body_height_) near.push_back(body);
        const Vec2 passed = land->pass({at.x, at.z}, {wish.x, wish.z}, near);
        return Vec3{passed.x, 0, passed.y};
    };

    MoveResult result;
    Vec3 point = from;
    const double start = ground(from.x, from.z) + from.y, end = ground(to.x, to.z) + to.y;
    double feet = start, under = 0;
    for (int i = 1; i <= steps; ++i) {
        point = next(point, feet);
        under = ground(point.x, point.z);
        const double wish = in_air ? engine::lerp(start, end, static_cast<double>(i) / steps) : feet;
        const double rises_to = under_ceilings(point, feet, wish);
        const auto below = support({point.x, in_air ? std::max(feet, rises_to) : feet, point.z},
                                   in_air ? flying_rise : walking_rise, under);
        const bool steps_on = !in_air && below && below->built && std::abs(below->height - feet) <= walking_rise + 1e-5;
        const bool lands = in_air && to.y <= from.y && below && rises_to <= below->height + flying_rise &&
                           feet >= below->height - flying_rise && rises_to <= feet + flying_rise;
        feet = steps_on || lands ? below->height : rises_to;
        result.landed |= lands || feet < under;
        feet = std::max(under, feet);
    }
    const auto below = support({point.x, feet, point.z}, flying_rise, under);
    const double carried_at = below ? std::max(under, below->height) : under;
    result.position = {point.x, feet - under, point.z};
    result.support = carried_at - under;
    result.falling = !in_air && feet > carried_at + falling_gap;
    return result;
}

MoveResult TowerSolids::move(const Step& step) const {
    constexpr double turned_aside = 0.00001;
    const MoveResult free = walk(step.from, step.place.clamped(step.to), step.in_air, step.bodies);
    find(step.from, free.position, step.radius, step.things);
    const Probe self{0, 0, step.radius};
    const Vec3 swept = step.sweep.sweep(
        step.from, free.position, step.things, {&self, 1}, [&](Vec3 p) { return step.place.holds(p); },
        HullSweep::Mode::path);
    const Vec3 aside = swept - free.position;
    if (std::max(std::abs(aside.x), std::abs(aside.z)) <= turned_aside) return free;
    // What stops the way stops neither a jump nor a fall beside it.
    const Vec3 beside{swept.x, step.to.y, swept.z};
    const MoveResult result = walk(step.from, beside, step.in_air, step.bodies);
    // People push nobody into a thing.
    return step.sweep.overlaps(result.position, step.things, {&self, 1}) || !step.place.holds(result.position)
               ? walk(step.from, beside, step.in_air, {})
               : result;
}

}  // namespace game
