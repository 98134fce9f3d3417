/*
 * Moves a walker or a mount one step over uneven land and tells where its feet end up. resolve
 * first lets over_ground advance in small pieces against trees, rocks and bodies, then sweeps the
 * outcome through the solid boxes and settles it on the ground again. Points given and returned
 * count y from the terrain; the sweep gets absolute heights, so absolute and relative convert on
 * the way in and out. For a mounted step resolve also changes least_rock in the shared resources.
 */
#include "extras/reserve/land_walk.h"

namespace reserve {

using engine::Vec2;
using engine::Vec3;
using game::MoveResult;

namespace {
// Slack for contact, how far feet may be off a top and still count as on it, and how much
// following feet may rise in one piece of a step.
constexpr double touching = 0.025, standing_on = 0.09, step_up = 0.16;
}

engine::Result<LandWalk::Rules> LandWalk::Rules::load(const engine::Package& package) {
    // The usual mount and those listed by kind use different keys for the same three values, so
    // the keys are passed in. The number of offsets is the array's own, so mounts may differ in
    // it.
    return read_document(package, "vehicle-v18.json", [](const engine::JsonReader& read) {
        const auto bounds = [&](const char* map) {
            const engine::JsonReader from = read["bounds"][map];
            return Bounds{from["minX"].number(), from["maxX"].number(), from["minZ"].number(), from["maxZ"].number()};
        };
        const auto mount = [](const engine::JsonReader& from, const char* yaw, const char* radius,
                              const char* offsets) {
            return Mount{from[yaw].number(), from[radius].number(), from[offsets].numbers(from[offsets].size())};
        };
        Rules rules{.training = bounds("training"),
                    .vale = bounds("vale"),
                    .small_rock = read["mountTerrain"]["smallRockMaxSize"].number(),
                    .usual = mount(read["definition"]["mount"], "yawOffset", "probeRadius", "probeOffsets")};
        // A kind listed twice keeps its first entry, as emplace does not overwrite.
        for (const engine::JsonReader& from : read["mounts"].items())
            rules.mounts.emplace(from["kind"].text(), mount(from, "yaw", "radius", "offsets"));
        return rules;
    });
}

// An unknown kind gets the usual mount. Offsets run along the heading: with a way of 0, an offset
// of 1 lies at x 0, z 1. The given radius only ever widens a circle.
std::vector<game::Probe> LandWalk::Rules::probes(std::string_view kind, double rotation, double radius) const {
    const auto known = mounts.find(kind);
    const Mount& mount = known == mounts.end() ? usual : known->second;
    const double way = rotation + mount.yaw;
    std::vector<game::Probe> circles;
    for (const double offset : mount.offsets)
        circles.push_back({offset * std::sin(way), offset * std::cos(way), std::max(radius, mount.radius)});
    return circles;
}

LandWalk::LandWalk(Resources& resources, const Surface& surface, const game::HullSweep& sweep, const Rules& rules,
                   const game::TowerSolids* tower)
    : resources_(resources), surface_(surface), sweep_(sweep), rules_(rules), tower_(tower) {}

// Bare ground always passes. Feet at 0.5 that follow a top may go on to one up to 0.66; grounded
// feet that follow none may not climb at all; in the air the higher of the present and the wished
// height has to reach the top.
bool LandWalk::allowed(Vec2 at, bool following, bool grounded, double feet, double wished) const {
    const Surface::Support support = surface_.support(at.x, at.y);
    if (support.id.empty()) return true;
    if (following) return support.height <= feet + step_up;
    if (grounded) return support.height <= surface_.terrain(at.x, at.y) + touching;
    return support.height <= std::max(feet, wished) + touching;
}

// The nearest clear ground around somebody who stands in a rock or under a log.
MoveResult LandWalk::climb_out(Vec3 from, const std::string& stuck_in,
                               const std::vector<game::ContactBody>& bodies) const {
    const Vec2 start(from.x, from.z);
    Vec2 safe = resources_.collide(start, start, bodies);
    const auto find = [&] {
        // Rings grow by 0.16 up to 4.96, with a try every 15 degrees, so the first clear point
        // lies on about the nearest ring. If none is clear, safe remains the start pushed out of
        // the circles.
        for (int ring = 1; ring <= 31; ++ring)
            for (int k = 0; k < 24; ++k) {
                const double angle = k * engine::pi / 12, radius = ring * 0.16;
                const Vec2 at =
                    resources_.collide(start, start + Vec2(std::cos(angle), std::sin(angle)) * radius, bodies);
                if (surface_.support(at.x, at.y).height > surface_.terrain(at.x, at.y) + touching) continue;
                safe = at;
                return;
            }
    };
    // Only ids with this prefix need the search; for others the push out of the circles is the
    // answer.
    if (stuck_in.starts_with("l:")) find();
    return {.position = {safe.x, 0, safe.y}};
}

MoveResult LandWalk::over_ground(Vec3 from, Vec3 to, const std::vector<game::ContactBody>& bodies,
                                 bool grounded) const {
    // One end inside is enough, so entering and leaving go by the tower's rules too. It borrows
    // the terrain and the circles from here for the length of the call.
    if (tower_ && (tower_->contains(from) || tower_->contains(to))) {
        const game::TowerSolids::Land land{
            [this](double x, double z) { return surface_.terrain(x, z); },
            [this](Vec2 a, Vec2 b, const auto& near) { return resources_.collide(a, b, near); }};
        return tower_->walk(from, to, !grounded, bodies, &land);
    }
    const Surface::Support initial = surface_.support(from.x, from.z);
    const double start = surface_.terrain(from.x, from.z) + from.y, end = surface_.terrain(to.x, to.z) + to.y;
    const bool on_something = !initial.id.empty();
    // Grounded feet more than 0.09 below the top are inside the thing, not on it.
    if (grounded && on_something && initial.height > start + standing_on) return climb_out(from, initial.id, bodies);
    const bool following = grounded && on_something && std::abs(start - initial.height) < standing_on;

    Vec2 point(from.x, from.z);
    const Vec2 way = Vec2(to.x, to.z) - point;
    // A way of 0.5 makes 7 pieces. A way of zero still makes one, which resolve relies on to test
    // a point in place. Beyond 10.24 the pieces become longer than 0.08.
    const int steps = std::clamp(int(std::ceil(way.length() / 0.08)), 1, 128);
    double feet = start;
    for (int i = 1; i <= steps; ++i) {
        const double wished = start + (end - start) * i / steps;
        // Rocks are left out here, as allowed judges them by height; as circles they would block
        // whoever walks on top.
        const Vec2 next = resources_.collide(point, point + way / steps, bodies, true);
        // If all three are refused, the point stays where it is for this piece.
        for (const Vec2 tried : {next, Vec2(next.x, point.y), Vec2(point.x, next.y)})  // slides along one axis
            if (allowed(tried, following, grounded, feet, wished)) {
                point = tried;
                break;
            }
        const Surface::Support below = surface_.support(point.x, point.y);
        // The next piece measures its step up from here, so a slope of tops can be climbed bit by
        // bit.
        feet = following && !below.id.empty() ? below.height : wished;
    }

    const Surface::Support below = surface_.support(point.x, point.y);
    const double ground = surface_.terrain(point.x, point.y);
    bool landed = false;
    if (grounded) {
        if (following && !below.id.empty()) feet = below.height;
        // Grounded feet well above what was below them at the start keep their height, which makes
        // falling true in the result. Feet that followed a top and left it keep the wished height
        // for the same reason.
        if (!following) feet = start > initial.height + standing_on ? start : ground;
    } else if (feet <= below.height + touching && start >= below.height - standing_on && end <= start + touching) {
        // Landing takes feet that have come down to the top, did not start well below it and are
        // not rising; otherwise a jump beside a rock would be pulled up onto it.
        feet = below.height, landed = true;
    }
    if (feet < ground) feet = ground, landed = true;
    return {.position = {point.x, std::max(0.0, feet - ground), point.y},
            .support = std::max(0.0, below.height - ground),
            .landed = landed,
            .falling = grounded && feet > below.height + 0.04};
}

// Wider than a foot: its edges may neither hang over a rock nor stand in a tree.
bool LandWalk::mount_fits(Vec3 point, game::HullSweep::Probes body) const {
    // A radius of 0.9 tests the centre and four points 0.5 away from it. Up to 0.4 all five
    // coincide. The height of the point is absolute here, unlike in over_ground.
    for (const game::Probe& probe : body) {
        const double extra = std::max(0.0, probe.radius - 0.4);
        for (const Vec2 off : {Vec2(), Vec2(extra, 0), Vec2(-extra, 0), Vec2(0, extra), Vec2(0, -extra)}) {
            const Vec2 at(point.x + probe.x + off.x, point.z + probe.z + off.y);
            const Surface::Support below = surface_.support(at.x, at.y);
            if (!below.id.empty() && below.height > point.y + standing_on) return false;
            if ((resources_.collide(at, at, {}, true) - at).length() > 0.01) return false;
        }
    }
    return true;
}

LandWalk::Step LandWalk::resolve(Vec3 from, Vec3 to, const std::vector<game::ContactBody>& bodies, bool grounded,
                                 const game::HullSweep::Hulls& hulls, game::HullSweep::Probes body) {
    const bool mounted = body.size() > 1;
    // The destructor sets least_rock back to 0 on each way out of resolve, so that later queries
    // for walkers count small rocks again.
    struct Riding {  // for this step only
        double& least_rock;
        ~Riding() { least_rock = 0; }
    } const riding{resources_.least_rock};
    if (mounted) resources_.least_rock = rules_.small_rock;

    const MoveResult base = over_ground(from, to, bodies, grounded);
    const Bounds& bounds = from.x < -10000 ? rules_.training : rules_.vale;
    // A point is refused if over_ground, asked to stand there, would shift it sideways by more
    // than 0.01.
    const auto admitted = [&](Vec3 point) {
        if (!bounds.holds(point) || (mounted && !mount_fits(point, body))) return false;
        const Vec3 here = relative(point);
        return game::planar_distance(over_ground(here, here, bodies, true).position, here) <= 0.01;
    };
    const auto mode = mounted ? game::HullSweep::Mode::path : game::HullSweep::Mode::room;
    const Vec3 next = sweep_.sweep(absolute(from), absolute(base.position), hulls, body, admitted, mode);
    const Vec3 reached = relative(next);
    MoveResult settled = over_ground(reached, reached, bodies, grounded);
    // Once more out of the boxes, should the ground have led into one.
    const Vec3 end = absolute(settled.position), clear = sweep_.sweep(end, end, hulls, body, admitted, mode);
    // With no clear place the step is given up: the position is the old one, the other values
    // remain those of base.
    if (sweep_.overlaps(clear, hulls, body) || !admitted(clear)) {
        settled = base;
        settled.position = from;
        return {settled, true};
    }
    settled.position = relative(clear);
    return {settled, game::planar_distance(settled.position, base.position) > 0.035};
}

}  // namespace reserve
