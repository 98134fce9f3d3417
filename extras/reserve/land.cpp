/*
 * Answers two questions about wide land: where a walker ends up among round obstacles, and how
 * high the ground is under a foot. Growths are sorted into square cells, so both look only at
 * those close by. Resources::collide works with circles in the plane, while Surface::support needs
 * real shapes: it has triangles built from shared meshes when first needed, keeps a limited number
 * of them, and takes the highest point found over the terrain.
 */
#include "extras/reserve/land.h"

#include "extras/space/space.h"

namespace reserve {

using engine::cross;
using engine::dot;
using engine::JsonReader;
using engine::Vec2;
using engine::Vec3;
using engine::model::Basis;
using engine::model::Quaternion;
using engine::model::scaled;

namespace {

// West of this x the terrain counts as flat at height 0, and neither the provider nor the grid is
// asked.
constexpr double indoors_west_of = -10000;

// The shortest way from one direction to another.
Basis arc(Vec3 from, Vec3 to) {
    // Both directions must have length 1. The cross product with 1 + dot as fourth part is, once
    // normalized, the turn between them. For opposite directions all four parts vanish, and a half
    // turn about x steps in; that fits the y and z axes used as `from` below, as both are square
    // to x.
    const Vec3 axis = cross(from, to);
    const Quaternion turn{axis.x, axis.y, axis.z, 1 + dot(from, to)};
    return Basis(axis.length() + turn.w < 1e-8 ? Quaternion{1, 0, 0, 0} : turn.normalized());
}

// Each corner is scaled along the mesh's own axes first, then turned, then moved; turning first
// would stretch it in the wrong direction.
void put(std::vector<Surface::Triangle>& out, const std::vector<Surface::Triangle>& body, Vec3 at, Vec3 scale,
         const Basis& turn) {
    for (Surface::Triangle triangle : body) {
        for (Vec3& corner : triangle) corner = turn * scaled(corner, scale) + at;
        out.push_back(triangle);
    }
}

std::vector<Surface::Triangle> read_mesh(const JsonReader& read) {
    std::vector<Surface::Triangle> made;
    const std::vector<double> numbers = read.numbers(read.size());
    // Nine numbers make a triangle, three for each corner; a tail of fewer than nine is left out.
    for (std::size_t i = 0; i + 9 <= numbers.size(); i += 9) {
        Surface::Triangle& triangle = made.emplace_back();
        for (std::size_t corner = 0; corner < 3; ++corner) {
            const double* at = numbers.data() + i + corner * 3;
            triangle[corner] = {at[0], at[1], at[2]};
        }
    }
    return made;
}

void read_cells(const JsonReader& cells, GrowthMap& into) {
    for (const JsonReader& cell : cells.members())
        for (const JsonReader& read : cell.items()) {
            // Angle, size, tint and length may be absent and are then 0, whereas position and
            // radius are read without such a fallback.
            const auto number = [&](const char* key) { return read.has(key) ? read[key].number() : 0; };
            const bool is_log = read.has("type") && read["type"].text() == "log";
            // Logs carry their name in "id"; trees and rocks alike have it in "treeId".
            into.add({.id = read[is_log ? "id" : "treeId"].text(),
                      .is_log = is_log,
                      .x = read["x"].number(),
                      .z = read["z"].number(),
                      .angle = number("angle"),
                      .radius = read["radius"].number(),
                      .size = number("size"),
                      .tint = number("tint"),
                      .length = number("length")});
        }
}

}  // namespace

// Rounds down, also below zero. With cells 4 wide, x = 3 lies in cell 0, or in cell 1 if cells are
// centred, because 0.75 + 0.5 is past 1.
GrowthMap::Key GrowthMap::key(double x, double z) const {
    const double shift = cells_ == Cells::centred ? 0.5 : 0;
    return {std::int64_t(std::floor(x / cell_ + shift)), std::int64_t(std::floor(z / cell_ + shift))};
}

void GrowthMap::add(Growth one) { content_[key(one.x, one.z)].push_back(std::move(one)); }

// Looks through the cell of the point and the eight around it, so a growth is sure to be found
// only if its centre is within one cell's width. The pointers lead into the map itself: don't keep
// them across an add.
std::vector<const Growth*> GrowthMap::nearby(double x, double z) const {
    std::vector<const Growth*> found;
    const Key middle = key(x, z);
    for (int i = -1; i <= 1; ++i)
        for (int j = -1; j <= 1; ++j)
            if (const auto cell = content_.find({middle.first + i, middle.second + j}); cell != content_.end())
                for (const Growth& one : cell->second) found.push_back(&one);
    return found;
}

engine::Result<Resources> Resources::load(const engine::Package& package) {
    return read_document(package, "resources-v16.json", [](const JsonReader& read) {
        Resources made;
        read_cells(read["trees"], made.trees);
        read_cells(read["rocks"], made.rocks);
        return made;
    });
}

void Resources::read(const game::Tables& tables) {
    // Begins empty each time, so a tree whose health is no longer 0 drops out of the set.
    broken.clear();
    for (const game::Row& row : tables["world_trees"])
        if (row["health"].number() == 0) broken.emplace(row["treeId"].text());
}

Vec2 Resources::collide(Vec2 from, Vec2 to, const std::vector<game::ContactBody>& bodies, bool exclude_rocks) const {
    // Steps are at most 0.12 long, so that thin trunks aren't skipped: a move of 0.5 takes five
    // steps of 0.1.
    const int steps = std::max(1, int(std::ceil((to - from).length() / 0.12)));
    // Beyond 15.36 a move counts as a jump, and only its destination is pushed clear. The second
    // call has no length, hence one step, and goes no deeper.
    if (steps > 128) return collide(to, to, bodies, exclude_rocks);
    Vec2 point = from;
    const auto push = [&point](double x, double z, double radius) {
        const Vec2 away = point - Vec2(x, z);
        const double distance = away.length();
        // Moves the point out along the line from the centre, a hair beyond the rim so that it no
        // longer counts as inside. Right at the centre there is no such line, and +x is taken.
        if (distance < radius)
            point = Vec2(x, z) + (distance > 1e-8 ? away / distance : Vec2(1, 0)) * (radius + 0.00001);
    };
    for (int step = 0; step < steps; ++step) {
        // Adds to the point as already pushed, not to the straight line, which is what lets a
        // walker slide along an obstacle.
        point += (to - from) / steps;
        const auto near_trees = trees.nearby(point.x, point.y);
        const auto near_rocks = exclude_rocks ? std::vector<const Growth*>() : rocks.nearby(point.x, point.y);
        // Leaving one circle can lead into another, so the round is made three times.
        for (int pass = 0; pass < 3; ++pass) {
            for (const auto* list : {&near_trees, &near_rocks})
                for (const Growth* one : *list)
                    if (counts(*one)) push(one->x, one->z, one->radius);
            for (const game::ContactBody& body : bodies) push(body.x, body.z, body.radius);
        }
    }
    return point;
}

engine::Result<Surface::Data> Surface::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data;
    data.ground = documents.read("world-v2-height.json", [](const JsonReader& read) {
        // 801 columns 4 apart reach from -1600 to 1600, and 551 rows from -1100 to 1100; change
        // these numbers only together with the height file.
        game::HeightGrid grid{.left = -1600, .top = -1100, .step = 4, .columns = 801, .rows = 551};
        grid.heights = read["values"].numbers(std::size_t(grid.columns) * std::size_t(grid.rows));
        return grid;
    });
    documents.read("surface-v17.json", [&](const JsonReader& read) {
        data.rock = read_mesh(read["vertices"]);
        const JsonReader log = read["logMeshes"];
        data.bark = read_mesh(log["bark"]), data.end = read_mesh(log["end"]), data.moss = read_mesh(log["moss"]);
        read_cells(read["logs"], data.logs);
    });
    return documents.done(std::move(data));
}

double Surface::terrain(double x, double z) const {
    if (x < indoors_west_of) return 0;
    return terrain_height_provider ? terrain_height_provider(x, z) : data_.ground.at(x, z);
}

std::vector<Surface::Triangle> Surface::build_rock(const Growth& rock) const {
    // The terrain is asked at the centre alone, so the whole rock stands on one level even on a
    // slope.
    const double c = std::cos(rock.angle), s = std::sin(rock.angle), base = terrain(rock.x, rock.z);
    std::vector<Triangle> made;
    const auto layer = [&](Vec3 scale, double lift, bool rough) {
        for (Triangle triangle : data_.rock) {
            for (Vec3& corner : triangle) {
                Vec3 v = corner;
                if (rough) {
                    // Depends on nothing but the corner's place in the mesh, so triangles that
                    // share a corner move it alike and no gaps open. It comes before scaling, so
                    // bumps grow with the rock.
                    const double n = 1 + 0.16 * std::sin(13 * v.x + 7 * v.y + 19 * v.z);
                    v = {double(float(v.x * n)), double(float(v.y * n)), double(float(v.z * n))};  // as it was drawn
                }
                v = scaled(v, scale);
                corner = {rock.x + c * v.x + s * v.z, base + lift + v.y, rock.z - s * v.x + c * v.z};
            }
            made.push_back(triangle);
        }
    };
    layer(Vec3(1, 0.65, 0.85) * rock.size, 0.2 * rock.size, true);
    // Large rocks with enough tint get a second, flat layer on top, so tint bears on the height of
    // a foot and not only on colour.
    if (rock.size > 0.85 && rock.tint > 0.45) layer(Vec3(0.72, 0.12, 0.6) * rock.size, 0.62 * rock.size, false);
    return made;
}

std::vector<Surface::Triangle> Surface::build_log(const Growth& log) const {
    const double hx = std::cos(log.angle) * log.length / 2, hz = std::sin(log.angle) * log.length / 2, r = log.radius;
    // Each end asks for the terrain at its own place, so a log tilts with the slope.
    const auto end = [&](double side) {
        const double x = log.x + side * hx, z = log.z + side * hz;
        return Vec3(x, terrain(x, z) + 0.65 * r, z);
    };
    std::vector<Triangle> made;
    const auto beam = [&](Vec3 a, Vec3 b, double radius) {
        const double length = (b - a).length();
        const Vec3 way = (b - a) * (1 / length);
        // The bark mesh runs along y and is stretched to the beam's length there before it is
        // turned; the end mesh faces along z, hence the other `from`. The far end is smaller, at
        // 0.77 of the radius.
        put(made, data_.bark, (a + b) * 0.5, {radius, length, radius}, arc({0, 1, 0}, way));
        put(made, data_.end, a, Vec3(1, 1, 1) * radius, arc({0, 0, 1}, way));
        put(made, data_.end, b, Vec3(1, 1, 1) * (radius * 0.77), arc({0, 0, 1}, way));
    };
    const Vec3 a = end(-1), b = end(1), fork = a + (b - a) * 0.37;
    beam(a, b, r);
    // A branch leaves at 37 percent of the way, upwards and sideways: (sin, -cos) is square to the
    // log's own (cos, sin).
    beam(fork, fork + Vec3(std::sin(log.angle) * 0.65, 0.55, -std::cos(log.angle) * 0.65), 0.36 * r);
    put(made, data_.moss, a + (b - a) * 0.6 + Vec3(0, 0.7 * r, 0), {0.22 * log.length, 0.2 * r, 0.6 * r},
        Basis(Quaternion::around({0, 1, 0}, -log.angle)));
    return made;
}

// Builds a shape once for each id, so rocks and logs must not share ids. Above the limit the one
// built first goes, however often it was used, so a returned reference may end with a later call.
const std::vector<Surface::Triangle>& Surface::triangles(const Growth& one) const {
    const auto [found, is_new] = cache_.try_emplace(one.id);
    if (!is_new) return found->second;
    found->second = one.is_log ? build_log(one) : build_rock(one);
    order_.push_back(one.id);
    if (order_.size() > most_cached) {
        cache_.erase(order_.front());
        order_.pop_front();
    }
    return found->second;
}

// Minus infinity means that nothing of the shape lies above or below the point, so any real height
// wins against it.
double Surface::height_at(const Growth& one, double x, double z) const {
    double height = -std::numeric_limits<double>::infinity();
    const double reach = one.is_log ? one.length / 2 + 1 : one.radius;
    if (std::hypot(x - one.x, z - one.z) > reach) return height;
    for (const auto& [a, b, c] : triangles(one)) {
        // Seen from above, this is twice the triangle's area with a sign; upright triangles have
        // none and are skipped before the division.
        const double area = (b.z - c.z) * (a.x - c.x) + (c.x - b.x) * (a.z - c.z);
        if (std::abs(area) < 1e-10) continue;
        const double u = ((b.z - c.z) * (x - c.x) + (c.x - b.x) * (z - c.z)) / area,
                     v = ((c.z - a.z) * (x - c.x) + (a.x - c.x) * (z - c.z)) / area;
        // u, v and the rest are the weights of the corners: for a (0, 0), b (1, 0), c (0, 1) in x
        // and z, the point (0.25, 0.25) gives 0.5, 0.25 and 0.25. The small allowance keeps a
        // point on a shared edge from falling between two triangles.
        if (u >= -1e-7 && v >= -1e-7 && u + v <= 1 + 1e-7)
            height = std::max(height, u * a.y + v * b.y + (1 - u - v) * c.y);
    }
    return height;
}

// A foot is a point with eight around it.
Surface::Support Surface::support(double x, double z) const {
    constexpr double foot = 0.28;
    // The terrain comes with an empty id, and a growth replaces it only by being strictly higher.
    Support best{terrain(x, z), {}};
    std::vector<const Growth*> near = resources_.rocks.nearby(x, z);
    for (const Growth* log : data_.logs.nearby(x, z)) near.push_back(log);
    for (const Growth* one : near) {
        // A cheap test before triangles are built. It is wider than the one in height_at by the
        // foot, as points on its rim may reach a growth that the centre doesn't.
        const double reach = one->is_log ? one->length / 2 + 1.3 : one->radius + foot;
        if (std::hypot(x - one->x, z - one->z) > reach || !resources_.counts(*one)) continue;
        // k = -1 is the centre itself, 0 to 7 are points on the rim 45 degrees apart. One of them
        // on an edge is enough to be held up, so the centre may be up to 0.28 beyond it.
        for (int k = -1; k < 8; ++k) {
            const double out = k < 0 ? 0 : foot, angle = k * engine::pi / 4;
            const double height = height_at(*one, x + out * std::cos(angle), z + out * std::sin(angle));
            if (height > best.height) best = {height, one->id};
        }
    }
    return best;
}

}  // namespace reserve
