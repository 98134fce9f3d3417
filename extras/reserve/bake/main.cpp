// Writes wide land and a city to walk in:
//     bake_reserve FOLDER
#include "engine/base/random.h"
#include "extras/models/bake/output.h"
#include "extras/space/geometry.h"

namespace {

using engine::Json;
using engine::Vec3;
using engine::model::Surface;

double short_number(double value) { return std::round(value * 1000) / 1000; }

// ---- Land

// Hills around a clearing.
double height(double x, double z) {
    // The land is flat within 60 of the origin and reaches its full height at 260. At a distance
    // of 160 the factor is (160 - 60) / 200, half the height.
    const double hills = 13 + 9 * std::sin(x / 170) * std::cos(z / 210 + 1) + 4 * std::sin((x + z) / 75) +
                         1.5 * std::sin(x / 31) * std::sin(z / 27);
    return hills * std::clamp((std::hypot(x, z) - 60) / 200, 0.0, 1.0);
}

Json heights() {
    // Rows run along x, one after another in z: 551 rows of 801 values. A reader finds a height by
    // its place alone, so order and spacing are part of the format.
    Json values = Json::array();
    for (int z = -1100; z <= 1100; z += 4)
        for (int x = -1600; x <= 1600; x += 4) values.push_back(short_number(height(x, z)));
    return {{"values", std::move(values)}};
}

// Scatters things that `make` describes, each into the list of its cell.
template <class Make>
Json scattered(int count, double cell, double shift, engine::Random& chance, const Make& make) {
    Json cells = Json::object();
    for (int i = 0; i < count; ++i) {
        const double x = chance.between(-1500, 1500), z = chance.between(-1000, 1000);
        // The middle stays clear. A skipped thing is not replaced, so fewer than `count` may come
        // out and the numbers in their ids have gaps.
        if (std::hypot(x, z) < 30) continue;
        Json made = make(i);
        made["x"] = short_number(x), made["z"] = short_number(z);
        made["angle"] = short_number(chance.between(0, 2 * engine::pi));
        // The shift moves the borders of the cells. With a cell of 36 and a shift of 0.5, cell 0
        // reaches from -18 to 18, and x = 20 falls into cell 1; with a shift of 0 it would start
        // at 0.
        cells[fmt::format("{}:{}", int(std::floor(x / cell + shift)), int(std::floor(z / cell + shift)))].push_back(
            std::move(made));
    }
    return cells;
}

Json resources(engine::Random& chance) {
    const auto tree = [&](int i) {
        return Json{{"treeId", fmt::format("t:{}", i)}, {"type", "tree"}, {"radius", 0.4 + 0.1 * (i % 5)}};
    };
    const auto rock = [&](int i) {
        // Drawn once and kept, because the radius is derived from the same size.
        const double size = short_number(chance.between(0.3, 1.4));
        return Json{{"treeId", fmt::format("r:{}", i)},
                    {"type", "rock"},
                    {"size", size},
                    {"radius", short_number(size * 1.2)},
                    {"tint", short_number(chance.unit())}};
    };
    // Trees are drawn before rocks from the same generator, so a change to the trees also moves
    // the rocks.
    Json trees = scattered(6000, 36, 0.5, chance, tree);
    return {{"trees", std::move(trees)}, {"rocks", scattered(3000, 12, 0, chance, rock)}};
}

Json triangles(const Surface& body) {
    Json flat = Json::array();
    // Corners are written out for each triangle instead of shared: nine numbers a triangle, with
    // no index list.
    for (const std::uint32_t index : body.triangles) {
        const Vec3 at = body.positions[index];
        for (const double part : {at.x, at.y, at.z}) flat.push_back(short_number(part));
    }
    return flat;
}

Json surfaces(engine::Random& chance) {
    using engine::model::Basis, engine::model::Quaternion;
    const Surface stone = engine::model::ball({1, 1, 1}, 8, nullptr);
    const Surface disc = moved(engine::model::cylinder(1, 1, 0.06, 9, nullptr),
                               {Basis(Quaternion::around({1, 0, 0}, engine::pi / 2)), {}});
    const auto log = [&](int i) {
        return Json{{"id", fmt::format("l:{}", i)},
                    {"type", "log"},
                    {"length", short_number(chance.between(2, 5))},
                    {"radius", short_number(chance.between(0.2, 0.4))}};
    };
    return {{"vertices", triangles(stone)},
            {"logMeshes",
             {{"bark", triangles(engine::model::cylinder(1, 1, 1, 9, nullptr))},
              {"end", triangles(disc)},
              {"moss", triangles(stone)}}},
            {"logs", scattered(600, 12, 0, chance, log)}};
}

// A low wall around the tower's grounds, with a gate in the middle of each side.
Json estate() {
    constexpr double middle_x = -554, middle_z = -400, side = 60, piece = 6;
    Json hulls = Json::array();
    for (int quarter = 0; quarter < 4; ++quarter)
        for (double along = -side + piece / 2; along < side; along += piece) {
            // Pieces lie at -57, -51 and so on up to 57. Leaving out those at -3 and 3 opens a
            // gate 12 wide and leaves 18 pieces a side.
            if (std::abs(along) < piece) continue;
            // Even quarters are the sides along x, at z - 60 and z + 60; odd ones run along z, at
            // x - 60 and x + 60, and are turned by a quarter below. The ground is taken at the
            // middle of each piece, so the wall follows the land in steps.
            const double x = middle_x + (quarter % 2 ? (quarter - 2) * side : along),
                         z = middle_z + (quarter % 2 ? along : (quarter - 1) * side), ground = height(x, z);
            hulls.push_back({{"id", fmt::format("estate/wall-{}", hulls.size())},
                             {"x", x},
                             {"z", z},
                             {"yaw", quarter % 2 * engine::pi / 2},
                             {"halfWidth", piece / 2},
                             {"halfLength", 0.2},
                             {"bottom", short_number(ground - 1)},
                             {"top", short_number(ground + 1.2)}});
        }
    // Counted before the list is moved into the result, as its size can't be relied on afterwards.
    const Json counts = {{"hulls", hulls.size()}};
    return {{"status", "complete"}, {"sourcePins", Json::object()}, {"counts", counts}, {"hulls", std::move(hulls)}};
}

// ---- A city

Json box(const std::string& id, double x, double z, double width, double depth, double y, double high) {
    // What `y` means depends on the list the box goes to. For a collider it is the bottom, with
    // `h` reaching up; for a surface it is the top, with `h` reaching down.
    return {{"id", id}, {"x", x}, {"z", z}, {"yaw", 0}, {"w", width}, {"d", depth}, {"y", y}, {"h", high}};
}

// Houses along straight streets. Every second one stands behind a terrace, with steps up to it from the south.
Json houses(engine::Random& chance) {
    // A rise of 0.2 stays below the 0.22 that CityGrid::support lets a foot step up by default. A
    // higher one would need that limit raised too.
    constexpr double block = 40, house = 18, terrace = 5, rise = 0.2, tread = 0.5;
    constexpr int steps = 5;
    Json colliders = Json::array(), floors = Json::array();
    for (int row = -4; row < 4; ++row)
        for (int column = -4; column < 4; ++column) {
            const std::string id = fmt::format("city:{}:{}", column, row);
            const double x = (column + 0.5) * block, z = (row + 0.5) * block;
            colliders.push_back(box(id, x, z, house, house, 0, double(chance.integer(8, 30))));
            // Odd sums, negative ones included, get a house alone. The house's height is drawn
            // before this, so each of the 64 plots uses one draw.
            if ((row + column) % 2) continue;
            // For a house at z = 20 the terrace ends at 20 + 9 + 5 = 34, and its top is 5 * 0.2 =
            // 1 high.
            const double front = z + house / 2 + terrace, top = steps * rise;
            // Each floor goes into both lists: as a collider from the ground up, so that it can't
            // be entered from the side, and as a surface at its top, so that it can be stood on.
            const auto floor = [&](const std::string& name, double at, double wide, double deep, double high) {
                colliders.push_back(box(id + name, x, at, wide, deep, 0, high));
                floors.push_back(box(id + name, x, at, wide, deep, high, high));
            };
            floor(":terrace", front - terrace / 2, house, terrace, top);
            // The lowest step lies farthest out: step 1 is 0.2 high, 1.75 beyond the front, and
            // step 4 is 0.8 high, 0.25 beyond it. The terrace itself is the fifth rise.
            for (int i = 1; i < steps; ++i)
                floor(fmt::format(":step-{}", i), front + (steps - i - 0.5) * tread, 4, tread, i * rise);
        }
    return {{"colliders", colliders}, {"surfaces", floors}};
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) return fmt::print(stderr, "bake_reserve FOLDER\n"), 2;
    models::Output out(arguments[1]);
    // One generator with a fixed seed serves resources, surfaces and houses in turn. Reordering
    // these calls, or adding a draw to one, changes what the later ones write.
    engine::Random chance(1600);
    out.write_json("world-v2-height.json", heights());
    out.write_json("resources-v16.json", resources(chance));
    out.write_json("surface-v17.json", surfaces(chance));
    out.write_json("ports/full-parity-v1/estate-v1/data/estate-native-web144-v1.json", estate());
    // The spawn is a place in the world, while the boxes of collision.json lie around the city's
    // own middle; CityGrid takes 6000 off x to get from one to the other.
    out.write_json("city.json", Json{{"width", 350}, {"depth", 360}, {"spawn", {{"x", 6000}, {"z", 150}}}});
    out.write_json("collision.json", houses(chance));
    return out.done();
}
