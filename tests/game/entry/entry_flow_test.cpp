// The overlay above a connection whose world is played by the test.
#include "game/entry/entry_flow.h"

#include "game/view/draw_order.h"
#include "tests/support/headless_game.h"
#include "tests/support/scripted_world.h"

namespace game {
namespace {

using engine::WebSocket;

struct EntryFlowTest : ScriptedWorld, EnteredWorld {
    WorldConnection& connection() override { return *ScriptedWorld::connection; }
    bool did_spawn() const override { return spawned; }
    void rest_movement() override { ++rests; }

    void pass(int frames = 1) {
        for (; frames > 0; --frames) frame(), game.player.frame();
    }
    void reach_world() {
        flow.begin();
        flow.bind_world(*this);
        enter();
        pass();
    }
    bool sees(std::string_view text) { return game.player.sees(text); }

    test::HeadlessScreen game{*this};
    int starts = 0, rests = 0;
    bool spawned = true;
    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    EntryFlow flow{game.services(), *interface, [this](EntryFlow::Opening) { ++starts; }};
};

TEST_F(EntryFlowTest, ItsBarOnlyMovesForward) {
    flow.step(50, "Not yet");
    EXPECT_FALSE(sees("Not yet"));
    flow.begin();
    EXPECT_TRUE(sees("Preparing your adventure…"));
    const std::pair<double, double> steps[] = {{60, 60}, {86, 86}, {80, 86}, {150, 99}};
    for (const auto& [value, shown] : steps) {
        flow.step(value, std::to_string(value));
        EXPECT_EQ(flow.percent(), shown);
        EXPECT_TRUE(sees(std::to_string(value)));
    }
    flow.begin();
    EXPECT_EQ(flow.percent(), 5);
}

TEST_F(EntryFlowTest, LeavesWhenTheCharacterStands) {
    spawned = false;
    reach_world();
    EXPECT_TRUE(flow.active());
    EXPECT_TRUE(sees("Joining the world…"));
    auto& picture = game.services().ui.add<engine::Layer>(layer::start);
    picture.add<engine::Label>("The last picture");
    flow.keep(picture);
    pass();
    EXPECT_TRUE(sees("The last picture"));
    spawned = true;
    say("TransactionUpdate", change("world_players", own_player(1), own_player(0)));
    pass();
    EXPECT_FALSE(flow.active());
    EXPECT_FALSE(sees("ENTERING BRACKENFOLD"));
    EXPECT_FALSE(sees("The last picture"));
}

TEST_F(EntryFlowTest, KeepsTheWorldInSightWhileTheConnectionRecovers) {
    reach_world();
    rests = 0;
    line().state = WebSocket::State::closed;
    pass(2);
    EXPECT_TRUE(sees("Connection interrupted · reconnecting…"));
    EXPECT_FALSE(flow.active());
    EXPECT_GT(rests, 0);

    for (int i = 0; i < 200 && sockets.lines.size() < 2; ++i) pass();
    ASSERT_EQ(sockets.lines.size(), 2u);
    game.services().ui.add<engine::Window>("Bag").show();
    connection().stop_world("The world is closed for tonight");
    pass();
    EXPECT_FALSE(game.services().ui.top_window()) << "it would hide why";
    EXPECT_TRUE(flow.failed());
    EXPECT_TRUE(sees("The world is closed for tonight"));
    game.player.click("Back to sign in");
    EXPECT_EQ(starts, 1);
    EXPECT_FALSE(flow.active());
}

TEST_F(EntryFlowTest, BackFromAnotherWindowTheWayInBeginsAnew) {
    reach_world();
    line().state = WebSocket::State::closed;
    line().close_code = 4001;
    pass(2);
    EXPECT_TRUE(sees("Already here. Close the other window"));
    game.player.click("Retry connection");
    EXPECT_TRUE(sees("Connecting to the shared world…")) << game.player.screen_text();
    EXPECT_FALSE(sees("Retry connection")) << "it does";
    enter();
    pass();
    EXPECT_FALSE(flow.active());
}

TEST_F(EntryFlowTest, KeepsSilentAboutAnInterruptionOfOurOwn) {
    reach_world();
    log.clear();
    connection().reenter_world("Character name updated");
    pass(5);
    EXPECT_EQ(sockets.lines.size(), 2u) << "back at once";
    EXPECT_FALSE(sees("Connection interrupted"));
    EXPECT_THAT(log, testing::Not(testing::Contains("Reconnecting…")));

    line().state = WebSocket::State::closed;
    pass(2);
    EXPECT_TRUE(sees("Connection interrupted · reconnecting…")) << "this one isn't";
}

TEST_F(EntryFlowTest, OffersWaysOnWhenNothingHappens) {
    flow.begin();
    game.player.wait(34);
    EXPECT_FALSE(flow.failed());
    game.player.wait(2);
    flow.step(40, "Loading your world…");  // that still goes on
    EXPECT_TRUE(sees("The world is taking too long to respond. Please retry."));
    game.player.click("Retry connection");  // there is no connection yet
    EXPECT_EQ(starts, 1);

    flow.begin();
    flow.bind_world(*this);
    game.player.wait(36);
    game.player.click("Retry connection");
    EXPECT_TRUE(sees("Connecting to the shared world…"));
    EXPECT_FALSE(flow.failed());
    EXPECT_TRUE(connection().active());
}

TEST_F(EntryFlowTest, OffersOnlyTheSignInWhenTheSessionIsOver) {
    replies["/api/session"] = refused(401);
    flow.begin();
    flow.bind_world(*this);
    connection().connect_world();
    pass(4);
    EXPECT_TRUE(sees("Session expired · sign in again")) << game.player.screen_text();
    EXPECT_TRUE(sees("Back to sign in"));
    EXPECT_FALSE(sees("Retry connection"));
}

}  // namespace
}  // namespace game
