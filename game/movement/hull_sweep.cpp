#include "game/movement/hull_sweep.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char rules_file[] = "vehicle-v18.json";
constexpr double near_margin = 2;  // metres around the way in which hulls matter

Vec3 shifted(Vec3 point, const Probe& probe) { return {point.x + probe.x, point.y, point.z + probe.z}; }

// The hulls of a step as they stand at each part of it. Most never move.
class Scene {
public:
    explicit Scene(const std::vector<Hull>& hulls)
        : hulls_(hulls),
          moves_(std::any_of(hulls.begin(), hulls.end(), [](auto& h) { return h.previous.has_value(); })) {}

    const std::vector<Hull>& at(double part) {
        if (!moves_) return hulls_;
        moved_.clear();
        for (const Hull& hull : hulls_) moved_.push_back(hull.at(part));
        return moved_;
    }

private:
    const std::vector<Hull>& hulls_;
    bool moves_;
    std::vector<Hull> moved_;
};

// How far a moving hull carries any of its points during the step.
double motion_of(const Hull& hull) {
    if (!hull.previous) return 0;
    double turn = std::abs(std::remainder(hull.yaw - hull.previous->yaw, 2 * engine::pi));
    return std::hypot(hull.x - hull.previous->x, hull.z - hull.previous->z) + turn * hull.extent();
}

bool finite(Vec3 p) { return std::isfinite(p.x) && std::isfinite(p.y) && std::isfinite(p.z); }

}  // namespace

engine::Result<SweepRules> SweepRules::load(const engine::Package& package) {
    return engine::read_document(package, rules_file, [](const engine::JsonReader& json) {
        const auto parameters = json["definition"]["parameters"], recovery = json["definition"]["recovery"];
        return SweepRules{.skin = parameters["skin"].number(),
                          .body_height = parameters["bodyHeight"].number(),
                          .sweep_step = parameters["sweepStep"].number(),
                          .max_steps = static_cast<int>(parameters["maxSteps"].integer()),
                          .recovery_radius = parameters["recoveryRadius"].number(),
                          .recovery_step = recovery["radiusStep"].number(),
                          .recovery_samples = static_cast<int>(recovery["angularSamples"].integer())};
    });
}

bool HullSweep::penetrates(const Hull& hull, Vec3 point, double radius) const {
    if (point.y >= hull.top - rules_.skin || point.y + rules_.body_height <= hull.bottom + rules_.skin) return false;
    Vec2 local = hull.local(point);
    double outside_x = std::max(0.0, std::abs(local.x) - hull.half_width);
    double outside_z = std::max(0.0, std::abs(local.y) - hull.half_length);
    double reach = radius - rules_.skin;
    return outside_x * outside_x + outside_z * outside_z < reach * reach;
}

bool HullSweep::overlaps(Vec3 point, const std::vector<Hull>& hulls, const std::vector<Probe>& probes) const {
    for (const Probe& probe : probes)
        for (const Hull& hull : hulls)
            if (penetrates(hull, shifted(point, probe), probe.radius)) return true;
    return false;
}

// Where the point must go so that this probe just leaves this hull: straight out, then through each face.
void HullSweep::add_exits(std::vector<Vec3>& exits, const Hull& hull, Vec3 point, const Probe& probe) const {
    Vec2 center = hull.local(shifted(point, probe));
    double padded = probe.radius + rules_.skin;
    Vec2 nearest{std::clamp(center.x, -hull.half_width, hull.half_width),
                 std::clamp(center.y, -hull.half_length, hull.half_length)};
    auto add = [&](Vec2 local) {
        Vec3 world = hull.world(local, point.y);
        exits.push_back({world.x - probe.x, point.y, world.z - probe.z});
    };
    Vec2 out = center - nearest;
    if (double distance = out.length(); distance > 1e-8) add(nearest + out * (padded / distance));
    add({-hull.half_width - padded, center.y});
    add({hull.half_width + padded, center.y});
    add({center.x, -hull.half_length - padded});
    add({center.x, hull.half_length + padded});
}

std::optional<Vec3> HullSweep::clear_point(Vec3 point, const std::vector<Hull>& hulls, const std::vector<Probe>& probes,
                                           const Allowed& allowed, bool recover) const {
    auto free = [&](Vec3 p) { return !overlaps(p, hulls, probes) && allowed(p); };
    if (free(point)) return point;

    std::vector<Vec3> exits;
    for (const Hull& hull : hulls)
        for (const Probe& probe : probes)
            if (penetrates(hull, shifted(point, probe), probe.radius)) add_exits(exits, hull, point, probe);
    std::stable_sort(exits.begin(), exits.end(),
                     [&](Vec3 a, Vec3 b) { return planar_distance(a, point) < planar_distance(b, point); });
    for (Vec3 exit : exits)
        if (free(exit)) return exit;

    if (!recover) return std::nullopt;
    for (double radius = rules_.recovery_step; radius <= rules_.recovery_radius; radius += rules_.recovery_step)
        for (int i = 0; i < rules_.recovery_samples; ++i) {
            double angle = i * 2 * engine::pi / rules_.recovery_samples;
            Vec3 aside{point.x + radius * std::cos(angle), point.y, point.z + radius * std::sin(angle)};
            if (free(aside)) return aside;
        }
    return std::nullopt;
}

Vec3 HullSweep::sweep(Vec3 from, Vec3 to, const std::vector<Hull>& hulls, const std::vector<Probe>& probes,
                      const Allowed& allowed, Mode mode) const {
    if (!finite(from) || !finite(to)) return from;
    double travel = planar_distance(from, to), reach = 0, motion = 0;
    for (const Probe& probe : probes) reach = std::max(reach, std::hypot(probe.x, probe.z) + probe.radius);

    std::vector<Hull> near;
    for (const Hull& hull : hulls) {
        double limit = hull.extent() + reach + travel + near_margin;
        bool close = std::hypot(hull.x - from.x, hull.z - from.z) < limit ||
                     (hull.previous && std::hypot(hull.previous->x - from.x, hull.previous->z - from.z) < limit);
        if (!close) continue;
        near.push_back(hull);
        motion = std::max(motion, motion_of(hull));
    }
    bool along_path = mode == Mode::path;
    if (near.empty() && !along_path) return to;

    double count = std::max(1.0, std::ceil((travel + motion) / rules_.sweep_step));
    if (count > rules_.max_steps) return clear_point(from, near, probes, allowed, true).value_or(from);

    Scene scene(near);
    Vec3 point = clear_point(from, scene.at(0), probes, allowed, !along_path).value_or(from);
    int steps = static_cast<int>(count);
    for (int i = 1; i <= steps; ++i) {
        double part = static_cast<double>(i) / steps;
        const std::vector<Hull>& moved = scene.at(part);
        Vec3 wish{point.x + (to.x - from.x) / steps, engine::lerp(from.y, to.y, part),
                  point.z + (to.z - from.z) / steps};
        auto next = clear_point(wish, moved, probes, allowed, !along_path);
        if (!next && along_path)
            for (Vec3 slide : {Vec3{wish.x, wish.y, point.z}, Vec3{point.x, wish.y, wish.z}})
                if (!next && allowed(slide) && !overlaps(slide, moved, probes)) next = slide;
        if (next) point = *next;
    }
    return clear_point(point, near, probes, allowed, !along_path).value_or(from);
}

}  // namespace game
