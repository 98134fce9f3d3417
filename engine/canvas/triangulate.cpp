#include "engine/canvas/triangulate.h"

namespace engine {
namespace {

// Twice the area, positive when a, b, c turn clockwise on the screen.
double turn(Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

}  // namespace

const std::vector<std::uint32_t>& triangulate(std::span<const Vec2> points) {
    thread_local std::vector<std::uint32_t> left, triangles;
    left.clear(), triangles.clear();
    double area = 0;
    for (std::uint32_t i = 0; i < points.size(); ++i) {
        left.push_back(i);
        area += turn({}, points[i], points[(i + 1) % points.size()]);
    }
    double side = area < 0 ? -1 : 1;

    // Cut off ears: corners that turn outwards and hold no other corner.
    auto is_ear = [&](std::size_t at) {
        std::size_t count = left.size();
        std::uint32_t before = left[(at + count - 1) % count], tip = left[at], after = left[(at + 1) % count];
        Vec2 a = points[before], b = points[tip], c = points[after];
        if (turn(a, b, c) * side <= 0) return false;
        for (std::uint32_t other : left) {
            Vec2 p = points[other];
            if (p == a || p == b || p == c) continue;
            if (turn(a, b, p) * side >= 0 && turn(b, c, p) * side >= 0 && turn(c, a, p) * side >= 0) return false;
        }
        return true;
    };
    while (left.size() >= 3) {
        std::size_t count = left.size(), ear = 0;
        while (ear < count && !is_ear(ear)) ++ear;
        if (ear == count) {
            // Only corners without area are left, or the outline crosses itself: take a flat one first.
            for (ear = 0; ear + 1 < count; ++ear)
                if (turn(points[left[(ear + count - 1) % count]], points[left[ear]], points[left[(ear + 1) % count]]) ==
                    0)
                    break;
        }
        triangles.insert(triangles.end(), {left[(ear + count - 1) % count], left[ear], left[(ear + 1) % count]});
        left.erase(left.begin() + std::ptrdiff_t(ear));
    }
    return triangles;
}

}  // namespace engine
