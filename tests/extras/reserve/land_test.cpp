// Ways over wide land and through a city.
#include <gtest/gtest.h>

#include "extras/reserve/city_grid.h"
#include "extras/reserve/estate.h"
#include "extras/reserve/firm_ground.h"
#include "extras/reserve/land_walk.h"
#include "extras/reserve/tower_ways.h"
#include "tests/support/scripted_world.h"

namespace reserve {
namespace {

using engine::Vec2;
using engine::Vec3;

// A flat-topped block, a metre to each side of its middle.
std::vector<Surface::Triangle> slab() {
    const Vec3 a(-1, 1, -1), b(1, 1, -1), c(1, 1, 1), d(-1, 1, 1);
    // Both triangles share the diagonal from a to c, so together they cover the square once.
    return {{a, b, c}, {a, c, d}};
}

struct LandTest : testing::Test {
    // Static, so that the tower's fixture can use the same ground. It has 5 by 5 points, 4 apart,
    // from -8 to 8, all flat but for one hill.
    static Surface::Data ground() {
        Surface::Data data;
        data.ground = {.left = -8, .top = -8, .step = 4, .columns = 5, .rows = 5, .heights = std::vector<double>(25)};
        data.ground.heights[2 * 5 + 3] = 2;  // at x = 4, z = 0
        data.rock = data.bark = data.end = data.moss = slab();
        return data;
    }
    Resources resources;
    // Made over the same resources to which the tests add later: a rock added afterwards is found
    // by support at once.
    Surface surface{ground(), resources};
    game::HullSweep sweep{{.skin = 0.02,
                           .body_height = 1.5,
                           .sweep_step = 0.12,
                           .max_steps = 40,
                           .recovery_radius = 0.6,
                           .recovery_step = 0.1,
                           .recovery_samples = 16}};
    LandWalk::Rules rules{.training = {-21000, -19000, -50, 50}, .vale = {-1000, 1000, -1000, 1000}, .small_rock = 0.5};
    // A walker is one circle, a mount two with their middles 1.2 apart.
    std::vector<game::Probe> walker{{0, 0, 0.4}}, mount{{0, -0.6, 0.4}, {0, 0.6, 0.4}};
};

TEST_F(LandTest, TheGroundIsMadeOfTwoTrianglesACell) {
    EXPECT_EQ(surface.terrain(4, 0), 2);
    // Half way between the hill's 2 and the 0 beside it.
    EXPECT_EQ(surface.terrain(2, 0), 1);
    // The middle of a cell whose one corner is 2. Blending all four corners would give 0.5, and
    // the other diagonal 1. So the cell is split from (4, -4) to (0, 0), both at height 0.
    EXPECT_EQ(surface.terrain(2, -2), 0) << "on a diagonal that doesn't touch the hill";
    EXPECT_EQ(surface.terrain(-10001, 0), 0);
    surface.terrain_height_provider = [](double, double) { return 7.0; };
    EXPECT_EQ(surface.terrain(0, 0), 7);
    // The provider would say 7, but this far out it isn't asked.
    EXPECT_EQ(surface.terrain(-10001, 0), 0) << "indoors";
}

TEST_F(LandTest, TreesPushUntilTheyAreFelled) {
    resources.trees.add({.id = "t:1", .x = 20, .z = 20, .radius = 1});
    // The goal is 0.5 from the middle of a tree with radius 1, so the walker is pushed out to its
    // edge.
    EXPECT_NEAR((resources.collide({18, 20}, {20.5, 20}) - Vec2(20, 20)).length(), 1, 0.001);
    // The tree stays in the list; its id among the broken ones is enough to let people through.
    resources.broken.insert("t:1");
    EXPECT_NEAR(resources.collide({18, 20}, {20.5, 20}).x, 20.5, 1e-9);
}

TEST_F(LandTest, RocksCarryWhoStandsOnThemAndStopWhoWalks) {
    resources.rocks.add({.id = "r:1", .x = 50, .z = 50, .radius = 2, .size = 1});
    const double top = surface.support(50, 50).height;
    EXPECT_EQ(surface.support(50, 50).id, "r:1");
    EXPECT_GT(top, 0.5);
    LandWalk walk(resources, surface, sweep, rules);
    // At the height of the ground the rock is a wall. Further down the same rock carries a walker
    // who starts at its top.
    const auto stopped = walk.resolve({47, 0, 50}, {50, 0, 50}, {}, true, {}, walker);
    EXPECT_LT(stopped.result.position.x, 49.2);
    const auto over = walk.resolve({49.8, top, 50}, {50.2, top, 50}, {}, true, {}, walker);
    EXPECT_NEAR(over.result.position.x, 50.2, 1e-6);
    EXPECT_NEAR(over.result.position.y, top, 0.2);
    // Not grounded, and the way ends just below the top: crossing the surface on the way down is
    // what counts as landing.
    const auto dropped = walk.resolve({50, top + 1, 50}, {50, top - 0.01, 50}, {}, false, {}, walker);
    EXPECT_TRUE(dropped.result.landed);
}

TEST_F(LandTest, MountsStepOverSmallStonesAndStopAtTheEdge) {
    // Its size of 0.4 is below the small_rock of 0.5, so a mount ignores it and somebody on foot
    // doesn't.
    resources.rocks.add({.id = "r:2", .x = 60, .z = 60, .radius = 1, .size = 0.4});
    LandWalk walk(resources, surface, sweep, rules);
    EXPECT_NEAR(walk.resolve({58, 0, 60}, {60, 0, 60}, {}, true, {}, mount).result.position.x, 60, 0.01);
    EXPECT_LT(walk.resolve({58, 0, 60}, {60, 0, 60}, {}, true, {}, walker).result.position.x, 59.9);
    // The walk raises this limit for a mount's step and has to take it back, or the next walker
    // would go through small stones as well.
    EXPECT_EQ(resources.least_rock, 0) << "only for its step";
    // The vale ends at x = 1000, and a step that would go beyond is held there.
    EXPECT_LE(walk.resolve({999.5, 0, 0}, {1001, 0, 0}, {}, true, {}, walker).result.position.x, 1000);
}

TEST(CityGrids, CarryBlockAndLetOut) {
    // Places are given from the middle of the city, which lies at x = 6000: the wall at 10 is met
    // at 6010, and the floor at -20 at 5980.
    const CityGrid city({.colliders = {{.id = "wall", .x = 10, .width = 2, .depth = 8, .height = 3},
                                       {.id = "stair", .stair = true, .x = 30, .width = 2, .depth = 4, .height = 1}},
                         .surfaces = {{.id = "floor", .x = -20, .width = 6, .depth = 6, .y = 0.2, .height = 0.2},
                                      {.id = "roof", .x = -20, .width = 6, .depth = 6, .y = 4, .height = 0.2}}});
    // Floor and roof lie one above the other, so the height of the feet decides which of them
    // carries.
    EXPECT_EQ(city.support({5980, 0, 0}).id, "floor");
    EXPECT_EQ(city.support({5980, 4, 0}).id, "roof");
    // The slabs end 3 from their middle, at 5983, so even at the height of the roof only the
    // ground is left here.
    EXPECT_EQ(city.support({5990, 4, 0}).id, "city:ground");
    const auto stopped = city.resolve_motion({6006, 0, 0}, {6014, 0, 1});
    // The wall's near face is at 6009, and the body keeps 0.32 from it: 6008.68. The motion along
    // z is not lost.
    EXPECT_NEAR(stopped.position.x, 6008.68, 0.07);
    EXPECT_NEAR(stopped.position.z, 1, 1e-9) << "slides";
    // The top is at 3, only 0.25 above the feet.
    EXPECT_FALSE(city.blocked({6010, 2.75, 0})) << "low enough to step over";
    // The side is at 6029, closer than 0.32. At the end, 0.1 from its edge at z = 2, a body is let
    // in, since that is where one climbs.
    EXPECT_TRUE(city.blocked({6028.8, 0, 0})) << "a stair's side";
    EXPECT_FALSE(city.blocked({6030, 0, 2.1})) << "and its end";
    // Starts in the middle of the wall. Whoever gets in there must be brought out and not be
    // stuck.
    const auto out = city.resolve_motion({6010, 0, 0}, {6011, 0, 0});
    EXPECT_FALSE(city.blocked(out.position));
    EXPECT_TRUE(city.intersects_vertical({6010, 1, 0}));
    // Height 3 is the wall's top itself, which no longer counts as inside.
    EXPECT_FALSE(city.intersects_vertical({6010, 3, 0}));
    EXPECT_TRUE(city.resolve_motion({5980, 4, 0}, {5986, 4, 0}, {}, true).falling);
    EXPECT_EQ(city.bounds(), (engine::Rect{5825.8, -179.2, 348.4, 358.4}));
    // The edge itself belongs to the city, and a tenth further out doesn't.
    EXPECT_TRUE(city.contains({5825.8, 0, 0}));
    EXPECT_FALSE(city.contains({5825.7, 0, 0}));
}

// ---- The land and the city as they are baked

struct BakedLandTest : testing::Test {
    const engine::FolderPackage package{{RESERVE_DATA, "data"}};
    template <class T>
    T load() const {
        auto loaded = T::load(package);
        EXPECT_TRUE(loaded) << loaded.error();
        return *std::move(loaded);
    }
};

TEST_F(BakedLandTest, CanBeCrossedOnFootAndMounted) {
    Resources resources = load<Resources>();
    const Surface surface(load<Surface::Data>(), resources);
    const game::HullSweep sweep(load<game::SweepRules>());
    const LandWalk::Rules rules = load<LandWalk::Rules>();
    LandWalk walk(resources, surface, sweep, rules);
    // A vector of one probe with its default values stands for somebody on foot. The quarter turn
    // makes the vehicle face +x, the way walked below, so its foremost probe lies 0.7 ahead in x.
    const std::vector<game::Probe> on_foot(1), mounted = rules.probes("futuristic_cycle", engine::pi / 2);
    ASSERT_EQ(mounted.size(), 3u);
    EXPECT_NEAR(mounted[2].x, 0.7, 1e-9) << "ahead";
    for (const auto& body : {on_foot, mounted}) {
        Vec3 at(0, 0, 0);
        for (int i = 0; i < 400; ++i) {
            const Vec3 before = at;
            // Each step starts where the last one ended, so a small error would add up. The sine
            // makes the way wind a little instead of following one line.
            at = walk.resolve(at, at + Vec3(0.5, 0, 0.1 * std::sin(i / 9.0)), {}, true, {}, body).result.position;
            // A step asks for about 0.51. More than twice that would mean that a collision has
            // thrown the body away.
            ASSERT_LT(game::planar_distance(at, before), 1.2) << "thrown at step " << i;
            // Colliding from a place to itself must not move it, or it would lie within a tree.
            ASSERT_EQ(resources.collide({at.x, at.z}, {at.x, at.z}, {}, true), Vec2(at.x, at.z)) << "in a tree";
        }
        // 400 steps could lead to 200; the lower bound leaves room for what has to be walked
        // around.
        EXPECT_GT(at.x, 60);
        EXPECT_GT(surface.terrain(at.x, at.z), 0);
    }
}

TEST_F(BakedLandTest, AWallStandsAroundTheTowersGrounds) {
    // Left empty, so that no tree or rock can stop the walk and only the hulls are tested.
    Resources resources;
    const Surface surface(load<Surface::Data>(), resources);
    const game::HullSweep sweep(load<game::SweepRules>());
    LandWalk walk(resources, surface, sweep, load<LandWalk::Rules>());
    const Estate estate = Estate::load(package);
    EXPECT_EQ(estate.source.counts["hulls"], estate.hulls.size());
    game::HullSweep::Hulls hulls;
    // Only pointers are kept, so the estate has to live as long as the walk uses them.
    for (const game::Hull& hull : estate.hulls) hulls.push_back(&hull);
    const std::vector<game::Probe> on_foot(1);
    // Two ways to the north, one through an opening and one against the wall. Eighty steps of 0.1
    // would lead from -336 to -344, so -340.5 tells a free way from a blocked one.
    for (const auto& [x, passes] : {std::pair(-554, true), {-530, false}}) {
        Vec3 at(x, 0, -336);
        for (int i = 0; i < 80; ++i)
            at = walk.resolve(at, at + Vec3(0, 0, -0.1), {}, true, hulls, on_foot).result.position;
        EXPECT_EQ(at.z < -340.5, passes) << x << " to " << at.z;
    }
}

TEST_F(BakedLandTest, StepsLeadUpToTheTerracesOfTheCity) {
    const CityGrid city(load<CityGrid::Data>());
    Vec3 at(6020, 0, 38);
    ASSERT_FALSE(city.blocked(at));
    // A free way would end at 28. It is stopped near 29.32 by the house, having climbed from 0 to
    // the terrace at 1 on the way.
    for (int i = 0; i < 100; ++i) at = city.resolve_motion(at, at + Vec3(0, 0, -0.1)).position;
    EXPECT_EQ(at.y, 1);
    EXPECT_NEAR(at.z, 20 + 9 + 0.32, 0.1) << "at the wall of the house";
}

struct FelledTreesTest : game::ScriptedWorld {};

TEST_F(FelledTreesTest, AreThoseThatTheWorldCallsSo) {
    enter();
    // Health 0 means felled, and any left means that the tree stands.
    for (const auto& [tree, health] : {std::pair("t:1", 0), {"t:2", 5}})
        say("TransactionUpdate", change("world_trees", row("world_trees", {{"treeId", tree}, {"health", health}})));
    connection->update();
    Resources resources;
    // Put in by hand and unknown to the tables: reading has to replace the whole set, not add to
    // it.
    resources.broken.insert("t:9");
    resources.read(connection->tables());
    EXPECT_THAT(resources.broken, testing::ElementsAre("t:1"));
}

// ---- The tower

struct TowerTest : testing::Test {
    engine::MemoryPackage package;
    // The smallest tower that has all parts. Its places are relative to the middle at x = 100, and
    // its floors are 0.5 higher than written.
    TowerTest() {
        constexpr std::string_view text = R"({"schema": "tower", "traceOracle": {"counts": {"walls": 3}}, "profile": {
            "center": {"x": 100, "z": 0}, "baseOffset": 0.5, "body": {"height": 1.8},
            "door": {"x": 0, "z": 40, "interactionRadius": 4, "verticalTolerance": 0.35, "cooldownMs": 1500,
                     "outsideZ": 44, "insideZ": 38},
            "elevator": {"x": -6, "z": -23, "interactionRadius": 4, "cooldownMs": 1500, "destinationZ": -22},
            "stairs": {"nearZ": -18, "farZ": -30, "railHeight": 1},
            "floors": [{"id": "lobby", "height": 0}, {"id": "roof", "height": 9}]},
          "geometry": {"surfaces": [{"id": "lobby", "x": 0, "z": 0, "width": 20, "depth": 80, "bottom": -0.5, "top": 0}],
            "rails": [{"id": "rail", "x": 2, "z": -24, "width": 0.1, "depth": 12, "bottom": 0, "top": 0, "slope": true,
                       "flight": 1, "level": 0, "rise": 2}]}})";
        package.files["ports/solid-world-v1/tamrik-physical-v1.json"] = engine::Bytes(text.begin(), text.end());
    }
};

TEST_F(TowerTest, DoorAndElevatorSayWhereTheyLeadOrWhyNot) {
    TowerWays ways = *TowerWays::load(package);
    // Half a metre lower outside the door. Heights are measured from the ground beneath, so the
    // lobby's 0.5 becomes 0.5 + 10 - 10.5 = 0 on the way out.
    ways.ground = [](double, double z) { return z > 40 ? 10.0 : 10.5; };  // lower outside
    // The way out is asked at 1500 after a use at 0: the cooldown is over at exactly that moment.
    // Below, 1499 is refused.
    const auto in = ways.through_door({100, 1, 42}), out = ways.through_door({100, 0.5, 39}, 1500, 0);
    ASSERT_TRUE(in && out);
    EXPECT_EQ(in->place, Vec3(100, 0.5, 38));
    EXPECT_EQ(out->place, Vec3(100, 0, 44));
    const auto up = ways.by_elevator({95, 0.5, -22}, "roof");
    ASSERT_TRUE(up);
    // The shaft is at 100 - 6 = 94, and the roof at 9 + 0.5 = 9.5.
    EXPECT_EQ(up->place, Vec3(94, 9.5, -22));
    using Answer = engine::Result<TowerWays::Arrival>;
    // Each case breaks one condition. A position that is not a number gets its own answer, 45 is 5
    // from a door that reaches 4, and height 4 lies between the floors at 0.5 and 9.5.
    for (const auto& [answer, why] : std::initializer_list<std::pair<Answer, const char*>>{
             {ways.through_door({NAN, 0, 0}), "Invalid door position"},
             {ways.through_door({100, 1, 45}), "Stand beside the TAMRIK lobby door"},
             {ways.through_door({100, 3, 42}), "Stand beside the TAMRIK lobby door"},
             {ways.through_door({100, 1, 42}, 1499, 0), "Door is recharging"},
             {ways.by_elevator({94, 0.5, -22}, "cellar"), "Unknown elevator floor"},
             {ways.by_elevator({100, 0.5, 0}, "roof"), "Stand beside the TAMRIK elevator"},
             {ways.by_elevator({94, 4, -22}, "roof"), "Stand on an elevator floor"},
             {ways.by_elevator({94, 0.5, -22}, "roof", 5, 0), "Elevator is recharging"}}) {
        ASSERT_FALSE(answer) << why;
        EXPECT_EQ(answer.error(), why);
    }
}

TEST_F(TowerTest, RailsClimbWithTheStairs) {
    const TowerWays ways = *TowerWays::load(package);
    // The sloping rail is 12 long and is cut into 24 level pieces of 0.5, which follow the stairs
    // in small steps.
    ASSERT_EQ(ways.rails().size(), 24u);
    // Flight 1 begins after one rise of 2. Each piece takes its height at its middle, half a piece
    // up: 2 + 0.5 / 24 * 2. The last one ends the same bit below 4, plus the rail's height of 1.
    EXPECT_NEAR(ways.rails().front().bottom, 2 + 0.5 / 24 * 2, 1e-9) << "the second flight begins half way up";
    EXPECT_NEAR(ways.rails().back().top, 4 - 0.5 / 24 * 2 + 1, 1e-9);
}

TEST_F(TowerTest, TellsWhereItsMeasuresComeFrom) {
    const TowerWays ways = *TowerWays::load(package);
    EXPECT_EQ(ways.source().schema, "tower");
    // The document has no status, and that reads as an empty text, not as an error.
    EXPECT_EQ(ways.source().status, "");
    EXPECT_EQ(ways.source().counts, engine::Json({{"walls", 3}}));
    const Estate none = Estate::load(package);
    EXPECT_TRUE(none.hulls.empty() && none.source.counts.empty()) << "no document, nothing in the way";
}

struct TowerOnLandTest : TowerTest {
    // The base class is built first, so the document is in the package by the time the tower is
    // loaded from it.
    const game::TowerSolids tower = *game::TowerSolids::load(package);
    Resources resources;
    Surface surface{LandTest::ground(), resources};
    const game::HullSweep sweep;
    // Takes the tower's address, so the tower has to be declared before it.
    const LandWalk walk{resources, surface, sweep, {}, &tower};
};

TEST_F(TowerOnLandTest, CarriesWhoComesInFromTheLand) {
    EXPECT_EQ(walk.over_ground({100, 0.4, 0}, {101, 0.4, 0}, {}, true).position.y, 0.5) << "a step up to its floor";
    // At x = 200 there is no floor beneath, so the height stays as it was.
    EXPECT_EQ(walk.over_ground({200, 0.4, 0}, {201, 0.4, 0}, {}, true).position.y, 0.4);
    // On a slope its floor stays level: half a metre above the ground at its middle.
    surface.terrain_height_provider = [](double x, double) { return x / 100; };
    // The middle's ground is at 1, so the floor lies at 1.5. At x = 105 the ground is at 1.05,
    // which leaves 0.45: heights here count from the ground below.
    const game::MoveResult up = walk.over_ground({100, 0.5, 0}, {105, 0.5, 0}, {}, true);
    EXPECT_NEAR(up.position.y, 0.45, 1e-9);
    EXPECT_NEAR(up.support, 0.45, 1e-9);
}

TEST_F(TowerOnLandTest, LeavesTreesAndRocksBesideItInTheWay) {
    resources.trees.add({.id = "t:1", .x = 125, .z = 0, .radius = 1});
    resources.rocks.add({.id = "r:1", .x = 125, .z = 20, .radius = 1, .size = 1});
    // The second body has its foot at 2, above somebody walking on the ground, so it doesn't stop
    // anyone.
    const std::vector<game::ContactBody> bodies{{.x = 125, .z = -20, .radius = 1},
                                                {.x = 125, .z = -30, .radius = 1, .foot = 2}};
    // Everything in the way has radius 1 around x = 125, so a walk that is stopped ends at 124.
    // The line at z = 10 has nothing on it.
    for (const auto& [z, stops] : {std::pair(0, true), {20, true}, {-20, true}, {-30, false}, {10, false}})
        EXPECT_NEAR(walk.over_ground({120, 0, double(z)}, {125, 0, double(z)}, bodies, true).position.x,
                    stops ? 124 : 125, 0.001)
            << z;
}

TEST(FirmGroundTest, HoldsAWholeFoot) {
    game::MapDocument map;
    map.walkable.fill(true);
    map.walkable[map.cell(10, 3)] = false;
    // The missing cell begins at x = 10. A foot fits at 9.8 and not at 9.9, so the default reach
    // is between 0.1 and 0.2. With 0.05 it ends at 9.95 and fits again.
    EXPECT_TRUE(is_firm(map, {9.8, 3.5}));
    EXPECT_FALSE(is_firm(map, {9.9, 3.5})) << "it reaches over the gap";
    EXPECT_TRUE(is_firm(map, {9.9, 3.5}, 0.05));
    EXPECT_FALSE(is_firm(map, {0.1, 3})) << "and here out of the map";
}

}  // namespace
}  // namespace reserve
