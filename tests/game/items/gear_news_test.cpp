#include "game/items/gear_news.h"

#include "game/ui/interface.h"
#include "tests/support/feature_test.h"

namespace game {
namespace {

struct GearNewsTest : FeatureTest {
    GearNewsTest() { toasts.lay_out(HudSpace::of(game.services().display, interface->theme)); }
    // What the player reads once the bag holds this.
    std::string told(const char* items, const char* gifts = "") {
        toasts.update(60);
        toasts.update(60);
        news.take(*Inventory::read(*engine::parse_json(fmt::format(R"({{"items":[{}],"gifts":[{}]}})", items, gifts))));
        game.player.frame();
        return game.player.screen_text();
    }

    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    const ItemCatalog catalog = *ItemCatalog::load(package);
    const CardPolicy policy = *CardPolicy::load(package);
    Toasts toasts{game.services().ui, interface->theme};
    GearNews news{catalog, policy, toasts, user_files};
};

TEST_F(GearNewsTest, TellsOfEachKindOnceAndOfBetterOnes) {
    using testing::HasSubstr, testing::Not;
    const auto nothing = Not(HasSubstr("New in your bag"));
    const char* const blade = R"({"id":"1","kind":"tamrik","rarity":"common"})";
    EXPECT_THAT(told(blade), nothing) << "that is how one came";
    EXPECT_THAT(told(R"({"id":"1","kind":"tamrik","rarity":"common"},{"id":"2","kind":"hp_potion"})"), nothing);
    EXPECT_THAT(told(R"({"id":"3","kind":"tamrik","rarity":"rare"})"),
                HasSubstr("New in your bag: Pump Tamrik · Rare"));
    EXPECT_THAT(told(R"({"id":"4","kind":"tamrik","rarity":"uncommon"})"), nothing);
    EXPECT_THAT(told(""), nothing);
    EXPECT_THAT(told(blade), nothing) << "dropped and picked up again";
    EXPECT_THAT(told(R"({"id":"5","kind":"metal_helmet","rarity":"common"},
                        {"id":"6","kind":"lightsaber","rarity":"epic"},
                        {"id":"7","kind":"verdant_boots","rarity":"rare"})"),
                HasSubstr("New in your bag: Night Light · Epic, and 2 more"));
}

TEST_F(GearNewsTest, TellsOfEachGiftOnce) {
    using testing::HasSubstr, testing::Not;
    const char* const bag = R"({"id":"1","kind":"tamrik","rarity":"rare"},{"id":"2","kind":"hp_potion"})";
    const char* const potions = R"({"id":"a","kind":"hp_potion"})";
    EXPECT_THAT(told(bag, potions), HasSubstr("New in your bag: Health potion")) << "given while one was away";
    EXPECT_THAT(told(bag, potions), Not(HasSubstr("New in your bag")));
    toasts.update(60);
    GearNews(catalog, policy, toasts, user_files)
        .take(*Inventory::read(*engine::parse_json(fmt::format(R"({{"items":[{}],"gifts":[{}]}})", bag, potions))));
    game.player.frame();
    EXPECT_FALSE(game.player.sees("New in your bag")) << "back from elsewhere";
    EXPECT_THAT(told(bag, R"({"id":"a","kind":"hp_potion"},{"id":"b","kind":"tamrik"})"),
                HasSubstr("New in your bag: Pump Tamrik · Rare"))
        << "one more of the same";
    EXPECT_THAT(told(R"({"id":"3","kind":"cap_pink"})", R"({"id":"c","kind":"cap_pink"})"),
                HasSubstr("New in your bag: Pink cap · Common"));
    EXPECT_THAT(told(bag, R"({"id":"d","kind":"mana_potion"})"), Not(HasSubstr("New in your bag"))) << "drunk already";
}

}  // namespace
}  // namespace game
