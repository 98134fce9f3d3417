#pragma once
// A circuit: a closed road, and boxes that stand beside it. Points are metres on the ground: x, and z as their y.
#include <vector>

#include "engine/base/geometry.h"
#include "engine/files/files.h"

namespace game {

struct Course {
    struct Box {
        engine::Vec2 middle, half;  // half of its extents
    };
    std::vector<engine::Vec2> nodes;  // the last is followed by the first
    double width = 0;                 // of the road
    int start = 0;                    // the node where a lap begins
    std::vector<int> checkpoints;     // nodes, in the order of driving; the first is the start
    engine::Rect bounds;
    std::vector<Box> boxes;

    static engine::Result<Course> load(const engine::Package& package, std::string_view file);
    // Has to follow every change of the members above.
    void index();

    int count() const { return static_cast<int>(nodes.size()); }
    engine::Vec2 node(int i) const { return nodes[static_cast<std::size_t>((i % count() + count()) % count())]; }
    engine::Vec2 right_of(int i) const;     // of the way from node i to the next; of length 1
    int nearest(engine::Vec2 at) const;     // node
    bool is_back(int i, double yaw) const;  // who looks that way at node i looks where one comes from
    bool on_road(engine::Vec2 at, double radius) const;

    // The boxes that a car there can meet within one step.
    static constexpr double reach = 4;  // metres, with the car's radius
    const std::vector<std::uint16_t>& near_boxes(engine::Vec2 at) const { return cell(at).boxes; }

private:
    static constexpr double cell_size = 8;
    struct Cell {
        std::vector<std::uint16_t> boxes, roads;  // road i leads from node i to the next
    };
    const Cell& cell(engine::Vec2 at) const;

    int columns_ = 0, rows_ = 0;
    std::vector<Cell> cells_;
};

// Where a line from a to b comes nearest to a point.
engine::Vec2 nearest_on(engine::Vec2 a, engine::Vec2 b, engine::Vec2 point);
inline double yaw_along(engine::Vec2 way) { return std::atan2(way.x, way.y); }  // 0 looks along z

}  // namespace game
