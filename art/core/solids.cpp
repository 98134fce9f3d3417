#include "art/core/solids.h"

namespace art {
namespace {

Vec3 divided(Vec3 a, Vec3 b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }

double ball(Vec3 q, Vec3 radii) {
    const double a = divided(q, radii).length(), b = divided(divided(q, radii), radii).length();
    return b < 1e-9 ? -std::min({radii.x, radii.y, radii.z}) : a * (a - 1) / b;
}

double box(Vec3 q, Vec3 half, double round) {
    const Vec3 d{std::fabs(q.x) - half.x + round, std::fabs(q.y) - half.y + round, std::fabs(q.z) - half.z + round};
    const Vec3 out{std::max(d.x, 0.0), std::max(d.y, 0.0), std::max(d.z, 0.0)};
    return out.length() + std::min(std::max({d.x, d.y, d.z}), 0.0) - round;
}

double limb(Vec3 q, double height, double r1, double r2) {
    const double x = std::sqrt(q.x * q.x + q.z * q.z), b = (r1 - r2) / height, a = std::sqrt(1 - b * b);
    const double k = a * q.y - b * x;
    if (k < 0) return std::sqrt(x * x + q.y * q.y) - r1;
    if (k > a * height) return std::sqrt(x * x + (q.y - height) * (q.y - height)) - r2;
    return x * a + q.y * b - r1;
}

double cone(Vec3 q, double height, double r1, double r2, double flat, double round) {
    const double z = q.z / flat, x = std::sqrt(q.x * q.x + z * z), t = std::clamp(q.y / height, 0.0, 1.0);
    const double slope = std::sqrt(1 + (r1 - r2) * (r1 - r2) / (height * height));
    const double dx = (x - mix(r1, r2, t)) / slope * std::min(1.0, flat) + round;
    const double dy = std::fabs(q.y - height / 2) - height / 2 + round;
    const double ox = std::max(dx, 0.0), oy = std::max(dy, 0.0);
    return std::sqrt(ox * ox + oy * oy) + std::min(std::max(dx, dy), 0.0) - round;
}

double soft_min(double a, double b, double k) {
    const double h = k > 0 ? std::max(k - std::fabs(a - b), 0.0) / k : 0;
    return std::min(a, b) - h * h * k * 0.25;
}

}  // namespace

double Solid::distance(Vec3 p) const {
    const Vec3 q = frame.axes.into(p - frame.at);
    switch (shape) {
        case Shape::ball:
            return ball(q, size);
        case Shape::box:
            return box(q, size, r1);
        case Shape::limb:
            return limb(q, size.y, r1, r2);
        case Shape::cone:
            return cone(q, size.y, r1, r2, size.z, size.x);
    }
    return 1e9;
}

double distance(const Neighbours& near, Vec3 p, const Placed** hit) {
    double best = 1e9;
    for (std::size_t i = 0; i < near.size();) {
        const int part = near[i]->part;
        double d = 1e9, closest = 1e9;
        const Placed* mine = nullptr;
        for (; i < near.size() && near[i]->part == part; i++) {
            const Solid& s = near[i]->solid;
            if (s.op == Op::paint) continue;
            const double e = s.distance(p);
            if (s.op == Op::cut) {
                d = -soft_min(-d, e, s.blend);
                continue;
            }
            if (e < closest) closest = e, mine = near[i];
            d = d > 1e8 ? e : soft_min(d, e, s.blend);
        }
        if (d < best) {
            best = d;
            if (hit) *hit = mine;
        }
    }
    return best;
}

Vec3 normal(const Neighbours& near, Vec3 p) {
    const double e = 0.6;
    return unit(
        Vec3{1, -1, -1} * distance(near, p + Vec3{e, -e, -e}) + Vec3{-1, -1, 1} * distance(near, p + Vec3{-e, -e, e}) +
        Vec3{-1, 1, -1} * distance(near, p + Vec3{-e, e, -e}) + Vec3{1, 1, 1} * distance(near, p + Vec3{e, e, e}));
}

Material material(const Neighbours& near, Vec3 p, const Placed& hit) {
    Material m = hit.solid.material;
    for (const Placed* f : near)
        if (f->part == hit.part && f->solid.op == Op::paint && f->solid.distance(p) < 0) m = f->solid.material;
    return m;
}

double crease(const Neighbours& near, Vec3 p, Vec3 normal) {
    return 1 - std::clamp(distance(near, p + normal * 3) / 3, 0.0, 1.0);
}

Sculpt& Sculpt::part(double shade) {
    parts.emplace_back().shade = shade;
    return join();
}
Sculpt& Sculpt::puffy(Vec3 middle, double how) {
    parts.back().middle = middle;
    parts.back().puffy = how;
    return *this;
}
Sculpt& Sculpt::add(Solid solid) {
    solid.op = op_;
    parts.back().solids.push_back(solid);
    return *this;
}

Sculpt& Sculpt::ball(const Frame& f, Vec3 at, Vec3 radii, Material m, double blend) {
    return add({Shape::ball, {}, m, {f(at), f.axes}, radii, 0, 0, blend, f(at), std::max({radii.x, radii.y, radii.z})});
}
Sculpt& Sculpt::box(const Frame& f, Vec3 at, Vec3 half, double round, Material m, double blend) {
    return add({Shape::box, {}, m, {f(at), f.axes}, half, round, 0, blend, f(at), half.length()});
}
Sculpt& Sculpt::limb(Vec3 from, Vec3 to, double r1, double r2, Material m, double blend) {
    const Vec3 way = to - from;
    const double l = std::max(way.length(), 0.01);
    r2 = std::clamp(r2, r1 - l * 0.98, r1 + l * 0.98);  // else the larger ball swallows the smaller
    const Axes axes = along(way, std::fabs(way.x) > 0.9 * l ? Vec3{0, 0, 1} : Vec3{1, 0, 0});
    return add(
        {Shape::limb, {}, m, {from, axes}, {0, l, 0}, r1, r2, blend, mix(from, to, 0.5), l / 2 + std::max(r1, r2)});
}
Sculpt& Sculpt::cone(const Frame& f, Vec3 at, double height, double r1, double r2, double flat, double round,
                     Material m, double blend) {
    const Vec3 middle = f(at + Vec3{0, height / 2, 0});
    const double reach = Vec3{std::max(r1, r2), height / 2, 0}.length();
    return add({Shape::cone, {}, m, {f(at), f.axes}, {round, height, flat}, r1, r2, blend, middle, reach});
}

}  // namespace art
