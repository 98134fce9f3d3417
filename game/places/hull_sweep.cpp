/*
 * Moves a body, made of one or more round probes, past hulls that may move too. sweep() picks the
 * near hulls, cuts the way into short steps and poses the hulls for each; clear_point() then looks
 * for a free place close to where the step would end, among exits from add_exits() and, if
 * allowed, on rings around it. The lists of near hulls, moved hulls and exits are members that
 * const methods refill, so a second sweep on the same object mustn't begin before the first has
 * ended.
 */
#include "game/places/hull_sweep.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace game {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char rules_file[] = "vehicle-v18.json";
constexpr double near_margin = 2;  // metres around the way in which hulls matter
constexpr double rounding = 1e-6;
constexpr double anywhere = std::numeric_limits<double>::infinity();

Vec3 shifted(Vec3 point, const Probe& probe) { return {point.x + probe.x, point.y, point.z + probe.z}; }

// How far a moving hull carries any of its points during the step.
double motion_of(const Hull& hull) {
    if (!hull.previous) return 0;
    double turn = std::abs(std::remainder(hull.yaw - hull.previous->yaw, 2 * engine::pi));
    // The centre's way plus the arc of the farthest corner, so rather too much than too little: 1
    // metre and a turn of 0.5 with an extent of 2 make 2 metres.
    return std::hypot(hull.x - hull.previous->x, hull.z - hull.previous->z) + turn * hull.extent();
}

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

bool HullSweep::is_beside(const Hull& hull, Vec3 point) const {
    return point.y < hull.top - rules_.skin && point.y + rules_.body_height > hull.bottom + rules_.skin;
}

// Measures from the hull's core, so its round corners simply add to the probe's radius. The skin
// is taken off to let touching pass: a radius of 0.4 and a skin of 0.02 penetrate a
// square-cornered hull below a distance of 0.38.
bool HullSweep::penetrates(const Hull& hull, Vec3 point, double radius) const {
    if (!is_beside(hull, point)) return false;
    const Vec2 local = hull.local(point), core = hull.core();
    const double outside_x = std::max(0.0, std::abs(local.x) - core.x);
    const double outside_z = std::max(0.0, std::abs(local.y) - core.y);
    const double reach = radius + hull.corner - rules_.skin;
    return outside_x * outside_x + outside_z * outside_z < reach * reach;
}

bool HullSweep::overlaps(Vec3 point, const Hulls& hulls, Probes probes) const {
    for (const Probe& probe : probes)
        for (const Hull* hull : hulls)
            if (penetrates(*hull, shifted(point, probe), probe.radius)) return true;
    return false;
}

// Where the point must go so that this probe just leaves this hull: straight out, then through each face.
void HullSweep::add_exits(const Hull& hull, Vec3 point, const Probe& probe, double reach) const {
    const Vec2 center = hull.local(shifted(point, probe)), core = hull.core();
    // Here the skin is added, where penetrates() subtracts it. An exit thus lies two skins beyond
    // the limit, and rounding can't put it back inside.
    const double padded = probe.radius + hull.corner + rules_.skin;
    const auto add = [&](Vec2 local) {
        // The place found is the probe's; taking off its offset gives the body's point.
        const Vec3 world = hull.world(local, point.y), exit{world.x - probe.x, point.y, world.z - probe.z};
        if (planar_distance(exit, point) > reach) return;
        // Keeps the list sorted by distance from the point, over all hulls and probes, so that
        // clear_point() meets the nearest exit first.
        const auto farther = std::upper_bound(exits_.begin(), exits_.end(), exit, [&](Vec3 a, Vec3 b) {
            return planar_distance(a, point) < planar_distance(b, point);
        });
        exits_.insert(farther, exit);
    };
    const Vec2 nearest{std::clamp(center.x, -core.x, core.x), std::clamp(center.y, -core.y, core.y)};
    const Vec2 out = center - nearest;
    // Within the core there is no direction straight out, and the four faces below have to do.
    if (const double distance = out.length(); distance > 1e-8) add(nearest + out * (padded / distance));
    add({-core.x - padded, center.y});
    add({core.x + padded, center.y});
    add({center.x, -core.y - padded});
    add({center.x, core.y + padded});
}

std::optional<Vec3> HullSweep::clear_point(Vec3 point, const Hulls& hulls, Probes probes, const Allowed& allowed,
                                           bool recover, double reach) const {
    const auto free = [&](Vec3 p) { return !overlaps(p, hulls, probes) && allowed(p); };
    // A free point comes back unchanged, so clearing it again does no harm.
    if (free(point)) return point;

    // Out is not through what one only stands beside.
    const auto leads_out = [&](Vec3 to) {
        // A hull the point is already inside doesn't count as crossed, so one can leave it by any
        // face, but not through the wall next to it.
        return free(to) && std::ranges::none_of(hulls, [&](const Hull* hull) {
                   return is_beside(*hull, point) && hull->is_crossed(point, to, {hull->half_width, hull->half_length});
               });
    };

    // Left over from the call before, which was about another point.
    exits_.clear();
    for (const Hull* hull : hulls)
        for (const Probe& probe : probes)
            if (penetrates(*hull, shifted(point, probe), probe.radius)) add_exits(*hull, point, probe, reach);
    for (const Vec3 exit : exits_)
        if (leads_out(exit)) return exit;

    if (!recover) return std::nullopt;
    // Rings grow outwards, so the first free place is on the smallest ring that has one. The ring
    // step must be above 0 for the loop to end.
    const double farthest = std::min(rules_.recovery_radius, reach);
    for (double radius = rules_.recovery_step; radius <= farthest; radius += rules_.recovery_step)
        for (int i = 0; i < rules_.recovery_samples; ++i) {
            const double angle = i * 2 * engine::pi / rules_.recovery_samples;
            const Vec3 aside{point.x + radius * std::cos(angle), point.y, point.z + radius * std::sin(angle)};
            if (leads_out(aside)) return aside;
        }
    return std::nullopt;
}

const HullSweep::Hulls& HullSweep::at(double part) const {
    // Nothing near moves, so the hulls serve as they are.
    if (moved_.empty()) return near_;
    // Assigns in place, because moved_near_ points at these elements. The next call overwrites
    // what the returned list points to.
    for (std::size_t i = 0; i < near_.size(); ++i) moved_[i] = near_[i]->at(part);
    return moved_near_;
}

Vec3 HullSweep::sweep(Vec3 from, Vec3 to, const Hulls& hulls, Probes probes, const Allowed& allowed, Mode mode) const {
    if (!is_finite(from) || !is_finite(to)) return from;
    double travel = planar_distance(from, to), reach = 0, motion = 0;
    // How far the outermost probe's rim lies from the body's point, whichever way it faces.
    for (const Probe& probe : probes) reach = std::max(reach, std::hypot(probe.x, probe.z) + probe.radius);

    near_.clear();
    for (const Hull* hull : hulls) {
        const double limit = hull->extent() + reach + travel + near_margin;
        // Either end of a moving hull's way will do: it may begin far off and arrive here, or the
        // reverse.
        const bool close =
            std::hypot(hull->x - from.x, hull->z - from.z) < limit ||
            (hull->previous && std::hypot(hull->previous->x - from.x, hull->previous->z - from.z) < limit);
        if (!close) continue;
        near_.push_back(hull);
        motion = std::max(motion, motion_of(*hull));
    }
    const bool along_path = mode == Mode::path;
    // On a path the steps are taken even with no hull near, since allowed() still has to be asked
    // along the way.
    if (near_.empty() && !along_path) return to;

    moved_.clear();
    moved_near_.clear();
    if (motion > 0) {
        for (const Hull* hull : near_) moved_.push_back(*hull);
        // A loop of its own, because moved_ may relocate its elements while it grows; pointers are
        // taken once it is complete.
        for (const Hull& hull : moved_) moved_near_.push_back(&hull);
    }
    // Hull motion counts like travel, so that neither skips past the other between two steps. For
    // 0.9 metres, a motion of 0.3 and a sweep step of 0.25 it is 4.8, so 5 steps. At least one is
    // taken, even when standing still.
    const double count = std::max(1.0, std::ceil((travel + motion) / rules_.sweep_step));
    // Compared before the cast to int, which a huge count wouldn't fit. A way this long isn't
    // walked: the body stays, merely cleared of the hulls where they end up.
    if (count > rules_.max_steps) return clear_point(from, near_, probes, allowed, true, anywhere).value_or(from);

    // A step is turned aside by no more than its own length: what lies beyond is the other side of the obstacle.
    const double aside = (travel + motion) / count + 2 * rules_.skin + rounding;
    // Starts free of the hulls as they stood when the step began, with no limit on how far that
    // may take it.
    Vec3 point = clear_point(from, at(0), probes, allowed, true, anywhere).value_or(from);
    const int steps = static_cast<int>(count);
    for (int i = 1; i <= steps; ++i) {
        const double part = static_cast<double>(i) / steps;
        const Hulls& moved = at(part);
        // Goes on from where the last step ended, not along the straight line, so a body turned
        // aside slides along the obstacle. The height does follow the line.
        const Vec3 wish{point.x + (to.x - from.x) / steps, engine::lerp(from.y, to.y, part),
                        point.z + (to.z - from.z) / steps};
        auto next = clear_point(wish, moved, probes, allowed, !along_path, aside);
        // On a path that is blocked, x alone is tried, then z alone; the first that is free wins.
        if (!next && along_path)
            for (const Vec3 slide : {Vec3{wish.x, wish.y, point.z}, Vec3{point.x, wish.y, wish.z}})
                if (!next && allowed(slide) && !overlaps(slide, moved, probes)) next = slide;
        // Without a free place this part of the way is lost, but later steps still try from here.
        if (next) point = *next;
    }
    // Checks once more against the final poses. If even this finds nothing, the whole way is given
    // up and the body is back at its start.
    return clear_point(point, near_, probes, allowed, !along_path, anywhere).value_or(from);
}

}  // namespace game
