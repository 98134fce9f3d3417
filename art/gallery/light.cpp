// Where light gets to on the stage.
#include "art/gallery/stage.h"

namespace art::gallery {
namespace {

Vec3 divided(Vec3 a, Vec3 b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }

constexpr double corner_probe = 7;  // how far from a surface its corner is felt
constexpr Light in_a_corner{0.80, 0.80, 0.90};

}  // namespace

bool Cloud::crosses(Vec3 from, Vec3 way, double& in, double& out) const {
    const Vec3 o = divided(from - at, size), d = divided(way, size);
    const double a = dot(d, d), b = dot(o, d), root = b * b - a * (dot(o, o) - 1);
    if (root <= 0) return false;
    in = (-b - std::sqrt(root)) / a;
    out = (-b + std::sqrt(root)) / a;
    return true;
}

// Everything that a ball of this radius meets on its way from p.
void Stage::gather(Vec3 p, Vec3 way, double far, double radius, Neighbours& near) const {
    near.clear();
    const auto meets = [&](Vec3 middle, double reach) {
        const Vec3 d = middle - p - way * std::clamp(dot(middle - p, way), 0.0, far);
        return dot(d, d) < (reach + radius) * (reach + radius);
    };
    for (const Actor& a : actors_) {
        if (!a.thing.casts || !meets(a.middle, a.radius)) continue;
        for (const Placed& s : a.solids)
            if (s.solid.op != Op::paint && meets(s.solid.middle, s.solid.reach + s.solid.blend)) near.push_back(&s);
    }
}

bool Stage::blocked(Vec3 p, Vec3 way, double far, Neighbours& near) const {
    double in, out;
    for (const Actor& a : actors_)
        for (const Cloud& c : a.thing.clouds)
            if (a.thing.casts && c.crosses(p - a.thing.at, way, in, out) && out > 0) return true;
    gather(p, way, far, 0, near);
    if (near.empty()) return false;
    for (double t = 1, d; t < far; t += std::max(d * 0.9, 0.6))
        if ((d = distance(near, p + way * t)) < 0.25) return true;
    return false;
}

// A solid takes the lamps at one distance, measured at `from`, or their steps would cross it as arcs.
Stage::Lit Stage::light(Vec3 p, Vec3 normal, Vec3 from) const {
    thread_local Neighbours near;
    if (p.z < wall_z(p.x) && rig.outdoors.r > 0) return {0, rig.outdoors};
    Lit lit{0, rig.shade};

    // What is upright is shaded by what stands out above it, not below.
    const Vec3 probe = p + normal * corner_probe + Vec3{0, 6 * (1 - std::fabs(normal.y)), 0};
    gather(probe, {}, 0, corner_probe, near);
    const double to_ground = normal.y > 0.9 ? corner_probe : probe.y;
    const double to_things = near.empty() ? corner_probe : distance(near, probe);
    if (std::min(to_ground, to_things) < corner_probe * 0.45) lit.tint = lit.tint * in_a_corner;

    const double facing_key = dot(normal, rig.to_key);
    if (facing_key > 0.08 && rig.open(p) && !blocked(p + normal * 1.5, rig.to_key, 700, near)) {
        lit.tint = lit.tint + rig.key * (facing_key > 0.3 ? 1.0 : 0.5);
        lit.lift = facing_key > 0.3;
    }

    double best = 0;  // the strongest lamp counts, not the sum, so that pools of light never cross
    const Lamp* strongest = nullptr;
    for (const Lamp& lamp : rig.lamps) {
        const double facing = 0.4 + 0.8 * std::max(0.0, dot(normal, unit(lamp.at - p)));
        const double strength = (1 - (lamp.at - from).length() / lamp.range) * facing;
        if (strength > best) best = strength, strongest = &lamp;
    }
    if (strongest) lit.tint = lit.tint + strongest->light * (std::floor(std::min(1.0, best * 1.3) * 5 + 0.5) / 5);
    if (best > 0.6) lit.lift = 1;
    return lit;
}

}  // namespace art::gallery
