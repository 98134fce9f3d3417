/*
 * Answers where one can stand, what blocks and where a move ends, from boxes sorted once into
 * cells. Colliders block and surfaces carry; each kind has its own cells, and a lookup reads a
 * single cell. That works because a box is entered into each cell from which it could matter, with
 * a margin around it. Points come in world coordinates and are shifted into the city's before a
 * lookup. A move is cut into short steps, each of which tests for obstacles first and then settles
 * on a floor.
 */
#include "extras/reserve/city_grid.h"

namespace reserve {

using engine::JsonReader;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr double world_x = 6000, cell_size = 16, band_height = 4, body_height = 2.3, margin = 0.8;

// Turns an offset into the box's own axes; the result's y runs along its depth. With a yaw of 90
// degrees, a point 1 away along x comes out as (0, 1).
Vec2 local(const CityGrid::Box& box, double x, double z) {
    const double dx = x - box.x, dz = z - box.z, c = std::cos(box.yaw), s = std::sin(box.yaw);
    return {dx * c - dz * s, dx * s + dz * c};
}
// The edge itself does not count as covered. A width of 18 with a padding of 0.32 covers less than
// 9.32 to either side.
bool covers(const CityGrid::Box& box, double x, double z, double padding_x, double padding_z) {
    const Vec2 at = local(box, x, z);
    return std::abs(at.x) < box.width / 2 + padding_x && std::abs(at.y) < box.depth / 2 + padding_z;
}

std::vector<CityGrid::Box> read_boxes(const JsonReader& read) {
    std::vector<CityGrid::Box> boxes;
    for (const JsonReader& from : read.items()) {
        // A number that is absent reads as 0, so a box without a yaw is not turned.
        const auto number = [&](const char* key) { return from.has(key) ? from[key].number() : 0; };
        boxes.push_back({.id = from.has("id") ? from["id"].text() : "city:floor",
                         .stair = from.has("kind") && from["kind"].text() == "stair",
                         .x = number("x"),
                         .z = number("z"),
                         .yaw = number("yaw"),
                         .width = number("w"),
                         .depth = number("d"),
                         .y = number("y"),
                         .height = number("h")});
    }
    return boxes;
}

}  // namespace

engine::Result<CityGrid::Data> CityGrid::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data;
    documents.read("city.json", [&](const JsonReader& read) {
        if (read.has("width")) data.width = read["width"].number();
        if (read.has("depth")) data.depth = read["depth"].number();
        // The spawn's second part is z, though a Vec2 calls it y; `escape` reads it back that way.
        if (read.has("spawn")) data.spawn = {read["spawn"]["x"].number(), read["spawn"]["z"].number()};
    });
    documents.read("collision.json", [&](const JsonReader& read) {
        data.colliders = read_boxes(read["colliders"]), data.surfaces = read_boxes(read["surfaces"]);
    });
    return documents.done(std::move(data));
}

CityGrid::CityGrid(Data data) : data_(std::move(data)) {
    // The cells point into `data_`, so its boxes must stay in place. A lookup reads only the
    // height band of the feet, hence the 2.25 below, the same as in `blocked`: a box from 5 to 8
    // is met by a body at 3, whose head reaches 5.25.
    for (const Box& box : data_.colliders) add(colliders_, box, box.y - 2.25, box.y + box.height);
    // Surfaces all go into band 0, whatever their height, and are looked up with a y of 0.
    for (const Box& box : data_.surfaces) add(surfaces_, box, 0, 0);
}

// Rounds down rather than towards zero; otherwise -1 and 1 would share a cell and the cells around
// the middle would be twice as wide.
CityGrid::Cell CityGrid::cell(double x, double z, double y) {
    return {int(std::floor(x / cell_size)), int(std::floor(z / cell_size)), int(std::floor(y / band_height))};
}

void CityGrid::add(Cells& cells, const Box& box, double below, double above) {
    const double c = std::abs(std::cos(box.yaw)), s = std::abs(std::sin(box.yaw));
    // Half the extent of the turned box along the world's axes, plus the margin. The margin has to
    // exceed the padding of any query: at 45 degrees a radius of 0.36 reaches 0.51 further, still
    // under 0.8.
    const double rx = (c * box.width + s * box.depth) / 2 + margin, rz = (s * box.width + c * box.depth) / 2 + margin;
    const Cell first = cell(box.x - rx, box.z - rz, below), last = cell(box.x + rx, box.z + rz, above);
    for (int i = first[0]; i <= last[0]; ++i)
        for (int j = first[1]; j <= last[1]; ++j)
            for (int band = first[2]; band <= last[2]; ++band) cells[{i, j, band}].push_back(&box);
}

const std::vector<const CityGrid::Box*>& CityGrid::at(const Cells& cells, const Cell& cell) {
    static const std::vector<const Box*> nothing;
    const auto found = cells.find(cell);
    return found == cells.end() ? nothing : found->second;
}

engine::Rect CityGrid::bounds() const {
    return engine::Rect{world_x - data_.width / 2, -data_.depth / 2, data_.width, data_.depth}.grown(-margin);
}

bool CityGrid::contains(Vec3 point, double padding) const {
    const engine::Rect within = bounds().grown(padding);
    return point.x >= within.x && point.x <= within.right() && point.z >= within.y && point.z <= within.bottom();
}

// Finds the highest surface at most `step` above the point, or else the ground at 0. From 0.2 a
// floor at 0.4 counts, as it is under 0.42, but one at 0.6 does not. The small padding keeps a
// foot supported on the seam between two floors.
CityGrid::Support CityGrid::support(Vec3 point, double step) const {
    const double x = point.x - world_x;
    Support best{0, "city:ground"};
    for (const Box* box : at(surfaces_, cell(x, point.z, 0)))
        if (box->y <= point.y + step && box->y > best.height && covers(*box, x, point.z, 0.015, 0.015))
            best = {box->y, box->id};
    return best;
}

bool CityGrid::blocked(Vec3 point, double radius) const {
    const double x = point.x - world_x;
    // The city ends in a wall 1 inside its edge.
    if (std::abs(x) > data_.width / 2 - 1 || std::abs(point.z) > data_.depth / 2 - 1) return true;
    for (const Box* box : at(colliders_, cell(x, point.z, point.y))) {
        // A top up to 0.25 above the feet does not block, which leaves room for the 0.22 step of
        // `support`. Feet at 0 pass a step of 0.2 but not a terrace of 1.
        const bool stepped_over = box->y + box->height <= point.y + 0.25, passed_under = box->y >= point.y + 2.25;
        // A stair is entered from its ends.
        if (!stepped_over && !passed_under && covers(*box, x, point.z, radius, box->stair ? 0 : radius)) return true;
    }
    return false;
}

// The mover counts as a point here, and only the body's radius keeps it away. A body without a
// height is taken to be level with the mover.
bool CityGrid::is_free(Vec3 at, const std::vector<Body>& bodies, double mover_y) {
    return std::none_of(bodies.begin(), bodies.end(), [&](const Body& body) {
        return std::abs(body.y.value_or(mover_y) - mover_y) < body_height &&
               std::hypot(at.x - body.x, at.z - body.z) < body.radius;
    });
}

Vec3 CityGrid::escape(Vec3 point, const std::vector<Body>& bodies) const {
    const double ground = support(point).height;
    const auto clear = [&](double x, double z) {
        return !blocked({x, ground, z}) && is_free({x, ground, z}, bodies, ground);
    };
    if (clear(point.x, point.z)) return {point.x, ground, point.z};
    // Searches rings 0.5 apart, up to 24 away, in directions 15 degrees apart, so the first hit
    // lies on the nearest free ring. If none is free, the spawn is the answer.
    for (int ring = 1; ring <= 48; ++ring)
        for (int k = 0; k < 24; ++k) {
            const double angle = k * engine::pi / 12;
            const double x = point.x + ring * 0.5 * std::cos(angle), z = point.z + ring * 0.5 * std::sin(angle);
            if (clear(x, z)) return {x, support({x, ground, z}).height, z};
        }
    return {data_.spawn.x, 0, data_.spawn.y};
}

game::MoveResult CityGrid::resolve_motion(Vec3 from, Vec3 to, const std::vector<Body>& bodies, bool mounted) const {
    constexpr double radius = 0.32;
    // A start inside something solid is freed first, and the wish to move is dropped.
    if (blocked(from, radius)) {
        const Vec3 out = escape(from, bodies);
        return {.position = out, .support = out.y};
    }
    const double dx = to.x - from.x, dz = to.z - from.z;
    // Steps are about 0.06 long, so a move of 1 takes 17. Beyond 9.6 the limit of 160 makes them
    // longer. There is at least one, so that a purely vertical move is handled and nothing is
    // divided by zero.
    const int steps = std::clamp(int(std::ceil(std::hypot(dx, dz) / 0.06)), 1, 160);
    Vec3 at = from;
    bool landed = false;
    for (int i = 1; i <= steps; ++i) {
        // Tests start from the higher of the height reached and the height planned. On a level
        // walk up stairs the plan stays at 0; from the 0.2 already climbed the next step at 0.4 is
        // found, from 0 it would not be.
        const double current = from.y + (to.y - from.y) * i / steps, probe = std::max(at.y, current);
        const auto fits = [&](double x, double z) {
            return !blocked({x, probe, z}, radius) && is_free({x, probe, z}, bodies, at.y);
        };
        if (fits(at.x + dx / steps, at.z)) at.x += dx / steps;  // each axis by itself: it slides
        if (fits(at.x, at.z + dz / steps)) at.z += dz / steps;
        const double floor = support({at.x, probe, at.z}).height;
        // A mount keeps to floors slightly above or below it. On foot one lands only by coming
        // down to a floor from above; the condition on `to.y` keeps a jump from landing again in
        // its first steps.
        if (mounted && at.y - 0.23 <= floor && floor <= at.y + 0.22)
            at.y = floor;
        else if (current <= floor + 0.025 && at.y >= floor - 0.025 && to.y <= from.y + 0.025)
            at.y = floor, landed = true;
        else
            at.y = std::max(floor, current);
    }
    const double below = support(at).height;
    return {.position = at, .support = below, .landed = landed, .falling = mounted && at.y > below + 0.04};
}

bool CityGrid::intersects_vertical(Vec3 point) const {
    const double x = point.x - world_x;
    for (const Box* box : at(colliders_, cell(x, point.z, point.y)))
        if (box->y <= point.y && point.y < box->y + box->height && covers(*box, x, point.z, 0, 0)) return true;
    // A surface's y is its top, so it fills the space below: with y = 1 and a height of 1, from
    // just above 0 up to 1.
    for (const Box* box : at(surfaces_, cell(x, point.z, 0)))
        if (box->y - box->height < point.y && point.y <= box->y && covers(*box, x, point.z, 0, 0)) return true;
    return false;
}

}  // namespace reserve
