#include "tests/support/hex_fixture.h"
#include "tests/support/scripted_world.h"

namespace game {
namespace {

using engine::Json;
using engine::WebSocket;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

using ConnectionTest = ScriptedWorld;

TEST_F(ConnectionTest, EntersTheWorldInOrder) {
    enter();
    EXPECT_EQ(line().options.url, "wss://world.test/v1/database/the%20town/subscribe?compression=None");
    EXPECT_THAT(line().options.protocols, ElementsAre("v2.bsatn.spacetimedb"));
    EXPECT_THAT(log, ElementsAre("Connecting to shared world…", "completed join_android_room_v1 true",
                                 "Connected · shared web + Android world", "admitted", "snapshot",
                                 "Connected · Android starting room"));
    EXPECT_EQ(connection->actor_id(), actor);
    std::vector<std::string> asked;
    for (const auto& call : http.calls) asked.push_back(call.request.url.substr(17));
    EXPECT_THAT(asked, ElementsAre("/api/session", "/api/multiplayer-config", "/api/model-rig", "/api/minigames/status",
                                   "/api/world-ticket", "/api/account"));
    frame();
    EXPECT_EQ(http.calls.back().request.url, "https://game.test/api/session/renew")
        << "the first renewal is due at once";
}

TEST_F(ConnectionTest, FailuresOfTheServicesSayWhyAndWhetherItTriesAgain) {
    const engine::HttpReply unreachable;
    const struct {
        const char* path;
        engine::HttpReply reply;
        const char* status;
        bool comes_back;
    } cases[] = {
        {"/api/session", refused(401), "Session expired · sign in again", false},
        {"/api/session", refused(403, R"({"error":"Not welcome"})"), "Not welcome", false},
        {"/api/multiplayer-config", refused(404), "Service unavailable", false},
        {"/api/multiplayer-config", refused(503, "<html>"), "Reconnecting…", true},
        {"/api/multiplayer-config", unreachable, "Reconnecting…", true},
        {"/api/multiplayer-config", ok(R"({"uri":"http://world.test"})"), "Secure world endpoint required", false},
        {"/api/minigames/status", refused(429), "Reconnecting…", true},
        {"/api/world-ticket", refused(403, R"({"error":"Full"})"), "Full", false},
        {"/api/world-ticket", ok("{}"), "Admission failed: That took too long. Try again", false},
        {"/api/world-ticket", ok(R"({"ticket":7})"), "Admission failed: That took too long. Try again", false},
    };
    for (const auto& row : cases) {
        make({});
        log.clear();
        const engine::HttpReply usual = std::exchange(replies[row.path], row.reply);
        sockets.lines.clear();
        connection->connect_world();
        frame(0.02, 3);
        if (!sockets.lines.empty()) {
            line().state = WebSocket::State::open;
            line().deliver(hex_fixture("initial_connection.hex"));
            frame(0.02, 4);
        }
        EXPECT_EQ(log.back(), row.status) << row.path;
        EXPECT_EQ(connection->recovery_pending(), row.comes_back) << row.path << " " << row.status;
        replies[row.path] = usual;
    }
}

TEST_F(ConnectionTest, FailuresOfTheWorldSayWhyAndWhetherItTriesAgain) {
    const auto refused_join = [this](const char* kind, Json value) { result(kind, value); };
    const struct {
        const char* what;
        std::function<void()> happens;
        const char* status;
        bool comes_back;
    } cases[] = {
        {"closed", [&] { line().state = WebSocket::State::closed; }, "Reconnecting…", true},
        {"taken over",
         [&] {
             line().state = WebSocket::State::closed;
             line().close_code = 4001;
         },
         "Already here. Close the other window", false},
        {"one byte", [&] { line().deliver(engine::Bytes{0}); }, "Unsupported server compression", false},
        {"compressed",
         [&] {
             line().deliver(engine::Bytes{1, 4});
         },
         "Unsupported server compression", false},
        {"half a message",
         [&] {
             line().deliver(engine::Bytes{0, 3, 1, 0});
         },
         "Protocol error: Truncated number", false},
        {"refused",
         [&] {
             refused_join("Err", Json::binary({4, 0, 0, 0, 'F', 'u', 'l', 'l'}));
         },
         "Admission failed: Full", false},
        {"malformed error",
         [&] {
             refused_join("Err", Json::binary({4, 0}));
         },
         "Admission failed: Malformed reducer error", false},
        {"failed", [&] { refused_join("InternalError", "oops"); }, "Admission failed: oops", false},
        {"main set refused",
         [&] {
             say("SubscriptionError", {{"querySetId", {{"id", 1}}}, {"error", "No such table"}});
         },
         "No such table", false},
        {"unknown table",
         [&] {
             say("SubscribeApplied", applied(1, {{"moons", {}}}));
         },
         "Unknown table moons", false},
        {"broken rows",
         [&] {
             say("SubscribeApplied", applied(1, {{"world_guns", {1, 0, 0}}}));
         },
         "Invalid table data: Truncated number", false},
        {"broken news",
         [&] {
             say("TransactionUpdate", change("world_guns", {1, 0, 0}));
         },
         "Invalid table data: Truncated number", false},
        {"no answer", [&] { clock.advance(15.1); }, "Reconnecting…", true},
        {"never ready",
         [&] {
             result("OkEmpty");
             frame();
             say("SubscribeApplied", applied(1, {{"world_players", own_player(0)}}));  // without health and mana
             frame();
             clock.advance(25);
             http.rule = {};
         },
         "Reconnecting…", true},
    };
    for (const auto& row : cases) {
        make({});
        reach_socket();
        row.happens();
        frame();
        EXPECT_EQ(log.back() == "completed join_android_room_v1 false" ? log.end()[-2] : log.back(), row.status)
            << row.what;
        EXPECT_EQ(connection->recovery_pending(), row.comes_back) << row.what;
        EXPECT_FALSE(connection->active()) << row.what;
        EXPECT_EQ(line().state, WebSocket::State::closed) << row.what;
    }
}

TEST_F(ConnectionTest, AGreetingSaidAgainStartsNoSecondAdmission) {
    reach_socket();
    const std::size_t asked = http.calls.size();
    for (int i = 0; i < 100; ++i) line().deliver(hex_fixture("initial_connection.hex"));
    frame(0.02, 4);
    EXPECT_EQ(http.calls.size(), asked);
    EXPECT_THAT(heard_by_world(), IsEmpty());
}

TEST_F(ConnectionTest, ComesBackAfterGrowingDelaysUntilItIsInTheWorldAgain) {
    enter();
    const auto delay_until_attempt = [&] {
        const std::size_t before = sockets.lines.size();
        double waited = 0;
        for (; sockets.lines.size() == before && waited < 60; waited += 0.05) frame(0.05);
        return waited;
    };
    log.clear();
    line().state = WebSocket::State::closed;
    frame();
    EXPECT_THAT(log, ElementsAre("Reconnecting…"));
    EXPECT_EQ(connection->account_role(), "player") << "still the same person";
    for (const double delay : {1.0, 2.0, 4.0, 8.0, 15.0, 15.0}) {
        const double waited = delay_until_attempt();
        EXPECT_GE(waited, delay * 0.75) << delay;
        EXPECT_LE(waited, delay * 1.25 + 0.3) << delay;
        line().state = WebSocket::State::closed;
        frame();
    }
    connection->stop_world("Enough");
    EXPECT_EQ(delay_until_attempt() > 59, true) << "stopped for good";
    enter();
    EXPECT_FALSE(connection->recovery_pending());
    line().state = WebSocket::State::closed;
    frame();
    EXPECT_LE(delay_until_attempt(), 1.6) << "an admission starts the delays afresh";
}

// Dialogs stay open meanwhile, and their buttons can be pressed.
TEST_F(ConnectionTest, WhatCannotBeAskedNowDoesNotHoldUpTheWayBack) {
    enter();
    line().state = WebSocket::State::closed;
    frame();
    log.clear();
    for (int i = 0; i < 30 && sockets.lines.size() == 1; ++i) {
        EXPECT_EQ(connection->call_reducer("heartbeat"), -1);
        frame(0.05);
    }
    ASSERT_EQ(sockets.lines.size(), 2u) << "it took no longer than without them";
    EXPECT_EQ(connection->call_reducer("heartbeat"), -1);
    line().state = WebSocket::State::open;
    EXPECT_EQ(connection->call_reducer("heartbeat"), -1) << "one has to join first";
    EXPECT_TRUE(connection->active());
    EXPECT_THAT(heard_by_world(), IsEmpty());
    EXPECT_THAT(log, ElementsAre("Reconnecting…"));
}

TEST_F(ConnectionTest, PausesAndComesBackAtOnce) {
    enter();
    connection->notice(engine::HostNotice::paused);
    EXPECT_EQ(line().state, WebSocket::State::closed);
    frame(5, 10);
    EXPECT_EQ(sockets.lines.size(), 1u);
    connection->notice(engine::HostNotice::resumed);
    frame(0.02, 4);
    EXPECT_EQ(sockets.lines.size(), 2u);

    line().state = WebSocket::State::closed;
    frame();
    connection->notice(engine::HostNotice::focused);
    frame(0.02, 4);
    EXPECT_EQ(sockets.lines.size(), 3u) << "a look at the window cuts the delay short";
}

// In a browser another window may have signed in.
TEST_F(ConnectionTest, NobodyElseComesBackInThePlaceOfAPlayer) {
    enter();
    replies["/api/session"] = ok(R"({"id":"u2","role":"player","registered":true,"saveMode":"account"})");
    line().state = WebSocket::State::closed;
    frame(0.1, 30);
    EXPECT_EQ(log.back(), "Session expired · sign in again");
    EXPECT_EQ(sockets.lines.size(), 1u);
}

TEST_F(ConnectionTest, AMatchMayParkTheLineToTheCity) {
    enter();
    log.clear();
    connection->suspend_city_for_mode();
    connection->suspend_city_for_mode();
    frame(1, 30);
    EXPECT_THAT(log, ElementsAre("Connected · shared match"));
    EXPECT_EQ(sockets.lines.size(), 1u) << "it isn't taken for a loss";
    EXPECT_EQ(line().state, WebSocket::State::closed);
    connection->resume_city_after_mode();
    frame(0.02, 4);
    EXPECT_EQ(sockets.lines.size(), 2u);
}

TEST_F(ConnectionTest, ASceneChangeEndsTheWishToComeBackUntilTheNextConnect) {
    enter();
    connection->leave_scene();
    connection->enter_scene();
    connection->connect_world();  // in the world already: it only renews the wish
    EXPECT_EQ(sockets.lines.size(), 1u);
    line().state = WebSocket::State::closed;
    frame();
    EXPECT_TRUE(connection->recovery_pending());

    connection->leave_scene();
    connection->enter_scene();
    frame(1, 30);
    EXPECT_EQ(sockets.lines.size(), 1u);
}

TEST_F(ConnectionTest, FeaturesStandAndFallWithTheirOwnTables) {
    reach_socket();
    result("OkEmpty");
    frame();
    say("SubscribeApplied",
        applied(4, {{"world_party_v1", row("world_party_v1", {{"actorId", "a"}, {"state", "{}"}})}}));
    log.clear();
    frame();
    EXPECT_TRUE(connection->party_supported());
    EXPECT_FALSE(connection->world_ready());
    EXPECT_THAT(log, ElementsAre("snapshot"));
    say("SubscriptionError", {{"querySetId", {{"id", 3}}}, {"error", "No such table"}});
    say("SubscribeApplied", applied(1));
    frame();
    EXPECT_TRUE(connection->world_ready());
    EXPECT_FALSE(connection->king_supported());

    connection->stop_world();
    EXPECT_FALSE(connection->party_supported());
    const Table& party = connection->tables()["world_party_v1"];
    EXPECT_EQ(party.size(), 1u) << "the last picture stays";
    connection->connect_world();
    EXPECT_TRUE(party.empty());
}

TEST_F(ConnectionTest, AnEarlierBuildKnowsLessOfTheWorld) {
    make({}, {"party", "sluice", "recovery", "trips", "chat"});
    reach_socket();
    for (const auto& call : http.calls) EXPECT_FALSE(call.request.url.ends_with("/api/minigames/status"));
    result("OkEmpty");
    frame();
    const auto first = decode(line().from_client.front().content, connection->schema().client);
    EXPECT_EQ(first->content()["queryStrings"].json().back(), "SELECT * FROM player_view_preferences_v1");
    EXPECT_THAT(heard_by_world(), ElementsAre("set 1", "set 3"));
    EXPECT_EQ(connection->call_reducer("send_general_chat_v1", {{"text", std::string_view("Hi")}}), -1);
    line().state = WebSocket::State::closed;
    frame();
    EXPECT_EQ(log.back(), "Disconnected · tap Connect to retry");
}

TEST_F(ConnectionTest, CallsAreAnsweredRefusedOrForgotten) {
    enter();
    log.clear();
    EXPECT_EQ(connection->call_reducer("fly"), -1);
    EXPECT_EQ(connection->call_reducer("send_chat", {{"texts", std::string_view("?")}}), -1);
    const int call = connection->call_reducer("send_chat", {{"text", std::string_view("Hi")}});
    EXPECT_TRUE(connection->request_in_flight(call));
    heard_by_world();
    result("Err", Json::binary({3, 0, 0, 0, 'N', 'o', '!'}));
    frame();
    EXPECT_FALSE(connection->request_in_flight(call));
    result("OkEmpty");  // once more: nobody waits for it
    frame();
    EXPECT_THAT(log, ElementsAre("error Unknown command fly", "error Missing field text", "error send_chat: No!",
                                 "completed send_chat false"));

    log.clear();
    for (int i = 0; i < 128; ++i) EXPECT_GT(connection->call_reducer("heartbeat"), 0);
    EXPECT_EQ(connection->call_reducer("heartbeat"), -1);
    EXPECT_THAT(log, ElementsAre("error World connection is busy"));
    connection->stop_world();
    enter();
    line().refuses_sending = true;
    log.clear();
    EXPECT_EQ(connection->call_reducer("heartbeat"), -1) << "a call that was not sent has no id";
    EXPECT_THAT(log, ElementsAre("Reconnecting…"));
}

TEST_F(ConnectionTest, WhetherItTriesAgainDoesNotHangOnWords) {
    enter();
    connection->disconnect_world("The line is gone", Ending::closed);
    EXPECT_TRUE(connection->recovery_pending());
    connection->stop_world();
    enter();
    connection->disconnect_world("World send failed, says somebody");
    EXPECT_FALSE(connection->recovery_pending());
}

TEST_F(ConnectionTest, AnUnfinishedTripComesBeforeTheWorld) {
    const struct {
        const char *trip, *returned, *status, *pending;
    } cases[] = {
        {R"({"phase":"queued"})", "{}", "", ""},
        {R"({"phase":"complete","matchId":"m"})", "{}", "", ""},
        {R"({"phase":"away","matchId":"m","expiresAt":1000})", "{}", "", ""},
        {R"({"phase":"away","matchId":"m","expiresAt":1001})", "{}",
         "You have an active minigame. Return to the city to continue here.", "m"},
        {R"({"phase":"away","matchId":"m"})", "{}", "You have an active minigame. Return to the city to continue here.",
         "m"},
        {R"({"phase":"complete","matchId":"m"})", R"({"trip":{"phase":"complete"}})",
         "Your previous adventure is still closing. Please retry.", ""},
    };
    for (const auto& row : cases) {
        make({});
        replies["/api/minigames/status"] = ok(fmt::format(R"({{"serverTime":1000,"trip":{}}})", row.trip));
        replies["/api/minigames/return"] = ok(row.returned);
        connection->connect_world();
        frame(0.02, 3);
        line().state = WebSocket::State::open;
        line().deliver(hex_fixture("initial_connection.hex"));
        frame(0.02, 5);
        if (*row.status) {
            EXPECT_EQ(log.back(), row.status) << row.trip;
            EXPECT_FALSE(connection->recovery_pending());
        } else {
            EXPECT_THAT(heard_by_world(), ElementsAre("join_android_room_v1")) << row.trip;
        }
        EXPECT_EQ(connection->pending_trip(), row.pending) << row.trip;
    }

    replies["/api/minigames/status"] = ok(R"({"serverTime":1000,"trip":{"phase":"away","matchId":"m"}})");
    replies["/api/world-ticket"] = refused(403, R"({"error":"In a match"})");  // which mustn't hide the way back
    make({});
    connection->connect_world();
    frame(0.02, 3);
    line().state = WebSocket::State::open;
    line().deliver(hex_fixture("initial_connection.hex"));
    frame(0.02, 5);
    http.calls.clear();
    connection->return_to_city();
    connection->return_to_city();
    frame();
    EXPECT_EQ(http.calls.front().request.body, R"({"matchId":"m"})");
    EXPECT_EQ(connection->pending_trip(), "");
    EXPECT_THAT(log, Contains("Returning to city…"));
    EXPECT_TRUE(connection->active());
}

TEST_F(ConnectionTest, TheGameSceneComesFirstThenTheSessionThenTheRest) {
    connection->leave_scene();
    connection->enter_scene(true);
    http.rule = {};  // the test answers
    std::vector<std::string> done;
    engine::Tasks tasks;
    const auto ask = [&](const char* path) {
        tasks.start([](WorldConnection& to, std::string at, std::vector<std::string>& out) -> engine::Task<> {
            const ApiResult result = co_await to.api(at, Json::object());
            out.push_back(at + " " + result.error);
        }(*connection, path, done));
    };
    connection->connect_world();
    ask("/api/inventory");
    frame();
    EXPECT_THAT(http.calls, IsEmpty());
    frame();
    ASSERT_EQ(http.calls.size(), 1u) << "two frames later the session is asked for";
    frame(0.02, 5);
    ASSERT_EQ(http.calls.size(), 1u) << "and the rest waits for it";
    http.calls[0].reply.resolve(ok("{}"));
    frame(0.02, 2);
    ASSERT_EQ(http.calls.size(), 3u);
    for (auto& call : http.calls)
        if (call.request.url.ends_with("/api/inventory")) call.reply.resolve(ok("{}"));
    frame(0.02, 2);
    EXPECT_THAT(done, ElementsAre("/api/inventory "));

    make({});
    connection->leave_scene();
    connection->enter_scene(true);
    done.clear();
    ask("/api/inventory");
    connection->disconnect_world();
    frame();
    EXPECT_THAT(done, ElementsAre("/api/inventory Request cancelled"));
}

TEST_F(ConnectionTest, TheSessionIsRenewedWhileThePlayerIsThere) {
    enter();
    const auto renewals = [&] {
        return std::count_if(http.calls.begin(), http.calls.end(),
                             [](const auto& call) { return call.request.url.ends_with("/api/session/renew"); });
    };
    const auto pass = [&](double seconds) {  // the world answers every call
        for (; seconds > 0; seconds -= 5) {
            frame(5);
            for (const auto& name : heard_by_world()) EXPECT_EQ(name, "heartbeat");
            result("OkEmpty");
        }
        frame();
    };
    pass(10);
    EXPECT_EQ(renewals(), 1);
    EXPECT_EQ(connection->session_renew_status(), "renewed");
    pass(280);
    EXPECT_EQ(renewals(), 1);
    pass(20);
    EXPECT_EQ(renewals(), 2);

    replies["/api/session/renew"] = refused(500);
    pass(300);
    EXPECT_EQ(connection->session_renew_status(), "retrying");
    EXPECT_TRUE(connection->world_ready());
    replies["/api/session/renew"] = refused(401);
    log.clear();
    pass(20);
    EXPECT_THAT(log, Contains("Session expired · sign in again"));
    EXPECT_EQ(connection->session_renew_status(), "expired") << "also after the disconnect that it caused";
    EXPECT_FALSE(connection->recovery_pending());
}

TEST_F(ConnectionTest, MovementGoesOutWhenItIsWorthAFrame) {
    enter();
    clock.advance(1 - 0.0);
    const MovementPose pose{
        .position = {1.5, 0, -2.25}, .rotation_y = 0.5, .speed = 2.5, .clip = "walk", .revision = 3, .clip_time = 1.5};
    const auto sends = [&](const MovementPose& offered) {
        const int before = connection->diagnostics().movement_sent;
        connection->movement_pose(offered);
        return connection->diagnostics().movement_sent > before;
    };
    line().from_client.clear();
    EXPECT_TRUE(sends(pose));
    const engine::Bytes expected = hex_fixture("call_move_intent.hex");
    const engine::Bytes& sent = line().from_client.back().content;
    EXPECT_EQ(engine::to_hex(engine::ByteView(sent).subspan(5)), engine::to_hex(engine::ByteView(expected).subspan(5)))
        << "all but the request's number";

    EXPECT_FALSE(sends(pose)) << "too soon";
    clock.advance(0.05);
    EXPECT_FALSE(sends(pose)) << "nothing new";
    MovementPose later = pose;
    later.clip_time = 0;
    EXPECT_FALSE(sends(later)) << "a walk goes round";
    later.revision = 4;
    EXPECT_TRUE(sends(later));
    clock.advance(2);
    EXPECT_TRUE(sends(later)) << "a sign of life";
    clock.advance(0.05);
    later.clip = "combat_jab";
    later.clip_time = 1;
    EXPECT_TRUE(sends(later));
    clock.advance(0.05);
    later.clip_time = 0.95;
    EXPECT_FALSE(sends(later));
    clock.advance(0.05);
    later.clip_time = 0.5;
    EXPECT_TRUE(sends(later)) << "a second jab";
    EXPECT_EQ(connection->diagnostics().movement_suppressed, 4);

    line().unsent_bytes = 4097;
    connection->force_movement_pose(pose);
    line().unsent_bytes = 4096;
    const int sent_before = connection->diagnostics().movement_sent;
    connection->force_movement_pose(pose);
    EXPECT_EQ(connection->diagnostics().movement_sent, sent_before + 1);
    connection->reset_movement_gate();
    EXPECT_TRUE(sends(pose));
}

TEST(MovementTest, CellsAreCountedDownwardToo) {
    const struct {
        double x, z;
        int cell;
    } cases[] = {{0, 0, 4128}, {63.9, 0, 4128}, {64, 0, 4129}, {-0.1, 0, 4127}, {0, 64, 24129}, {-20000, 8, 3815}};
    for (const auto& row : cases) EXPECT_EQ(MovementEncoder::cell(row.x, row.z), row.cell) << row.x << " " << row.z;
}

TEST_F(ConnectionTest, OnlyRealMovementIsConfirmedAndOnlyOnce) {
    std::vector<std::string> printed;
    const auto listening = engine::printed().connect([&](std::string_view text) { printed.emplace_back(text); });
    enter();
    printed.clear();
    double x = 0;
    for (const double next : {0.0, 0.04, 0.2, 0.9}) {
        say("TransactionUpdate", change("world_players", own_player(next), own_player(x)));
        x = next;
        frame();
        if (next < 0.1) {
            EXPECT_THAT(printed, testing::Not(Contains("NATIVE_MOVEMENT_CONFIRMED")));
        }
    }
    EXPECT_EQ(std::count(printed.begin(), printed.end(), "NATIVE_MOVEMENT_CONFIRMED"), 1);
    EXPECT_EQ(connection->tables()["world_players"].size(), 1u);
}

}  // namespace
}  // namespace game
