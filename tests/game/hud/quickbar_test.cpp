#include "game/hud/quickbar.h"

#include "tests/support/feature_test.h"

namespace game {
namespace {

struct QuickbarTest : FeatureTest {
    QuickbarTest() {
        heard.push_back(connection->snapshot.connect([this](const Tables& tables) { combat.read(tables); }));
        enter();
        open();
    }
    void open() {
        quickbar.emplace(Foreground{game.services(), *interface, toasts, prompt}, *QuickbarPolicy::load(package), items,
                         keys, *connection, combat,
                         Quickbar::Uses{.open_bag = [] {},
                                        .put_away = [this] { writes = false; },
                                        .occupied = [this] { return writes; },
                                        .indoors = [this] { return indoors; }});
        const HudSpace space = HudSpace::of(game.services().display, interface->theme);
        quickbar->lay_out(space);
        toasts.lay_out(space);
        quickbar->take(
            Inventory::read(*engine::parse_json(R"({"items":[{"id":"p1","kind":"hp_potion","quantity":2}]})")));
        game.player.frame();
    }
    void click(const char* name) {
        game.player.click(name);
        for (int i = 0; i < 4; ++i) game.player.frame();
    }
    bool shows(const char* name) { return game.services().ui.find(name) != nullptr; }

    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    const ItemParts items{.catalog = *ItemCatalog::load(package), .cards = *CardPolicy::load(package)};
    KeyBindings keys{*KeyBindings::Definition::load(package), user_files};
    WorldClock world_clock{clock};
    CombatController combat{*connection, world_clock, *CombatRules::load(package), [] {}};
    Toasts toasts{game.services().ui, interface->theme};
    Prompt prompt{game.services().ui, interface->theme};
    std::optional<Quickbar> quickbar;
    bool indoors = false, writes = false;
};

TEST_F(QuickbarTest, DrinksUntilNoneIsLeft) {
    replies["/api/inventory"] = ok(R"({"consumedItemId":"p1","resources":{"health":80,"mana":3}})");
    click("Health potion");
    EXPECT_EQ(http.calls.back().request.body,
              R"({"action":"consume","actorId":")" + actor + R"(","itemId":"p1","quick":true})");
    EXPECT_TRUE(game.player.sees("Used Health potion"));
    EXPECT_EQ(combat.own().health, 80);
    EXPECT_EQ(combat.own().max_mana, 5) << "what the answer leaves out stays";

    replies["/api/inventory"] = refused(409, R"({"error":"You're fine."})");
    click("Health potion");
    EXPECT_TRUE(game.player.sees("You're fine.")) << "and it is still there";
    replies["/api/inventory"] = ok(R"({"consumedItemId":"p1"})");
    click("Health potion");
    const std::size_t asked = http.calls.size();
    click("Health potion");
    EXPECT_EQ(http.calls.size(), asked);
    EXPECT_TRUE(game.player.sees("No consumables yet. Find potions in slime drops."));
}

TEST_F(QuickbarTest, SaysNothingWhereNobodyKnowsWhetherItWasDrunk) {
    click("Health potion");
    line().state = engine::WebSocket::State::closed;
    frame();
    http.calls.back().reply.resolve(ok(R"({"consumedItemId":"p1"})"));
    game.player.frame();
    EXPECT_FALSE(game.player.sees("Request cancelled")) << "the next list tells";
}

TEST_F(QuickbarTest, KeepsWhatLiesThereAndSaysWhenItCannot) {
    EXPECT_FALSE(quickbar->assign(0, "tamrik"));
    EXPECT_TRUE(quickbar->assign(1, "hp_potion"));
    user_files.full = true;
    EXPECT_EQ(quickbar->assign(0, ""), "Slot 1 updated, but only until you leave: saving failed");
    game.player.frame();
    EXPECT_TRUE(shows("Potion 1"));
    open();
    EXPECT_FALSE(shows("Potion 1"));
    EXPECT_FALSE(shows("Mana potion"));
}

TEST_F(QuickbarTest, NamesTheKeysThatOpenItNow) {
    const auto hint = [this] { return game.services().ui.find("Inventory")->tooltip(); };
    EXPECT_EQ(hint(), "Inventory [I]");
    ASSERT_TRUE(keys.assign(Action::jump, engine::Key::i));
    EXPECT_EQ(hint(), "Inventory");
}

TEST_F(QuickbarTest, NobodyRidesIndoors) {
    const auto mount = [&] { quickbar->press(Action::mount); };
    indoors = true;
    const std::size_t asked = http.calls.size();
    mount();
    EXPECT_EQ(http.calls.size(), asked);
    game.player.frame();
    EXPECT_TRUE(game.player.sees("Mounts cannot be used indoors"));
    quickbar->take(Inventory::read(*engine::parse_json(R"({"items":[],"mount":{"active":true}})")));
    mount();
    EXPECT_EQ(http.calls.size(), asked + 1) << "but whoever does can get off";
}

TEST_F(QuickbarTest, WhoeverWritesCanStillRide) {
    writes = true;
    const std::size_t asked = http.calls.size();
    click("Health potion");
    EXPECT_EQ(http.calls.size(), asked) << "nobody drinks by a slip of the thumb";
    click("Mount / dismount");
    EXPECT_FALSE(writes);
    EXPECT_EQ(http.calls.size(), asked + 1);
}

TEST_F(QuickbarTest, WhoeverWantsToRideIsToldOfTheMountInTheBag) {
    const auto has_wings = [&](bool equipped) {
        quickbar->take(
            Inventory::read({{"items", {{{"id", "w"}, {"kind", "white_levitation_wings"}, {"equipped", equipped}}}}}));
        const std::size_t asked = http.calls.size();
        quickbar->press(Action::mount);
        game.player.frame();
        return http.calls.size() == asked;
    };
    EXPECT_TRUE(has_wings(false));
    EXPECT_TRUE(game.player.sees("Equip the White wings in your bag first"));
    EXPECT_FALSE(has_wings(true));
}

}  // namespace
}  // namespace game
