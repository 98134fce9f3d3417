// Ways over wide land and through a city.
#include <gtest/gtest.h>

#include "reserve/city_grid.h"
#include "reserve/land_walk.h"

namespace reserve {
namespace {

using engine::Vec2;
using engine::Vec3;

// A flat-topped block, a metre to each side of its middle.
std::vector<Surface::Triangle> slab() {
    const Vec3 a(-1, 1, -1), b(1, 1, -1), c(1, 1, 1), d(-1, 1, 1);
    return {{a, b, c}, {a, c, d}};
}

struct LandTest : testing::Test {
    static Surface::Data ground() {
        Surface::Data data;
        data.heights.assign(801 * 551, 0);
        data.heights[275 * 801 + 401] = 2;  // at x = 4, z = 0
        data.rock = data.bark = data.end = data.moss = slab();
        return data;
    }
    Resources resources;
    Surface surface{ground(), resources};
    game::HullSweep sweep{{.skin = 0.02,
                           .body_height = 1.5,
                           .sweep_step = 0.12,
                           .max_steps = 40,
                           .recovery_radius = 0.6,
                           .recovery_step = 0.1,
                           .recovery_samples = 16}};
    LandWalk::Rules rules{.training = {-21000, -19000, -50, 50}, .vale = {-1000, 1000, -1000, 1000}, .small_rock = 0.5};
    std::vector<game::Probe> walker{{0, 0, 0.4}}, mount{{0, -0.6, 0.4}, {0, 0.6, 0.4}};
};

TEST_F(LandTest, TheGroundIsMadeOfTwoTrianglesACell) {
    EXPECT_EQ(surface.terrain(4, 0), 2);
    EXPECT_EQ(surface.terrain(2, 0), 1);
    EXPECT_EQ(surface.terrain(2, -2), 0) << "on a diagonal that doesn't touch the hill";
    EXPECT_EQ(surface.terrain(-10001, 0), 0);
    surface.terrain_height_provider = [](double, double) { return 7.0; };
    EXPECT_EQ(surface.terrain(0, 0), 7);
    EXPECT_EQ(surface.terrain(-10001, 0), 0) << "indoors";
}

TEST_F(LandTest, TreesPushUntilTheyAreFelled) {
    resources.trees.add({.id = "t:1", .x = 20, .z = 20, .radius = 1});
    EXPECT_NEAR((resources.collide({18, 20}, {20.5, 20}) - Vec2(20, 20)).length(), 1, 0.001);
    resources.broken.insert("t:1");
    EXPECT_NEAR(resources.collide({18, 20}, {20.5, 20}).x, 20.5, 1e-9);
}

TEST_F(LandTest, RocksCarryWhoStandsOnThemAndStopWhoWalks) {
    resources.rocks.add({.id = "r:1", .x = 50, .z = 50, .radius = 2, .size = 1});
    const double top = surface.support(50, 50).height;
    EXPECT_EQ(surface.support(50, 50).id, "r:1");
    EXPECT_GT(top, 0.5);
    LandWalk walk(resources, surface, sweep, rules);
    const auto stopped = walk.resolve({47, 0, 50}, {50, 0, 50}, {}, true, {}, walker);
    EXPECT_LT(stopped.result.position.x, 49.2);
    const auto over = walk.resolve({49.8, top, 50}, {50.2, top, 50}, {}, true, {}, walker);
    EXPECT_NEAR(over.result.position.x, 50.2, 1e-6);
    EXPECT_NEAR(over.result.position.y, top, 0.2);
    const auto dropped = walk.resolve({50, top + 1, 50}, {50, top - 0.01, 50}, {}, false, {}, walker);
    EXPECT_TRUE(dropped.result.landed);
}

TEST_F(LandTest, MountsStepOverSmallStonesAndStopAtTheEdge) {
    resources.rocks.add({.id = "r:2", .x = 60, .z = 60, .radius = 1, .size = 0.4});
    LandWalk walk(resources, surface, sweep, rules);
    EXPECT_NEAR(walk.resolve({58, 0, 60}, {60, 0, 60}, {}, true, {}, mount).result.position.x, 60, 0.01);
    EXPECT_LT(walk.resolve({58, 0, 60}, {60, 0, 60}, {}, true, {}, walker).result.position.x, 59.9);
    EXPECT_TRUE(resources.broken.empty()) << "only for its step";
    EXPECT_LE(walk.resolve({999.5, 0, 0}, {1001, 0, 0}, {}, true, {}, walker).result.position.x, 1000);
}

TEST(CityGrids, CarryBlockAndLetOut) {
    const CityGrid city({.colliders = {{.id = "wall", .x = 10, .width = 2, .depth = 8, .height = 3},
                                       {.id = "stair", .stair = true, .x = 30, .width = 2, .depth = 4, .height = 1}},
                         .surfaces = {{.id = "floor", .x = -20, .width = 6, .depth = 6, .y = 0.2, .height = 0.2},
                                      {.id = "roof", .x = -20, .width = 6, .depth = 6, .y = 4, .height = 0.2}}});
    EXPECT_EQ(city.support({5980, 0, 0}).id, "floor");
    EXPECT_EQ(city.support({5980, 4, 0}).id, "roof");
    EXPECT_EQ(city.support({5990, 4, 0}).id, "city:ground");
    const auto stopped = city.resolve_motion({6006, 0, 0}, {6014, 0, 1});
    EXPECT_NEAR(stopped.position.x, 6008.68, 0.07);
    EXPECT_NEAR(stopped.position.z, 1, 1e-9) << "slides";
    EXPECT_FALSE(city.blocked({6010, 2.75, 0})) << "low enough to step over";
    EXPECT_TRUE(city.blocked({6028.8, 0, 0})) << "a stair's side";
    EXPECT_FALSE(city.blocked({6030, 0, 2.1})) << "and its end";
    const auto out = city.resolve_motion({6010, 0, 0}, {6011, 0, 0});
    EXPECT_FALSE(city.blocked(out.position));
    EXPECT_TRUE(city.intersects_vertical({6010, 1, 0}));
    EXPECT_FALSE(city.intersects_vertical({6010, 3, 0}));
    EXPECT_TRUE(city.resolve_motion({5980, 4, 0}, {5986, 4, 0}, {}, true).falling);
}

}  // namespace
}  // namespace reserve
