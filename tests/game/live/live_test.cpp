#include <gtest/gtest.h>

#include <cmath>

#include "game/live/live_policy.h"
#include "game/live/poses.h"

namespace game {
namespace {

using engine::pi;

TEST(FacingPolicyTest, KeepsItsSectorALittleLonger) {
    const FacingPolicy policy{.deadzone = 0.1, .hysteresis_degrees = 10};
    const auto at = [&](double degrees, Facing previous) {
        return policy.facing({std::sin(degrees * pi / 180), std::cos(degrees * pi / 180)}, previous);
    };
    EXPECT_EQ(at(30, Facing::front), Facing::front);
    EXPECT_EQ(at(35, Facing::front), Facing::front_right);
    EXPECT_EQ(at(-170, Facing::back), Facing::back) << "across the seam of angles";
    EXPECT_EQ(policy.facing({0, 0.1}, Facing::left), Facing::left);
    for (double yaw : {-3.0, 0.0, 1.0})
        EXPECT_NEAR(std::remainder(rotation_towards(direction_of(yaw)) - yaw, 2 * pi), 0, 1e-9);
}

TEST(GaitClockTest, StridesFollowTheSpeedAndCarryOver) {
    GaitClock clock({.walk = 1, .run = 2});
    EXPECT_NEAR(clock.gait("walk", "unarmed", 1, 0.2, 2, true), 0.4, 1e-9) << "twice as fast as drawn";
    EXPECT_NEAR(clock.gait("run", "unarmed", 0.5, 0, 2, true), 0.2, 1e-9) << "the same foot in front";
    EXPECT_NEAR(clock.gait("walk", "tamrik", 1, 0.1, 1, true), 0.1, 1e-9) << "another family starts anew";
    clock.action();
    EXPECT_NEAR(clock.gait("walk", "tamrik", 1, 0.1, 1, true), 0.1, 1e-9);
    EXPECT_NEAR(clock.gait("walk", "tamrik", 1, 0.1, 9, false), 0.2, 1e-9) << "wings don't step";
}

TEST(JumpClockTest, StartsLoopsAndLands) {
    JumpClock clock({.air_start_duration = 0.2, .landing_duration = 0.1},
                    {.source_start = 0.4, .start = 0.2, .source_landing = 0.1, .landing = 0.1});
    EXPECT_FALSE(clock.pose());
    clock.begin();
    clock.tick(0.1, true);
    EXPECT_EQ(clock.pose()->name, "jump_start");
    EXPECT_NEAR(clock.pose()->seconds, 0.2, 1e-9) << "stretched over the phase";
    clock.tick(0.15, true);
    EXPECT_EQ(clock.pose()->name, "jump_loop");
    EXPECT_NEAR(clock.pose()->seconds, 0.05, 1e-9);
    clock.landed();
    clock.tick(0.05, false);
    EXPECT_EQ(clock.pose()->name, "jump_land");
    clock.tick(0.05, false);
    EXPECT_FALSE(clock.pose());
    clock.tick(0.01, true);  // off an edge, without a jump
    EXPECT_EQ(clock.pose()->name, "jump_loop");
}

TEST(LivePolicyTest, FramesAreCutIntoStepsAndLoseNoMovement) {
    LivePolicy policy;
    policy.maximum_step = 0.05, policy.maximum_catchup = 0.3, policy.maximum_substeps = 5, policy.peer_decay = 10;
    struct Case {
        double frame;
        int count;
        double covered;
    };
    for (const Case& c :
         std::vector<Case>{{0, 0, 0}, {-1, 0, 0}, {NAN, 0, 0}, {0.017, 1, 0.017}, {0.06, 2, 0.06}, {3, 5, 0.3}}) {
        const LivePolicy::Steps steps = policy.steps(c.frame);
        EXPECT_EQ(steps.count, c.count) << c.frame;
        EXPECT_NEAR(steps.count * steps.seconds, c.covered, 1e-9) << c.frame;
    }
    const double two = 1 - (1 - policy.peer_share(0.01)) * (1 - policy.peer_share(0.01));
    EXPECT_NEAR(two, policy.peer_share(0.02), 1e-9) << "the same pace at any frame rate";
}

TEST(PosesTest, ClipsFindTheirAnimations) {
    SpritePackage body;
    body.animations = {"idle", "stroll"};
    body.clips[static_cast<std::size_t>(Facing::right)] = {{.source = "idle"}, {.source = "walk"}};
    for (const auto& [clip, combo, animation] :
         std::vector<std::tuple<const char*, int, const char*>>{{"walk", 0, "stroll"},
                                                                {"jog", 0, "run"},
                                                                {"saber_jump_loop", 0, "jump_loop"},
                                                                {"combat_slash_3", 5, "strike2"},
                                                                {"combat_guard", 0, "combat"},
                                                                {"dance", 0, "idle"}})
        EXPECT_EQ(animation_for(body, clip, combo), animation) << clip;
}

}  // namespace
}  // namespace game
