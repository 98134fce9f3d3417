// What figures wear that know whole sets only.
#include "extras/reserve/whole_sets.h"

#include <gtest/gtest.h>

namespace reserve {
namespace {

using game::Loadout;

// A set is worn when there is a bake for exactly that combination; otherwise a reason comes back
// and nothing is put on in part.
TEST(WholeSetsTest, AreWornAsTheyAreOrNotAtAll) {
    game::ItemPolicy items;
    items.items["coat"] = {.bit = 1};
    items.items["boots"] = {.bit = 2};
    engine::MemoryPackage package;
    // The catalog gives kinds their slots. The scarf stands neither here nor among the items,
    // which is why it is refused as unknown further down.
    const std::string catalog = R"({"kinds":{"tamrik":{"slot":"weapon"},"futuristic_cycle":{"slot":"mount"}}})";
    package.files["inventory-dor119.json"] = engine::Bytes(catalog.begin(), catalog.end());
    // Mask 3 is coat 1 plus boots 2. Mask 1, the coat alone, has no bake and is refused.
    const WholeSets sets(items, {"none", "tamrik"}, {{"bare", 0}, {"full", 3}}, package);

    EXPECT_EQ(sets.exact_inventory(3, "").loadout, (Loadout{.armor = {"boots", "coat"}}));
    EXPECT_EQ(sets.exact_inventory(1, "").reason, "Missing partial armor bake coverage; inventory unchanged");
    EXPECT_EQ(sets.exact_inventory(0, "blaster").reason, "Missing weapon bake coverage; inventory unchanged");
    const auto saved = [&](const char* kind, bool riding) {
        return sets.exact_saved({.items = {{.id = "1", .kind = kind, .equipped = true}},
                                 .mount = game::Inventory::Mount{.active = riding}});
    };
    EXPECT_EQ(saved("futuristic_cycle", true).loadout, Loadout{.mobility = game::Mobility::cycle});
    // A cycle that is owned and equipped but not ridden changes nothing about the figure.
    EXPECT_EQ(saved("futuristic_cycle", false).loadout, Loadout());
    EXPECT_EQ(saved("scarf", false).reason, "Unknown equipped item: scarf");
    EXPECT_EQ(saved("tamrik", true).reason, "Missing attachment or mounted pose coverage");
}

}  // namespace
}  // namespace reserve
