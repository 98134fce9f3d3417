#include "game/items/bag_dialog.h"
#include "tests/support/feature_test.h"
#include "tests/support/wardrobe.h"

namespace game {
namespace {

constexpr char full[] = R"({"items":[{"id":"p1","kind":"hp_potion","quantity":2},
                                     {"id":"t1","kind":"tamrik","equipped":true},
                                     {"id":"t2","kind":"tamrik","rarity":"rare"}]})";

struct BagTest : FeatureTest {
    BagTest() {
        replies["/api/inventory"] = ok(full);
        replies["/api/character-name"] = ok(R"({"name":"Wren","registered":true})");
        enter();
        bag.open();
        wait();
    }
    void wait() { game.player.wait(0.1); }
    void click(const char* name) {
        game.player.click(name);
        wait();
    }
    bool sees(const char* text) { return game.player.sees(text); }
    static ItemParts read(const engine::Package& package) {
        engine::Documents documents(package);
        return ItemParts::read(documents, wardrobe()->view_sha256());
    }

    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    const ItemParts items = read(package);
    BagDialog bag{game.services(), *interface, *connection, items, wardrobe()};
};

TEST_F(BagTest, ADropThatFailedIsLookedUp) {
    struct Case {
        const char *now, *said;
    };
    for (const Case& c : {Case{full, "Out for lunch"},
                          {R"({"items":[{"id":"p1","kind":"hp_potion"}]})", "Health potion is dropped all the same."},
                          {R"({"items":[]})", "Health potion is dropped all the same."}}) {
        replies["/api/inventory"] = ok(full);
        click("Refresh");
        click("Health potion");
        replies["/api/item-disposition"] = refused(503, R"({"error":"Out for lunch"})");
        replies["/api/inventory"] = ok(c.now);
        click("Drop 1");
        EXPECT_TRUE(sees(c.said)) << c.now << game.player.screen_text();
        EXPECT_EQ(sees("Out for lunch"), c.now == full) << "or one would drop another";
        game.player.tap(engine::Key::escape);
        wait();
        if (!sees("INVENTORY")) bag.open(), wait();
    }
}

TEST_F(BagTest, WhatIsOpenedWhileTheLineIsAwayFillsOnceItIsBack) {
    replies["/api/inventory"] = replies["/api/character-name"] = engine::HttpReply{};
    line().state = engine::WebSocket::State::closed;
    frame();
    bag.open();
    wait();
    replies["/api/inventory"] = ok(R"({"items":[{"id":"t2","kind":"tamrik"}]})");
    replies["/api/character-name"] = ok(R"({"name":"Robin","registered":true})");
    for (int i = 0; i < 200 && sockets.lines.size() < 2; ++i) frame();
    enter();
    wait();
    EXPECT_TRUE(game.services().ui.find("Pump Tamrik"));
    EXPECT_FALSE(game.services().ui.find("Health potion"));
    EXPECT_TRUE(sees("Robin"));
}

TEST_F(BagTest, ACardThatIsClosedBeforeTheAnswerGoesAllTheSame) {
    click("Health potion");
    click("Drop 1");
    game.player.tap(engine::Key::escape);
    ASSERT_TRUE(http.calls.back().request.url.ends_with("/api/item-disposition"));
    replies["/api/inventory"] = ok(R"({"items":[{"id":"t2","kind":"tamrik"}]})");
    http.calls.back().reply.resolve(ok("{}"));
    wait();
    EXPECT_TRUE(sees("INVENTORY"));
    EXPECT_FALSE(game.services().ui.find("Health potion"));
}

TEST_F(BagTest, KeepsItsCardsWhenAnAnswerMakesNoSense) {
    replies["/api/inventory"] = ok(R"({"items":[{"id":"x","kind":"tamrik"},{"id":"x","kind":"tamrik"}]})");
    click("Refresh");
    EXPECT_TRUE(sees("Invalid owned item identity"));
    EXPECT_TRUE(game.services().ui.find("Health potion"));
    replies["/api/inventory"] = refused(503, R"({"error":"Out for lunch"})");
    click("Refresh");
    EXPECT_TRUE(sees("Out for lunch"));
    EXPECT_TRUE(game.services().ui.find("Health potion"));
}

TEST_F(BagTest, AFreeSlotShowsWhatFitsThere) {
    click("Head");
    EXPECT_TRUE(sees("Choose head · Your inventory is empty."));
    click("Show all bag items");
    EXPECT_TRUE(game.services().ui.find("Pump Tamrik"));
    EXPECT_EQ(game.services().ui.find("Weapon")->tooltip(), "Weapon: Pump Tamrik");
    click("Weapon");
    EXPECT_TRUE(sees("Common · Equipped"));
    EXPECT_FALSE(game.services().ui.find("Drop 1")->enabled());
}

TEST_F(BagTest, WhatWasChosenForAFreeSlotIsSeenThere) {
    game.services().display.set_base_size({390, 720});
    game.player.set_screen({.width = 390, .height = 844});
    replies["/api/inventory"] =
        ok(R"({"items":[{"id":"w","kind":"white_levitation_wings"},{"id":"p","kind":"hp_potion"}]})");
    click("Bag");
    click("Refresh");
    click("Character");
    click("Mount");
    EXPECT_FALSE(game.services().ui.find("Mount"));
    click("White wings");
    replies["/api/inventory"] =
        ok(R"({"items":[{"id":"w","kind":"white_levitation_wings","equipped":true},{"id":"p","kind":"hp_potion"}]})");
    click("Equip");
    EXPECT_EQ(game.services().ui.find("Mount")->tooltip(), "Mount: White wings");
}

TEST_F(BagTest, HoldsPotionsAloneWhereNothingElseIsWanted) {
    bag.open(BagDialog::Contents::potions);
    wait();
    EXPECT_TRUE(sees("POTIONS"));
    EXPECT_TRUE(sees("1 slot · 2 cards · 1/1"));
    EXPECT_FALSE(game.services().ui.find("Pump Tamrik"));
    EXPECT_FALSE(sees("EQUIPPED"));
    replies["/api/inventory"] = ok(R"({"items":[{"id":"t2","kind":"tamrik"}]})");
    click("Refresh");
    EXPECT_TRUE(sees("No potions yet. Find them in slime drops."));
    bag.open();
    wait();
    EXPECT_TRUE(sees("INVENTORY"));
    EXPECT_TRUE(game.services().ui.find("Pump Tamrik"));
}

TEST_F(BagTest, FitsWhateverBecomesOfTheWindow) {
    for (const engine::Screen& screen :
         {engine::Screen{.width = 390, .height = 844}, engine::Screen{.width = 640, .height = 480},
          engine::Screen{.width = 1280, .height = 720},
          engine::Screen{.width = 1080, .height = 2400, .dots_per_inch = 440, .touch = true}}) {
        const bool upright = screen.height > screen.width;
        game.services().display.set_base_size(upright ? engine::Vec2{390, 720} : engine::Vec2{960, 720});
        game.player.set_screen(screen);
        wait();
        const engine::Rect all = game.services().ui.top_window()->global_rect();
        for (const char* name : {"Save", "Head", "Weapon", "Mount"}) {
            const engine::Rect here = game.services().ui.find(name)->global_rect();
            EXPECT_TRUE(here.x >= all.x && here.right() <= all.right() && here.y >= all.y &&
                        here.bottom() <= all.bottom())
                << name << " at " << screen.width;
        }
    }
}

}  // namespace
}  // namespace game
