/*
 * Shapes an attack's afterimage in ways that differ by a few switches. The attack is first
 * stripped of its trace and foot and made into a ribbon; quads() turns the ribbon into corners and
 * may thin its ends. Polygons are tidied by present() and judged by fills(), which both rest on
 * area() and hull().
 */
#include "extras/reserve/afterimage_versions.h"

#include <fmt/format.h>

namespace reserve {

using engine::Vec2;
using engine::Vec3;
using game::AttackShape;
using game::Ribbon;

namespace {

// Half the sum of cross products; abs makes the winding irrelevant. Where a polygon crosses
// itself, parts of opposite winding cancel, which fills() makes use of.
double area(const std::vector<Vec2>& polygon) {
    double twice = 0;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Vec2 a = polygon[i], b = polygon[(i + 1) % polygon.size()];
        twice += a.x * b.y - b.x * a.y;
    }
    return std::abs(twice) / 2;
}

// Sorted by x, then y, the points are walked forwards for one side and backwards for the other.
// Only strict left turns stay, so doubles and points on a straight edge drop out. `kept` guards
// what a walk may not take away: the start, then the whole first side.
std::vector<Vec2> hull(std::vector<Vec2> points) {
    std::sort(points.begin(), points.end(), [](Vec2 a, Vec2 b) { return std::tie(a.x, a.y) < std::tie(b.x, b.y); });
    std::vector<Vec2> made;
    const auto add = [&made](Vec2 point, std::size_t kept) {
        const auto turns = [&] {
            const Vec2 a = made[made.size() - 2], b = made.back();
            return (b.x - a.x) * (point.y - a.y) - (b.y - a.y) * (point.x - a.x) > 0;
        };
        while (made.size() > kept && !turns()) made.pop_back();
        made.push_back(point);
    };
    for (const Vec2 point : points) add(point, 1);
    const std::size_t lower = made.size();
    for (std::size_t i = points.size(); i-- > 1;) add(points[i - 1], lower);
    if (made.size() > 1) made.pop_back();  // the first once more
    return made;
}

}  // namespace

std::optional<Ribbon> AfterimageVersion::afterimage(const AttackShape& shape, const game::CombatAction& action,
                                                    double now, game::AfterimagePolicy policy) const {
    AttackShape plain = shape;
    plain.trace = AttackShape::Trace::plain;
    plain.by_foot = false;
    if (!bounds_active) policy.max_active_ms = std::numeric_limits<double>::infinity();
    return Ribbon::of(plain, action, now, policy, policy.melee_height);
}

void AfterimageVersion::quads(const Ribbon& ribbon, std::vector<Vec3>& out, double age, int layer,
                              const game::AfterimagePolicy& policy) const {
    ribbon.quads(out, age, layer, policy, 1);
    if (sharp_ends || ribbon.shape.form != AttackShape::Form::sector || out.size() < 4) return;
    // The inner corners anew: one width for each piece, from the depth of a band of full width.
    const std::size_t count = out.size() / 4;
    const Vec3 middle = ribbon.shape.origin;
    const auto distance = [&](Vec3 p) { return game::planar_distance(p, middle); };
    const double outer = distance(out[0]);
    double inner = outer;
    for (const Vec3& corner : out) inner = std::min(inner, distance(corner));
    for (std::size_t i = 0; i < count; ++i) {
        // Corners 0 and 1 of a piece lie outside, 3 and 2 inside. With four pieces the first has
        // sin(pi / 8) = 0.38 and so 0.3 + 0.7 * 0.38 = 0.57 of the full width, the second 0.95.
        const double taper = std::sin(engine::pi * (double(i) + 0.5) / double(count));
        const double inside = engine::lerp(outer, inner, 0.3 + 0.7 * taper) / outer;
        for (const auto& [from, to] : {std::pair(1, 2), {0, 3}}) {
            const Vec3 edge = out[i * 4 + std::size_t(from)];
            out[i * 4 + std::size_t(to)] = {middle.x + (edge.x - middle.x) * inside, edge.y,
                                            middle.z + (edge.z - middle.z) * inside};
        }
    }
}

std::vector<Vec2> AfterimageVersion::present(std::vector<Vec2> polygon) const {
    if (convex && polygon.size() >= 3) polygon = hull(std::move(polygon));
    if (polygon.size() < 3 || area(polygon) <= 1) return {};
    return polygon;
}

// With `checks_fills` on, a piece has to be convex to within 0.001: a square of 10 with a corner
// of 5 cut out has an area of 75 and a hull of 87.5, and is refused.
bool AfterimageVersion::fills(const std::vector<Vec2>& piece, bool behind) const {
    if (piece.size() < 3 || (behind && clips_telegraphs)) return false;
    // One that is folded covers less than its hull.
    return !checks_fills || (area(piece) > 1 && area(hull(piece)) - area(piece) < 0.001);
}

std::string AfterimageVersion::context(std::string_view actor_id, std::string_view origin,
                                       std::string_view place) const {
    return heeds_floor ? fmt::format("{}|{}|{}", actor_id, origin, place) : fmt::format("{}|{}", actor_id, origin);
}

}  // namespace reserve
