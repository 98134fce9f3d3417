#include "game/items/found_loot.h"

#include <gtest/gtest.h>

namespace game {
namespace {

LootRow lying(const char* id, double since) {
    LootRow row;
    row.id = id;
    row.created_at = since;
    return row;
}

TEST(FoundLootTest, LiesForAMomentAndThingsLeaveInTurn) {
    FoundLoot found;
    found.take(lying("just dropped", 1000), 1100);
    found.take(lying("long there", 0), 1100);
    found.update(1100);
    const double first = 1000 + hop_msec + 700;
    EXPECT_FALSE(found.update(first - 1).lifted);
    EXPECT_TRUE(found.update(first).lifted);
    EXPECT_EQ(found.things()[1].flight(first + 50), 0) << "one after another";
    EXPECT_TRUE(found.update(first + 200).lifted);
    EXPECT_GT(found.things()[1].flight(first + 200), 0);
    EXPECT_TRUE(found.update(first + 1000).stowed);
    EXPECT_TRUE(found.things().empty());

    found.take(lying("long there", 0), 5000);
    EXPECT_TRUE(found.update(5000).lifted) << "it has been looked at";
}

TEST(FoundLootTest, GiftsLandOnBothSidesOfThePlayer) {
    FoundLoot found;
    for (const char* kind : {"tamrik", "hp_potion"})
        found.spring({0, 0, 0}, {0, 0, 5}, {.id = kind, .kind = kind, .record = {}}, 0);
    found.update(hop_msec);
    const engine::Vec3 left = found.things()[0].row.place, right = found.things()[1].row.place;
    EXPECT_LT(left.x * right.x, 0);
    EXPECT_GT(left.z, 0);
    EXPECT_GT(right.z, 0);
}

}  // namespace
}  // namespace game
