#include "local_world/rules/finds.h"

#include "local_world/newcomers.h"
#include "tests/local_world/fight_test.h"

namespace local_world {
namespace {

const engine::FolderPackage package({BAKED_DATA, "data"});

TEST(FindsTest, WhateverIsDrawnToBeWornOrRiddenCanBeWon) {
    std::set<std::string> won{"lightsaber", "pixel_blaster"};  // for errands, too
    const Finds finds = *Finds::load(package);
    for (const auto& [name, trove] : finds.troves()) won.insert(trove.kinds.begin(), trove.kinds.end());
    const Json catalog = *package.read_json("ports/synchronization-v1/shared-inventory-v1/catalog-v1.json");
    int wearable = 0;
    for (const auto& [kind, about] : catalog["kinds"].items()) {
        if (about["category"] == "potions" || about["category"] == "looks") continue;  // one is born with these
        ++wearable;
        EXPECT_TRUE(won.contains(kind)) << kind;
    }
    EXPECT_GT(wearable, 30);
}

TEST(FindsTest, NobodyFindsWhatTheyHaveUnlessItIsBetter) {
    const Finds finds = *Finds::load(package);
    const Tiers tiers = *Tiers::load(package);
    engine::Random random(3);
    for (const auto& [name, trove] : finds.troves()) {
        SCOPED_TRACE(name);
        std::vector<Item> owned;
        std::map<std::string, std::size_t> best;
        while (const std::optional<Item> found = finds.draw(name, owned, random)) {
            const std::size_t rank = tiers.rank(tiers.of(*found));
            const auto [known, is_new] = best.try_emplace(found->kind, rank);
            EXPECT_TRUE(is_new || rank > known->second) << found->kind << ' ' << found->rarity;
            known->second = rank;
            owned.push_back(*found);
            ASSERT_LT(owned.size(), 100u);
        }
        EXPECT_EQ(best.size(), trove.kinds.size()) << "there was something of each kind";
    }
}

TEST_F(FightTest, ThingsAreAsGoodAsTheirCardSays) {
    Game& game = join({-20000, 0, 0}, {{"light", "lightsaber", true},  // as errands gave it from the first day on
                                       {"hoodie", "hoodie_teal", true, 1, 0, "epic"},
                                       {"boots", "verdant_boots", true},
                                       {"scarf", "scarf_gold", true},
                                       {"hair", "hair_bob_black", true}});
    const std::tuple<const char*, const char*, Json> cases[] = {{"lightsaber", "rare", {{"attackPower", 30}}},
                                                                {"hoodie_teal", "epic", {{"defence", 6}}},
                                                                {"verdant_boots", "", {{"defence", 3}}},
                                                                {"scarf_gold", "epic", nullptr},
                                                                {"hair_bob_black", "", nullptr}};
    const Json items = ask(game, "/api/inventory", {{"action", "list"}}).body["items"];
    for (const auto& [kind, rarity, stats] : cases) {
        const auto item = std::ranges::find_if(items, [&](const Json& each) { return each["kind"] == kind; });
        ASSERT_NE(item, items.end()) << kind;
        EXPECT_EQ(engine::text_or(*item, "rarity"), rarity) << kind;
        EXPECT_EQ(item->value("stats", Json()), stats) << kind;
    }
}

}  // namespace
}  // namespace local_world
