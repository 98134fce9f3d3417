#include <gtest/gtest.h>

#include "game/movement/locomotion.h"
#include "game/places/hull_sweep.h"
#include "game/places/meadow_solids.h"

namespace game {
namespace {

TEST(LocomotionTest, SpeedFollowsTheInputWithHysteresis) {
    Locomotion gait({.deadzone = 0.1,
                     .run_enter = 0.7,
                     .run_exit = 0.6,
                     .run_min = 3,
                     .run_max = 4,
                     .run_span = 0.4,
                     .walk_min = 1,
                     .walk_max = 2,
                     .walk_span = 0.5,
                     .jump_buffer = 0.1,
                     .coyote_time = 0.1});
    struct Case {
        double amount;
        bool was_running, running;
        double speed;
    };
    for (const Case& c : std::vector<Case>{{0.1, false, false, 0},
                                           {-1, true, false, 0},
                                           {0.6, false, false, 2},
                                           {0.7, false, false, 2.2},
                                           {0.65, true, true, 3.125},
                                           {0.6, true, false, 2},
                                           {5, false, true, 4}}) {
        auto pace = gait.movement(c.amount, c.was_running);
        EXPECT_EQ(pace.running, c.running) << c.amount;
        EXPECT_NEAR(pace.speed, c.speed, 1e-9) << c.amount;
    }
    gait.advance_jump_window("ground", 1);
    gait.buffer_jump();
    gait.advance_jump_window("air", 0.05);
    EXPECT_TRUE(gait.can_takeoff("air")) << "just off an edge";
    EXPECT_FALSE(gait.can_takeoff("takeoff"));
    gait.advance_jump_window("air", 0.06);
    EXPECT_FALSE(gait.can_takeoff("air"));
}

TEST(MovementData, IsComplete) {
    engine::FolderPackage package({BAKED_DATA, "data"});
    EXPECT_TRUE(SweepRules::load(package)) << SweepRules::load(package).error();
    EXPECT_TRUE(MeadowSolids::load(package)) << MeadowSolids::load(package).error();
    EXPECT_TRUE(Locomotion::load(package)) << Locomotion::load(package).error();
}

}  // namespace
}  // namespace game
