/*
 * Cuts ground polygons and lines down to what the view shows. Polygons are cut at the near limit
 * on the ground, then mapped to the screen and cut at the four edges of the viewport. clip_near()
 * and present() hand out the same thread-local polygon, so a result holds until the next call of
 * either on that thread, whichever Clipper it is made on. segment() works on its own copies and
 * leaves that polygon alone.
 */
#include "game/view/clipper.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace game {

using engine::Vec2;

namespace {

constexpr char policy_file[] = "ports/world-projection-v1/policy-v1.json";

// What is being cut, and what it was: kept for their memory.
thread_local Clipper::Polygon polygon, kept;

// Leaves the part where distance(point) >= 0.
template <class Distance>
void cut(Distance distance) {
    if (polygon.empty()) return;
    kept.clear();
    // Starting from the last point takes in the edge that closes the polygon.
    Vec2 previous = polygon.back();
    double dp = distance(previous);
    for (Vec2 point : polygon) {
        double dc = distance(point);
        // The signs differ here, so the divisor is not 0. From 2 inside to 6 outside, the crossing
        // lies at 2 / (2 + 6) = 0.25 of the way. It goes in before the point itself, which keeps
        // the order round the polygon.
        if ((dp >= 0) != (dc >= 0)) kept.push_back(previous + (point - previous) * (dp / (dp - dc)));
        if (dc >= 0) kept.push_back(point);
        previous = point, dp = dc;
    }
    std::swap(polygon, kept);
}

// How far inside each edge of the view a point lies: left, right, top, bottom.
std::array<double, 4> inside(const engine::Rect& view, Vec2 p) {
    return {p.x - view.x, view.right() - p.x, p.y - view.y, view.bottom() - p.y};
}

}  // namespace

engine::Result<Clipper> Clipper::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const engine::JsonReader& json) {
        return Clipper(static_cast<std::size_t>(json["maxInputVertices"].integer()), json["nearInsetMeters"].number());
    });
}

const Clipper::Polygon& Clipper::clip_near(std::span<const Vec2> ground, const Navigation& navigation) const {
    auto finite = [](Vec2 p) { return std::isfinite(p.x) && std::isfinite(p.y); };
    polygon.clear();
    // Too few or too many points, or one that isn't finite, give an empty polygon, the same as
    // ground that lies wholly before the near limit.
    if (ground.size() < 3 || ground.size() > most_ || !std::all_of(ground.begin(), ground.end(), finite))
        return polygon;
    polygon.assign(ground.begin(), ground.end());
    double limit = near_limit(navigation);
    cut([&](Vec2 p) { return navigation.depth(p) - limit; });
    return polygon;
}

const Clipper::Polygon& Clipper::present(std::span<const Vec2> ground, const ScreenMapping& screen) const {
    clip_near(ground, screen.navigation());
    // Mapped after the near cut, so that screen_pixel() isn't given points nearer than the limit.
    for (Vec2& point : polygon) point = screen.screen_pixel(point);
    for (std::size_t edge = 0; edge < 4; ++edge) cut([&](Vec2 p) { return inside(screen.viewport(), p)[edge]; });
    return polygon;
}

std::optional<std::pair<Vec2, Vec2>> Clipper::segment(Vec2 a, Vec2 b, const ScreenMapping& screen) const {
    double limit = near_limit(screen.navigation());
    double da = screen.navigation().depth(a) - limit, db = screen.navigation().depth(b) - limit;
    if (da < 0 && db < 0) return std::nullopt;
    // Moves the end that is too near onto the limit. With da = -1 and db = 3 that is -1 / -4 =
    // 0.25 of the way from a to b.
    if ((da < 0) != (db < 0)) (da < 0 ? a : b) = a + (b - a) * (da / (da - db));

    Vec2 from = screen.screen_pixel(a), to = screen.screen_pixel(b);
    auto from_inside = inside(screen.viewport(), from), to_inside = inside(screen.viewport(), to);
    double low = 0, high = 1;
    for (std::size_t edge = 0; edge < 4; ++edge) {
        double start = from_inside[edge], end = to_inside[edge];
        if (start < 0 && end < 0) return std::nullopt;
        if ((start < 0) == (end < 0)) continue;
        // The share of the way at which the line crosses this edge: from -50 to 150 it is 0.25.
        // Coming in raises low, going out lowers high, so what remains lies inside all edges tried
        // so far.
        double crossing = start / (start - end);
        if (start < 0)
            low = std::max(low, crossing);
        else
            high = std::min(high, crossing);
    }
    // A line that passes a corner outside leaves one edge before it enters by another, so low ends
    // above high.
    if (!(low <= high)) return std::nullopt;
    return std::pair(from + (to - from) * low, from + (to - from) * high);
}

}  // namespace game
