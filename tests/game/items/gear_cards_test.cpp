#include "game/items/gear_cards.h"

#include <gmock/gmock.h>

namespace game {
namespace {

using engine::Json;
using testing::ElementsAre;

struct GearCardsTest : testing::Test {
    engine::Result<void> receive(const char* items, const char* mount = "{}") {
        const Json reply = *engine::parse_json(fmt::format(R"({{"items":{},"mount":{}}})", items, mount));
        return cards.receive(Inventory::read(reply));
    }
    std::vector<std::string> shown() const {
        std::vector<std::string> list;
        for (const CardStack& stack : cards.stacks()) list.push_back(fmt::format("{}×{}", stack.item->id, stack.count));
        return list;
    }

    engine::FolderPackage package{{BAKED_DATA, "data"}};
    ItemCatalog catalog = *ItemCatalog::load(package);
    CardPolicy policy = *CardPolicy::load(package);
    GearCards cards{catalog, policy};
};

TEST_F(GearCardsTest, EqualItemsLieOnOneStack) {
    ASSERT_TRUE(receive(R"([
        {"id":"a","kind":"hp_potion","quantity":2,"createdAt":5},
        {"id":"b","kind":"hp_potion","createdAt":9,"rarity":null},
        {"id":"c","kind":"hp_potion","tokenMint":null},
        {"id":"d","kind":"hp_potion","glows":true},
        {"id":"e","kind":"tamrik","stats":{"reach":2,"attackPower":15}},
        {"id":"f","kind":"tamrik","stats":{"attackPower":15,"reach":2}},
        {"id":"g","kind":"tamrik","stats":{"attackPower":15,"reach":2},"equipped":true}])"));
    EXPECT_THAT(shown(), ElementsAre("c×1", "d×1", "a×3", "g×1", "e×2"));
    EXPECT_EQ(cards.bag().size(), 4u);
    EXPECT_EQ(cards.worn_in("weapon").size(), 1u);
    EXPECT_FALSE(cards.disposable(*cards.find("c"))) << "a token, whatever it says";
    EXPECT_FALSE(cards.disposable(*cards.find("g")));
    EXPECT_TRUE(cards.disposable(*cards.find("a")));
}

TEST_F(GearCardsTest, WhoCantPartWithACardReadsWhy) {
    constexpr char secured[] = "Remove equipped gear first. Tokenized or bound cards require their own secure actions.";
    ASSERT_TRUE(receive(R"([
        {"id":"free","kind":"tamrik"},
        {"id":"worn","kind":"tamrik","equipped":true},
        {"id":"token","kind":"tamrik","tokenMint":"m","bound":true},
        {"id":"bound","kind":"tamrik","bound":true},
        {"id":"worn and bound","kind":"tamrik","bound":true,"equipped":true}])"));
    for (const auto& [id, text] : std::vector<std::pair<const char*, const char*>>{
             {"free", "Drop: anyone can collect after it lands. Destroy: permanently removes one card."},
             {"worn", secured},
             {"token", secured},
             {"bound", "This one stays with you."},
             {"worn and bound", "This one stays with you."}})
        EXPECT_EQ(cards.parting_text(*cards.find(id)), text) << id;
}

TEST_F(GearCardsTest, ABadReplyLeavesTheLastCards) {
    ASSERT_TRUE(receive(R"([{"id":"a","kind":"tamrik"}])"));
    for (const auto& [items, problem] : std::vector<std::pair<const char*, const char*>>{
             {R"([{"id":"a","kind":"tamrik"},{"id":"a","kind":"tamrik"}])", "Invalid owned item identity"},
             {R"([{"id":"b"}])", "Invalid owned item identity"},
             {R"([{"id":"b","kind":"tamrik","quantity":1.5}])", "Invalid item quantity"},
             {R"([{"id":"b","kind":"tamrik","quantity":0}])", "Invalid item quantity"}})
        EXPECT_EQ(receive(items).error(), problem) << items;
    EXPECT_EQ(cards.receive(nullptr).error(), "Inventory response unavailable");
    EXPECT_THAT(shown(), ElementsAre("a×1"));
}

TEST_F(GearCardsTest, CardsSayWhatIsTrue) {
    ASSERT_TRUE(receive(R"([
        {"id":"a","kind":"metal_cuirass","rarity":"EPIC","stats":{"defence":5,"madeBy":"Moss"},"upgradeLevel":2,
         "upgradeOptions":[{"label":"Warm lining"},{"id":"grip"},7]},
        {"id":"b","kind":"hp_potion","rarity":"shiny"},
        {"id":"c","kind":"pixel_blaster"}])"));
    const OwnedItem &plate = *cards.find("a"), &potion = *cards.find("b"), &blaster = *cards.find("c");
    EXPECT_EQ(cards.stats_text(plate), "Defence: 5 · Made By: Moss · Upgrade +2");
    EXPECT_EQ(cards.upgrade_text(plate), "Upgrades: Warm lining, grip");
    EXPECT_EQ(cards.rarity(plate).label, "Epic");
    EXPECT_EQ(cards.stats_text(potion), "Potion · Gives back 45% health");
    EXPECT_EQ(cards.rarity(potion).label, "Common");
    EXPECT_EQ(cards.rarity(blaster).label, "Rare") << "as its kind is";
    EXPECT_EQ(cards.stats_text(blaster), "Base DMG 7 · Reach 9m");
}

TEST_F(GearCardsTest, OnlyWhatACardOffersIsAsked) {
    ASSERT_TRUE(receive(R"([{"id":"w","kind":"white_levitation_wings","equipped":true},{"id":"p","kind":"hp_potion"}])",
                        R"({"equippedKind":"white_levitation_wings","active":true})"));
    EXPECT_THAT(catalog.actions(*cards.find("w"), cards.inventory().mount),
                ElementsAre(ItemAction{"unequip", "Unequip"}, ItemAction{"drop", "Drop"},
                            ItemAction{"toggle_mount", "Dismount"}));
    EXPECT_EQ(cards.request("w", "toggle_mount", "me"), Json({{"action", "toggle_mount"}}));
    EXPECT_EQ(cards.request("p", "consume", "me"), Json({{"action", "consume"}, {"itemId", "p"}, {"actorId", "me"}}));
    EXPECT_EQ(cards.request("p", "equip", "me"), std::nullopt);
    EXPECT_EQ(cards.request("gone", "consume", "me"), std::nullopt);
}

}  // namespace
}  // namespace game
