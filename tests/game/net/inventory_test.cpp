/*
 * Checks how experience is read from an inventory reply under its different names, and that a
 * reply with far too many items is refused.
 */
#include "game/net/inventory.h"

#include <gtest/gtest.h>

namespace game {
namespace {

using engine::Json;

TEST(InventoryTest, ExperienceHasSeveralNames) {
    // "experience" wins over "xp", and an empty "totalExp" still wins over "xp" and counts as 0,
    // not 50.
    for (const auto& [progress, experience] :
         std::vector<std::pair<const char*, int>>{{R"({"experience":7})", 7},
                                                  {R"({"xp":50,"experience":7})", 50},
                                                  {R"({"totalExp":"","xp":50})", 0},
                                                  {"{}", 0}}) {
        const Json reply = *engine::parse_json(fmt::format(R"({{"items":[],"progress":{}}})", progress));
        EXPECT_EQ(Inventory::read(reply)->progress.experience, experience) << progress;
    }
}

TEST(InventoryTest, NobodyOwnsAHundredThousandThings) {
    const Json reply = {{"items", Json::array_t(100'000, Json::object())}};
    EXPECT_FALSE(Inventory::read(reply)) << "looking through them would hold up the game";
}

}  // namespace
}  // namespace game
