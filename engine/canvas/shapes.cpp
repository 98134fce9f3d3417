// Lines, frames, polygons, circles and arcs: all of them triangles of plain colour.
#include "engine/canvas/painter.h"
#include "engine/canvas/triangulate.h"

namespace engine {
namespace {

// Lists keep their memory: shapes are drawn hundreds of times in a frame.
thread_local std::vector<std::uint32_t> indices;

}  // namespace

// A width that covers the same number of pixels wherever it is drawn.
double Painter::whole_pixels(double width) const {
    // At 2 pixels per unit a width of 1.4 is 2.8 pixels, rounded to 3, which gives 1.5 units. Thin
    // widths still get one pixel.
    return std::max(1.0, std::round(width * pixels_per_unit_)) / pixels_per_unit_;
}

// In this painter's coordinates.
Vec2 Painter::nearest_pixel(Vec2 point) const {
    // The shift is added before rounding and taken off afterwards, so the rounding follows the
    // screen's pixels and not this painter's origin.
    Vec2 moved{transform_.dx, transform_.dy}, on_screen = (point + moved) * pixels_per_unit_;
    // Adding a half and rounding down sends halves the same way on both sides of zero, where
    // std::round would send them away from it.
    return Vec2{std::floor(on_screen.x + 0.5), std::floor(on_screen.y + 0.5)} / pixels_per_unit_ - moved;
}

void Painter::frame(const Rect& area, Color color, double width) {
    Rect outer = area;
    if (on_pixels()) {
        // Both corners are rounded, not the size, so frames that share an edge put it on the same
        // pixel.
        Vec2 from = nearest_pixel(area.position()), to = nearest_pixel({area.right(), area.bottom()});
        outer = {from.x, from.y, to.x - from.x, to.y - from.y};
        width = whole_pixels(width);
    }
    // The bars would meet or overlap, so the whole area is filled instead.
    if (outer.width <= 2 * width || outer.height <= 2 * width) return rect(outer, color);
    rect({outer.x, outer.y, outer.width, width}, color);
    rect({outer.x, outer.bottom() - width, outer.width, width}, color);
    // The upright bars leave out the height of the level ones, so a translucent colour is not
    // painted twice in the corners.
    rect({outer.x, outer.y + width, width, outer.height - 2 * width}, color);
    rect({outer.right() - width, outer.y + width, width, outer.height - 2 * width}, color);
}

void Painter::line(Vec2 from, Vec2 to, Color color, double width) {
    // True when exactly one coordinate agrees. A line without length goes on to `polyline`, which
    // drops it.
    if (on_pixels() && (from.x == to.x) != (from.y == to.y)) {
        // Level or upright: as thick as its neighbours, whatever pixel it falls on.
        width = whole_pixels(width);
        Vec2 half = from.y == to.y ? Vec2{0, width / 2} : Vec2{width / 2, 0};
        Vec2 start = nearest_pixel(Vec2{std::min(from.x, to.x), std::min(from.y, to.y)} - half);
        Vec2 length{std::abs(from.x - to.x), std::abs(from.y - to.y)};
        // The side across the line has length 0 and takes the width: from (0, 5) to (10, 5) with
        // width 2, the rectangle starts at (0, 4) and measures 10 by 2.
        return rect({start.x, start.y, std::max(length.x, width), std::max(length.y, width)}, color);
    }
    polyline(std::array{from, to}, color, width);
}

void Painter::polyline(std::span<const Vec2> all, Color color, double width, bool closed) {
    thread_local std::vector<Vec2> points;
    points.clear();
    // Points that coincide are dropped, because `normal` divides by the distance between
    // neighbours.
    for (Vec2 point : all)
        if (points.empty() || (point - points.back()).length() > 1e-6) points.push_back(point);
    if (closed && points.size() > 1 && (points.front() - points.back()).length() <= 1e-6) points.pop_back();
    std::size_t count = points.size();
    if (count < 2) return;
    // Closed, two points would run back over their own line.
    if (count == 2) closed = false;

    auto normal = [&](std::size_t from) {
        Vec2 along = points[(from + 1) % count] - points[from];
        return Vec2{-along.y, along.x} / along.length();
    };
    // One strip, mitred at the joints, so that nothing translucent overlaps. Where a mitre would be longer than three
    // times half the width, the corner is cut off.
    thread_local std::vector<Corner> corners;
    corners.clear();
    auto add = [&](Vec2 point, Vec2 out) {
        corners.push_back({point + out * (width / 2)});
        corners.push_back({point - out * (width / 2)});
    };
    for (std::size_t i = 0; i < count; ++i) {
        Vec2 before = closed || i > 0 ? normal((i + count - 1) % count) : normal(i);
        Vec2 after = closed || i + 1 < count ? normal(i) : before;
        Vec2 sum = before + after;
        double squared = sum.x * sum.x + sum.y * sum.y;
        // The mitre reaches 2 / |sum| half widths, which stays below 3 while the square of the sum
        // is above 4/9. Straight on, the square is 4 and the result is the normal itself; at a
        // right angle it is 2 and the mitre is 1.41 half widths long.
        if (squared > 4.0 / 9)
            add(points[i], sum * (2 / squared));
        else
            add(points[i], before), add(points[i], after);
    }
    indices.clear();
    std::uint32_t pairs = corners.size() / 2;
    // Counts pairs of corners, not points, since a cut corner adds two pairs. An open strip stops
    // one pair early; a closed one joins the last pair to the first.
    for (std::uint32_t i = 0; i + (closed ? 0 : 1) < pairs; ++i) {
        std::uint32_t a = i * 2, b = (i + 1) % pairs * 2;
        indices.insert(indices.end(), {a, a + 1, b + 1, a, b + 1, b});
    }
    triangles(nullptr, corners, indices, color);
}

void Painter::polygon(std::span<const Vec2> points, Color color) {
    thread_local std::vector<Corner> corners;
    corners.clear();
    for (Vec2 point : points) corners.push_back({point});
    // The corners keep the order of the points, so the indices of `triangulate` fit them.
    triangles(nullptr, corners, triangulate(points), color);
}

void Painter::circle(Vec2 center, double radius, Color color, int segments) {
    thread_local std::vector<Corner> corners;
    corners.clear();
    indices.clear();
    for (int i = 0; i < segments; ++i) {
        double angle = 2 * pi * i / segments;
        corners.push_back({center + Vec2{std::cos(angle), std::sin(angle)} * radius});
        // A fan around corner 0: 6 segments give 4 triangles, and fewer than 3 segments draw
        // nothing.
        if (i >= 2) indices.insert(indices.end(), {0u, i - 1u, std::uint32_t(i)});
    }
    triangles(nullptr, corners, indices, color);
}

void Painter::arc(Vec2 center, double radius, double from, double to, Color color, double width, int segments) {
    thread_local std::vector<Corner> corners;
    corners.clear();
    indices.clear();
    // One more pair than there are segments, so that the last one lies at `to`.
    for (int i = 0; i <= segments; ++i) {
        double angle = lerp(from, to, double(i) / segments);
        Vec2 out{std::cos(angle), std::sin(angle)};
        corners.push_back({center + out * (radius + width / 2)});
        // A width above twice the radius would carry the inner edge through the centre to the
        // other side, so it stops at the centre.
        corners.push_back({center + out * std::max(0.0, radius - width / 2)});
        if (i > 0) {
            // The outer corner of the previous pair: for i = 1 the triangles are 0, 1, 3 and 0, 3,
            // 2.
            std::uint32_t a = i * 2 - 2;
            indices.insert(indices.end(), {a, a + 1, a + 3, a, a + 3, a + 2});
        }
    }
    triangles(nullptr, corners, indices, color);
}

}  // namespace engine
