// Who is asked before their character is lost, in a world that the test plays.
#include "game/entry/farewell.h"

#include "tests/support/headless_game.h"
#include "tests/support/scripted_world.h"

namespace game {
namespace {

struct FarewellTest : ScriptedWorld {
    void come_as(std::string session) {
        replies["/api/session"] = replies["/api/account"] = ok(std::move(session));
        make({});
        farewell.follow(*connection);
        enter();
    }
    engine::Task<> go(std::string where) {
        const bool agreed = co_await farewell.agrees(where);
        if (agreed) gone.push_back(where);
    }
    void want(const char* where) {
        tasks.start(go(where));
        game.player.frame();
    }

    static constexpr char guest[] = R"({"id":"u7","role":"guest","registered":false,"saveMode":"browser"})";
    static constexpr char question[] = "Ada is a guest. Without an email address this character can't come back.";
    test::HeadlessScreen game{*this};
    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    int left = 0;
    std::vector<std::string> gone;
    Farewell farewell{game.services(), *interface, [this] { ++left; }};
    engine::Tasks tasks;
};

TEST_F(FarewellTest, AGuestIsAskedByNameAndMayStay) {
    want("Close");
    EXPECT_THAT(gone, testing::ElementsAre("Close")) << "nobody has been in the world";
    come_as(guest);
    for (const char* answer : {"Cancel", "Log out all the same"}) {
        want("Log out");
        EXPECT_TRUE(game.player.sees(question)) << game.player.screen_text();
        EXPECT_EQ(gone.size(), 1u);
        game.player.click(answer);
        game.player.frame();
        EXPECT_FALSE(game.player.sees(question));
    }
    EXPECT_THAT(gone, testing::ElementsAre("Close", "Log out"));

    want("Log out");
    game.player.click("Keep Ada");
    game.player.frame();
    EXPECT_EQ(gone.size(), 2u);
    EXPECT_EQ(left, 1) << "to the sign-in";
    EXPECT_TRUE(farewell.keeps_guest());
    EXPECT_FALSE(farewell.keeps_guest()) << "only this once";
}

TEST_F(FarewellTest, WhoeverAsksForTheSameAgainMeansIt) {
    come_as(guest);
    want("Log out");
    want("Close");
    EXPECT_TRUE(game.player.sees("Close all the same"));
    want("Close");
    EXPECT_THAT(gone, testing::ElementsAre("Close"));
    EXPECT_FALSE(game.player.sees(question));
}

TEST_F(FarewellTest, AGameMasterWithoutAnAddressIsAskedToo) {
    come_as(R"({"id":"u7","role":"game_master","registered":false,"saveMode":"browser"})");
    EXPECT_EQ(farewell.guest(), "Ada");
}

TEST_F(FarewellTest, NobodyIsAskedWhoCanComeBackOrIsGone) {
    const char* others[] = {
        R"({"id":"u7","role":"player","registered":true,"saveMode":"account"})",
        R"({"id":"u7","role":"player","registered":false,"saveMode":"account"})",  // by a wallet
        R"({"id":"u8","role":"guest","registered":false,"saveMode":"browser"})",
    };
    for (const char* session : others) {
        come_as(guest);
        EXPECT_EQ(farewell.guest(), "Ada");
        replies["/api/session"] = ok(session);
        make({});
        farewell.follow(*connection);
        tasks.start(
            [](WorldConnection& restored) -> engine::Task<> { co_await restored.api("/api/session"); }(*connection));
        frame(0.02, 4);
        EXPECT_EQ(farewell.guest(), "") << session;
    }
}

}  // namespace
}  // namespace game
