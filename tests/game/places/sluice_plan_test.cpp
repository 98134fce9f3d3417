#include "game/places/sluice_plan.h"

#include <gtest/gtest.h>

namespace game {
namespace {

SluicePlan plan() {
    SluicePlan made = *SluicePlan::load(engine::FolderPackage({"data"}));
    made.first_x = -1000, made.spacing = 60, made.width = 28, made.slots = 3;
    made.health_per_extra_player = 0.25, made.foreman.health = 100;
    return made;
}

TEST(SluicePlanTest, KnowsItsPlacesByTheWorldsX) {
    struct Case {
        double x;
        int slot;
    };
    for (const Case& c : {Case{-1000, 0}, {-1014, 0}, {-1014.01, -1}, {-1046, 1}, {-1120, 2}, {-1180, -1}, {-940, -1}})
        EXPECT_EQ(plan().slot_at(c.x), c.slot) << c.x;
}

TEST(SluicePlanTest, LargerPartiesMeetStrongerSlimes) {
    struct Case {
        const char* id;
        double most;
        bool boss;
    };
    for (const Case& c : {Case{"run:mire:1:sluice:0:1:0", 30, false},
                          {"run:mire:1:sluice:0:4:2", 53, false},
                          {"run:foreman:1:sluice:0:3:3", 150, true},
                          {"meadow:green:3", 30, false},
                          {"a:b:sluice:", 23, false},  // of a party of none
                          {"", 30, false}}) {
        EXPECT_EQ(plan().maximum(c.id, 30), c.most) << c.id;
        EXPECT_EQ(plan().boss(c.id), c.boss) << c.id;
    }
}

}  // namespace
}  // namespace game
