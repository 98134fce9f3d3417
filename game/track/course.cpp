/*
 * Reads a circuit from a packaged JSON document, checks it, and sorts its roads and boxes into a
 * grid of square cells. load() fills the plain members first and calls index() last, since the
 * grid is made from them. on_road() and near_boxes() then look into one cell instead of going
 * through the whole course. That is enough because index() enters a thing with a margin around it.
 */
#include "game/track/course.h"

namespace game {

using engine::JsonReader;
using engine::Rect;
using engine::Vec2;

namespace {

constexpr double widest_radius = 4;  // of anything that drives
Vec2 point(const JsonReader& json) { return {json["x"].number(), json["z"].number()}; }

}  // namespace

// The share of the way is clamped to 0 to 1, so a point beyond an end gets that end. The least
// divisor covers a equal to b: the share is then 0 and the answer a.
Vec2 nearest_on(Vec2 a, Vec2 b, Vec2 point) {
    const Vec2 way = b - a;
    return a + way * std::clamp(dot(point - a, way) / std::max(0.0001, dot(way, way)), 0.0, 1.0);
}

engine::Result<Course> Course::load(const engine::Package& package, std::string_view file) {
    return engine::read_document(package, file, [](const JsonReader& json) {
        const JsonReader track = json["track"], bounds = json["bounds"];
        const double left = bounds["minX"].number(), top = bounds["minZ"].number();
        Course course;
        for (const JsonReader& node : track["nodes"].items()) course.nodes.push_back(point(node));
        course.width = track["width"].number();
        course.start = static_cast<int>(track["startNode"].integer());
        for (const JsonReader& node : json["checkpoints"].items())
            course.checkpoints.push_back(static_cast<int>(node.integer()));
        course.bounds = {left, top, bounds["maxX"].number() - left, bounds["maxZ"].number() - top};
        for (const JsonReader& box : json["obstacles"].items())
            course.boxes.push_back({point(box), {box["w"].number() / 2, box["d"].number() / 2}});

        const auto is_node = [&](int node) { return node >= 0 && node < course.count(); };
        if (course.count() < 3) track["nodes"].refuse("has to hold at least three");
        if (!is_node(course.start)) track["startNode"].refuse("is no node");
        if (course.checkpoints.empty() || !std::ranges::all_of(course.checkpoints, is_node))
            json["checkpoints"].refuse("has to hold nodes");
        // The grid is made on this condition, as its size comes from the bounds: 1e4 metres a side
        // already make 1251 by 1251 cells.
        if (course.bounds.empty() || course.bounds.width > 1e4 || course.bounds.height > 1e4)
            bounds.refuse("is no land to drive on");
        else
            course.index();
        return course;
    });
}

void Course::index() {
    // The one more gives the far edge a cell: 80 metres make 11 columns, and a point at 80 falls
    // into column 10.
    columns_ = static_cast<int>(bounds.width / cell_size) + 1;
    rows_ = static_cast<int>(bounds.height / cell_size) + 1;
    cells_.assign(static_cast<std::size_t>(columns_ * rows_), {});
    // Both ends are clamped as in cell(), so what lies outside the bounds is entered in the border
    // cells, where a point outside looks for it.
    const auto mark = [this](Rect area, std::uint16_t i, std::vector<std::uint16_t> Cell::*list) {
        const auto limited = [](double at, int count) {
            return std::clamp(static_cast<int>(at / cell_size), 0, count - 1);
        };
        const int right = limited(area.right() - bounds.x, columns_), bottom = limited(area.bottom() - bounds.y, rows_);
        for (int row = limited(area.y - bounds.y, rows_); row <= bottom; ++row)
            for (int column = limited(area.x - bounds.x, columns_); column <= right; ++column)
                (cells_[static_cast<std::size_t>(row * columns_ + column)].*list).push_back(i);
    };
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        const Box& box = boxes[i];
        mark(Rect{box.middle.x - box.half.x, box.middle.y - box.half.y, box.half.x * 2, box.half.y * 2}.grown(reach),
             static_cast<std::uint16_t>(i), &Cell::boxes);
    }
    for (int i = 0; i < count(); ++i) {
        const Vec2 a = node(i), b = node(i + 1);
        // The margin is the limit of on_road() for the widest radius, 6.4 metres for a road 10
        // wide. The two have to change together, or a cell would lack roads that on_road() asks
        // about.
        mark(Rect{std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)}.grown(
                 width / 2 + 0.35 * widest_radius),
             static_cast<std::uint16_t>(i), &Cell::roads);
    }
}

const Course::Cell& Course::cell(Vec2 at) const {
    const int column = std::clamp(static_cast<int>((at.x - bounds.x) / cell_size), 0, columns_ - 1),
              row = std::clamp(static_cast<int>((at.y - bounds.y) / cell_size), 0, rows_ - 1);
    return cells_[static_cast<std::size_t>(row * columns_ + column)];
}

Vec2 Course::right_of(int i) const {
    const Vec2 way = node(i + 1) - node(i);
    return Vec2{way.y, -way.x} / std::max(0.0001, way.length());
}

int Course::nearest(Vec2 at) const {
    return static_cast<int>(std::ranges::min_element(nodes, {}, [at](Vec2 node) { return (node - at).length(); }) -
                            nodes.begin());
}

// The cosine spares bringing the yaw into a range. Below -0.5 is more than 120 degrees off the
// way: 100 degrees give -0.17 and don't count, 150 give -0.87 and do.
bool Course::is_back(int i, double yaw) const { return std::cos(yaw - yaw_along(node(i + 1) - node(i))) < -0.5; }

bool Course::on_road(Vec2 at, double radius) const {
    const double limit = width / 2 + 0.35 * radius;
    return std::ranges::any_of(cell(at).roads, [&](int road) {
        const Vec2 aside = at - nearest_on(node(road), node(road + 1), at);
        return dot(aside, aside) <= limit * limit;
    });
}

}  // namespace game
