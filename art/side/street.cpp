// What stands beside the road, all of it told by the numbers of the course's nodes.
#include "art/side/street.h"

#include "art/core/numbers.h"
#include "art/side/course.h"

namespace art::beside {
namespace {

constexpr double house_front = 20, house_deep = 15;  // metres; the first from the middle of the road

// How far the road turns over the next six nodes: the sine of it, + to the right.
double bend_at(const Course& c, int i) {
    // Compares the piece of road from the fifth to the sixth node ahead with the direction to the
    // right here. A turn of 30 degrees gives 0.5, one of 90 gives 1; beyond that the value falls
    // again.
    const Point soon = c.node(i + 6) - c.node(i + 5);
    return dot(soon, c.right_of(i)) / soon.length();
}

const char* orchard_tree(int i) {
    const double luck = chance(i, 95);
    return luck < 0.35 ? "sakura-large" : luck < 0.6 ? "sakura-medium" : luck < 0.8 ? "bush" : "sakura-bush";
}

// What keeps everybody out of the lake: blocks behind the kerb of the quay, without a gap.
constexpr double rail_body = 3, rail_aside = quay_edge - 0.7;
// Sets a block every 3 m along the kerb line and carries the rest over from piece to piece, so
// corners leave no gap. A piece of 10 m gets blocks at 0, 3, 6 and 9, and the next one begins at
// 2.
std::vector<Point> rail(const Course& c) {
    std::vector<Point> all;
    double along = 0;
    for (int i = 0; i < c.count(); i++) {
        const Point from = c.node(i) + c.side_of(i) * rail_aside, out = c.right_of(i),
                    way = c.node(i + 1) + c.side_of(i + 1) * rail_aside - from;
        // The blocks do not turn with the road, so they must be pushed out by their reach in that
        // direction: 1.5 m when the road runs along an axis, about 2.1 when it runs diagonally.
        // Less would let a corner stick out over the kerb.
        const double length = way.length(), depth = rail_body / 2 * (std::fabs(out.x) + std::fabs(out.z));
        for (; along < length; along += rail_body) all.push_back(from + way * (along / length) + out * depth);
        along -= length;
    }
    return all;
}

}  // namespace

Bank bank(const Course& course, int node, bool right) {
    // Share of the lap from the start, between 0 and 1. Adding the count keeps nodes before the
    // start from going negative: with 200 nodes and the start at 10, node 5 gives 195, so 0.975,
    // which is still city.
    const double f = ((node - course.start + course.count()) % course.count()) / static_cast<double>(course.count());
    return right ? Bank::quay : f < 0.30 || f > 0.93 ? Bank::city : Bank::garden;
}

// Depends on the node's number and the course alone, so bake_street and obstacles() get the same
// things when they ask separately. The last value is the body: 0 means that nobody runs into it.
std::vector<Fixture> fixtures(const Course& c, int i) {
    std::vector<Fixture> all;
    for (const double s : {-1.0, 1.0}) {
        const Point p = c.node(i), r = c.right_of(i) * s;
        const Bank b = bank(c, i, s > 0);
        // The order matters, as multiples of 18 and 12 are multiples of 6 too: 36 gets a tree, 24
        // a bush, 6 a rock.
        if (i % 18 == 0)
            all.push_back({"sakura-medium", p + r * (11 + i % 5), 1.2});
        else if (i % 12 == 0)
            all.push_back({"sakura-bush", p + r * (11 + i % 5), 0});
        else if (i % 6 == 0)
            all.push_back({"rock", p + r * (11 + i % 5), 1.6});
        if (i % 9 == 4 && b != Bank::quay)
            all.push_back({i % 27 == 4 ? "sakura-large"
                           : i % 2     ? "sakura-medium"
                                       : "sakura-small",
                           p + r * (12.6 + i % 3), 1.2});
        if (i % 2 == 1 && b == Bank::garden) {  // an orchard behind the first row
            const std::string tree = orchard_tree(i);
            const bool trunk = tree == "sakura-large" || tree == "sakura-medium";
            all.push_back({tree, p + r * (18 + 28 * chance(i, 96)), trunk ? 1.2 : 0});
        }
        if (i % 66 == 40 && b == Bank::garden) all.push_back({"bench-cat", p + r * 10, 1.6});
        if (i % 10 == 5 && b == Bank::quay) all.push_back({"buoy", p + r * 27, 0});
        if (i % 36 == 15) all.push_back({"flower", p + r * 11, 0.5});
        if (i % 8 == 2) all.push_back({s < 0 ? "lamp-left" : "lamp-right", p + r * 8.6, 0.5});
    }
    // The arrows stand on the outside of the bend, where a driver looks: on the left when the road
    // turns right. 0.55 is a turn of about 33 degrees.
    if (const double bend = bend_at(c, i); std::fabs(bend) > 0.55 && i % 3 == 0)
        all.push_back(
            {bend > 0 ? "arrows-right" : "arrows-left", c.node(i) + c.right_of(i) * (bend > 0 ? -9.6 : 9.6), 1.8});
    return all;
}

std::vector<House> houses(const Course& c) {
    std::vector<House> all;
    // A front runs from node i to node i + 2 and the next house begins at i + 3, so one piece of
    // road stays open between them.
    for (int i = 0; i < c.count(); i += 3)
        for (const double s : {-1.0, 1.0}) {
            if (bank(c, i, s > 0) != Bank::city) continue;
            // Twice the node plus the side gives each place its own seed: node 6 has 12 on the
            // left and 13 on the right. The chance must stay below 1, or the kind would lie past
            // the last one.
            const int seed = i * 2 + (s > 0), kind = static_cast<int>(chance(seed, 2) * house_kinds);
            const double front = house_front + 3 * chance(seed, 1);
            const Point out = c.side_of(i) * s, corner = c.node(i) + out * front;
            // Both ends keep the same distance from the road's middle, 20 to 23 m, so the front
            // follows the road. The three points give the front's two ends and the back corner.
            all.push_back({corner, c.node(i + 2) + c.side_of(i + 2) * (s * front), corner + out * house_deep,
                           house_height(kind), kind, chance(seed, 3) >= 0.55});
        }
    return all;
}

std::vector<Block> obstacles(const Course& c) {
    std::vector<Block> all;
    const auto tenth = [](double v) { return whole(v * 10) / 10.0; };
    // Blocks are square and rounded to a tenth of a metre, so whoever calls this gets the same
    // rounded places.
    const auto add = [&](Point p, double body) { all.push_back({tenth(p.x), tenth(p.z), body, body}); };
    for (int i = 0; i < c.count(); i++) {
        for (const Fixture& f : fixtures(c, i))
            if (f.body > 0) add(f.at, f.body);
        for (const double s : {-1.0, 1.0})  // the fronts of the houses
            if (bank(c, i, s > 0) == Bank::city) add(c.node(i) + c.right_of(i) * (s * (house_front + 3)), 5.5);
    }
    for (const Point p : rail(c)) add(p, rail_body);
    for (const double s : {-7.9, 7.9}) add(c.node(c.start) + c.right_of(c.start) * s, 1);  // the gate
    return all;
}

}  // namespace art::beside
