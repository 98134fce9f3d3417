// Walking on the meadow, inside the tower and the club.
#include <gtest/gtest.h>

#include <fstream>

#include "game/places/club_solids.h"
#include "game/places/places.h"
#include "game/places/tower_solids.h"

namespace game {
namespace {

using engine::Vec3;

TEST(GroundTest, KeepsStepsInsideAndOutOfBodies) {
    const Place room{.id = "room", .bounds = {-10, -5, 20, 10}};
    auto move = [&](std::vector<ContactBody> bodies, Vec3 from, Vec3 to) {
        return move_on_ground(room, bodies, from, to);
    };
    EXPECT_EQ(move({}, {}, {15, 0.5, -9}).position, (Vec3{9.2, 0.5, -4.2}));
    ContactBody mob{1, 1, 0.5};
    EXPECT_EQ(move({mob}, {3, 0, 1}, {1, 0, 1}).position, (Vec3{1.5, 0, 1})) << "back towards where it came from";
    EXPECT_EQ(move({mob}, {1, 0, 1}, {1, 0, 1}).position, (Vec3{1.5, 0, 1}));
    EXPECT_TRUE(move({}, {}, {0, -0.3, 0}).landed);
    EXPECT_FALSE(move({}, {}, {0, 0.5, 0}).landed);
}

TEST(PlacesTest, LevelGroundIsAPlaceByItsRowAlone) {
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "places_test";
    std::filesystem::create_directories(folder);
    engine::Json all = *engine::FolderPackage({"data"}).read_json("places.json");
    engine::Json cellar = all["places"].front();
    cellar["area"] = {{"name", "Cellar"}, {"origin", {{"x", -400}, {"z", -400}}}, {"width", 16}, {"depth", 12}};
    all["places"]["cellar"] = cellar;
    std::ofstream(folder / "places.json") << engine::write_json(all);

    const auto places = Places::load(engine::FolderPackage({folder, BAKED_DATA, "data"}));
    ASSERT_TRUE(places) << places.error();
    const Vec3 middle{-400, 0, -400};
    const Place& found = (*places)[places->find(middle)];
    EXPECT_EQ(found.id, "cellar");
    EXPECT_EQ(places->within(middle), &found);
    EXPECT_EQ(found.solids->floor(middle), 0);
    EXPECT_EQ(found.clamped({-300, 0, -400}), (Vec3{-392.8, 0, -400}));
}

constexpr SweepRules body{.skin = 0.02,
                          .body_height = 1.5,
                          .sweep_step = 0.1,
                          .max_steps = 40,
                          .recovery_radius = 0.6,
                          .recovery_step = 0.1,
                          .recovery_samples = 16};

struct FloorTest : testing::Test {
    MeadowSolids floors{
        {.foot_radius = 0.35, .landing_tolerance = 0.12, .step_rise = 0.16, .falling_gap = 0.2},
        HullIndex({{.id = "step", .half_width = 1, .half_length = 1, .top = 0.15, .support = true},
                   {.id = "stage", .x = 5, .half_width = 1, .half_length = 1, .top = 0.5, .support = true},
                   {.id = "seat", .x = 5, .z = 2, .half_width = 1, .half_length = 1, .top = 0.36, .support = true}},
                  4)};
    MoveResult move(Vec3 from, Vec3 to, bool in_air) const {
        auto step = floors.tread(from, to, in_air);
        MoveResult result{.position = step.target};
        floors.settle(result, step, in_air);
        return result;
    }
};

TEST_F(FloorTest, WalkingFollowsSmallStepsAndFallsFromHighOnes) {
    EXPECT_EQ(move({-2, 0, 0}, {-1.3, 0, 0}, false).position.y, 0.15) << "a foot stands over the edge";
    EXPECT_EQ(move({0, 0.15, 0}, {-1.4, 0.15, 0}, false).position.y, 0);
    EXPECT_EQ(move({3, 0, 0}, {4.5, 0, 0}, false).position.y, 0) << "too high to walk onto";
    auto off = move({5, 0.5, 0}, {7, 0.5, 0}, false);
    EXPECT_EQ(off.position.y, 0.5);
    EXPECT_TRUE(off.falling);
}

TEST(FloorShapeTest, RoundFloorsEndRound) {
    const MeadowSolids floors(
        {.foot_radius = 0.3},
        HullIndex({{.half_width = 1, .half_length = 1, .corner = 1, .top = 1, .support = true}}, 4));
    EXPECT_EQ(floors.floor({0, 1, 1.29}), 1);
    EXPECT_EQ(floors.floor({1.1, 1, 1.1}), 0);
}

TEST_F(FloorTest, JumpsLandOnWhatIsBelow) {
    auto landed = move({5, 0.6, 0}, {5, 0.45, 0}, true);
    EXPECT_TRUE(landed.landed);
    EXPECT_EQ(landed.position.y, 0.5);
    EXPECT_FALSE(move({5, 0.5, 0}, {5, 0.58, 0}, true).landed) << "rising";
    EXPECT_TRUE(move({5, 0.37, 1.2}, {5, 0.35, 1.2}, true).landed) << "close beside the stage";
    auto ground = move({9, 0.1, 0}, {9, -0.2, 0}, true);
    EXPECT_TRUE(ground.landed);
    EXPECT_EQ(ground.position.y, 0);
}

// Towards a bench that two boxes keep out of reach: it's below the wish, but not below the feet.
TEST(CornerTest, WhoPressesTowardsAFloorOutOfReachFallsAllTheSame) {
    const MeadowSolids corner(
        {.foot_radius = 0.35, .landing_tolerance = 0.03, .step_rise = 0.16, .falling_gap = 0.2},
        HullIndex({{.x = -0.71, .z = -0.67, .half_width = 0.5, .half_length = 0.3, .top = 0.7, .support = true},
                   {.x = 0.29, .z = -0.67, .half_width = 0.4, .half_length = 0.35, .top = 1, .support = true},
                   {.x = -0.71, .z = 0.33, .half_width = 0.4, .half_length = 0.35, .top = 1, .support = true}},
                  4));
    const Place meadow{.id = "meadow", .bounds = {-10, -10, 20, 20}};
    const HullSweep sweep(body);
    Vec3 at{0, 0.75, 0};
    for (int i = 0; i < 20; ++i) {
        HullSweep::Hulls things;
        at = corner.move({meadow, at, at + Vec3{-0.1, -0.1, -0.1}, true, 0.3, {}, things, sweep}).position;
    }
    EXPECT_EQ(at.y, 0);
}

engine::MemoryPackage package_of(std::initializer_list<std::pair<const char*, std::string_view>> files) {
    engine::MemoryPackage package;
    for (const auto& [name, text] : files) package.files[name] = engine::Bytes(text.begin(), text.end());
    return package;
}

// Around x 100: a lobby whose floor lies 0.12 above the ground, with a step, a bench and a gallery over its far half.
struct TowerTest : testing::Test {
    static constexpr double level = 0.12;
    TowerSolids tower = *TowerSolids::load(package_of({{"ports/solid-world-v1/tamrik-physical-v1.json", R"({
        "profile": {"center": {"x": 100, "z": 0}, "baseOffset": 0.12, "body": {"height": 1.8}},
        "geometry": {"surfaces": [
            {"id": "lobby", "x": 0, "z": 0, "width": 20, "depth": 82, "bottom": -0.3, "top": 0},
            {"id": "step", "x": 5, "z": 0, "width": 4, "depth": 4, "bottom": 0, "top": 0.15},
            {"id": "bench", "x": 5, "z": 10, "width": 4, "depth": 4, "bottom": 0, "top": 0.5},
            {"id": "gallery", "x": 0, "z": -20, "width": 20, "depth": 20, "bottom": 2.7, "top": 3}],
          "fixtures": [{"id": "bench", "x": 5, "z": 10, "width": 4, "depth": 4, "bottom": 0, "top": 0.5}],
          "walls": [{"id": "west", "x": -10, "z": 0, "width": 1, "depth": 82, "bottom": 0, "top": 7}]}})"}}));

    Vec3 walk(Vec3 from, Vec3 to) const { return tower.walk(from, to, false, {}).position; }
};

TEST_F(TowerTest, FeetFollowWhatIsLowEnoughToStepOn) {
    EXPECT_EQ(walk({100, level, 0}, {105, level, 0}).y, level + 0.15);
    EXPECT_EQ(walk({105, level + 0.15, 0}, {100, level + 0.15, 0}).y, level);
    const MoveResult off_the_bench = tower.walk({105, level + 0.5, 10}, {100, level + 0.5, 10}, false, {});
    EXPECT_EQ(off_the_bench.position.y, level + 0.5);
    EXPECT_TRUE(off_the_bench.falling);
    EXPECT_EQ(off_the_bench.support, level);
    EXPECT_EQ(tower.floor({105, level, 10}), level) << "too high to step on";
    EXPECT_EQ(tower.floor({105, level + 0.5, 10}), level + 0.5);
}

TEST_F(TowerTest, TheWayToTheDoorFallsToTheGround) {
    EXPECT_EQ(tower.floor({100, level, 42}), level);
    EXPECT_NEAR(tower.floor({100, level, 43}), level / 2, 1e-9);
    EXPECT_NEAR(walk({100, level, 41}, {100, level, 43.99}).y, 0.0006, 1e-9);
    EXPECT_EQ(tower.floor({100, 0, 44}), 0);
}

TEST_F(TowerTest, JumpsEndOnFloorsAndUnderCeilings) {
    const MoveResult lands = tower.walk({105, level + 0.52, 10}, {105, level + 0.4, 10}, true, {});
    EXPECT_TRUE(lands.landed);
    EXPECT_EQ(lands.position.y, level + 0.5);
    const MoveResult rises = tower.walk({100, level, -20}, {100, level + 1.5, -20}, true, {});
    EXPECT_FALSE(rises.landed);
    EXPECT_NEAR(rises.position.y, level + 2.7 - 1.8, 1e-9) << "the head touches the gallery";
    EXPECT_NEAR(tower.walk({100, level, 0}, {100, level + 1.5, 0}, true, {}).position.y, level + 1.5, 1e-9);
    EXPECT_FALSE(tower.walk({100, level, 0}, {100, level + 0.01, 0}, true, {}).landed) << "in a short frame";
    EXPECT_EQ(walk({100, level + 3, -20}, {101, level + 3, -20}).y, level + 3) << "on the gallery";
}

TEST_F(TowerTest, WhatStopsTheWayStopsNeitherJumpNorFall) {
    const HullSweep sweep(body);
    const Place lobby{.id = "lobby", .bounds = {90, -41, 20, 82}};
    HullSweep::Hulls things;
    Vec3 at{102.68, level, 10};  // close before the bench
    const auto push = [&](double up) {
        at = tower.move({lobby, at, at + Vec3{0.05, up, 0}, true, 0.3, {}, things, sweep}).position;
    };
    push(0.1);
    EXPECT_NEAR(at.y, level + 0.1, 1e-9);
    at = {102.8, level + 0.6, 10};  // half above it
    for (int i = 0; i < 30; ++i) push(-0.1);
    EXPECT_EQ(at.y, level);
}

TEST_F(TowerTest, PeopleStandInTheWayOnTheirOwnFloor) {
    const std::vector<ContactBody> one{{.x = 100, .z = -20, .radius = 0.6, .foot = level}};
    EXPECT_NEAR(tower.walk({98, level, -20}, {99.9, level, -20}, false, one).position.x, 99.4, 0.001);
    EXPECT_NEAR(tower.walk({98, level + 3, -20}, {99.9, level + 3, -20}, false, one).position.x, 99.9, 0.001);
}

TEST_F(TowerTest, PeoplePushNobodyIntoAWall) {
    const HullSweep sweep(body);
    const Place lobby{.id = "lobby", .bounds = {90, -41, 20, 82}};
    const std::vector<ContactBody> one{{.x = 91.4, .z = 0, .radius = 0.7, .foot = level}};
    HullSweep::Hulls things;
    const Vec3 at{90.85, level, 0};
    const Vec3 pushed = tower.move({lobby, at, at + Vec3{0, 0, 0.05}, false, 0.3, one, things, sweep}).position;
    EXPECT_GT(pushed.x, 90.79) << "the wall ends at 90.5";
}

// A hall with a stage 1 m high behind a ramp, on ground that lies 0.5 m higher in the west.
struct ClubTest : testing::Test {
    static engine::MemoryPackage hall(std::string_view terraces) {
        return package_of(
            {{"ports/pixel-club-v1/policy-v2.json",
              R"({"venue": {"stage": {"width": 20, "height": 1, "rampStartZ": -418, "rampEndZ": -422}}})"},
             {"ports/pixel-club-v1/terrain-patch-v1.json",
              R"({"minX": -670, "minZ": -440, "step": 10, "columns": 3, "rows": 2,
                                "values": [0.5, 0, 0, 0.5, 0, 0]})"},
             {"estate-terrain-web144-v1.json", terraces}});
    }
    ClubSolids club = *ClubSolids::load(hall(R"({"terraces": []})"));

    MoveResult go(Vec3 from, Vec3 to, bool in_air = false) const { return club.walk(from, to, in_air, 0.4, {}); }
};

TEST_F(ClubTest, TheHallIsLevelWhateverTheGroundBelow) {
    EXPECT_EQ(club.floor({-650, 0, -400}), 0);
    EXPECT_EQ(club.floor({-670, 0, -400}), -0.5);
    EXPECT_EQ(club.floor({-665, 0, -400}), -0.25);
    EXPECT_TRUE(club.admits({-670, -0.5, -400}));
    for (const Vec3 outside : {Vec3{-624, 0, -400}, {-670, -0.54, -400}, {-650, 24, -400}})
        EXPECT_FALSE(club.admits(outside)) << outside.x << " " << outside.y;
    EXPECT_EQ(go({-660, 0, -400}, {-700, 0, -400}).position.x, -675.6);
    EXPECT_EQ(go({-660, 1, -400}, {-670, 1, -400}, true).position.y, 0.5) << "a jump keeps its height in the hall";
    EXPECT_EQ(go({-650, 20, -400}, {-650, 30, -400}, true).position.y, 24 - 1.8);

    const ClubSolids terraced = *ClubSolids::load(hall(
        R"({"terraces": [{"center": {"x": -640, "z": -400}, "width": 4, "depth": 4, "height": 1, "blendMeters": 2}]})"));
    EXPECT_EQ(terraced.floor({-640, 0, -400}), -1);
    EXPECT_EQ(terraced.floor({-637, 0, -400}), -0.5) << "halfway out of it";
    EXPECT_EQ(terraced.floor({-636, 0, -400}), 0);
}

TEST_F(ClubTest, WhoStandsOnAnyGroundIsInTheHallAndSeenOnItsFloor) {
    const Place hall{
        .origin = {-650, -400}, .bounds = {-676, -436, 52, 72}, .solids = std::make_shared<ClubSolids>(club)};
    const Places places({Place{}, hall});
    const Vec3 dancer{-670, -0.5, -400};
    EXPECT_EQ(places.find(dancer), 1u);
    EXPECT_EQ(places.find({-670, -0.6, -400}), 0u) << "below the floor";
    EXPECT_EQ(places.find({-650, 24, -400}), 0u) << "on the roof";
    EXPECT_EQ(hall.height(dancer), 0);
    EXPECT_EQ(hall.global(hall.local(dancer)), dancer);
}

TEST_F(ClubTest, ARampLeadsUpToTheStageAndDownAgain) {
    Vec3 at{-650, 0, -417};
    for (int i = 0; i < 70; ++i) at = go(at, at - Vec3{0, 0, 0.09}).position;
    EXPECT_EQ(at.y, 1);
    for (int i = 0; i < 70; ++i) {
        const MoveResult step = go(at, at + Vec3{0, 0, 0.09});
        EXPECT_FALSE(step.falling) << step.position.z;
        at = step.position;
    }
    EXPECT_EQ(at.y, 0);
    EXPECT_TRUE(go({-640.1, 1, -425}, {-639.9, 1, -425}).falling) << "over its side";
}

}  // namespace
}  // namespace game
