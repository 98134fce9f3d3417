// The real connection against the real local world, over the network of this machine.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <mutex>
#include <thread>

#include "engine/net/clients.h"
#include "game/net/world_connection.h"
#include "local_world/server.h"

namespace game {
namespace {

using engine::Json;

// A whole client driven by hand. Members are destroyed in reverse order, so the tasks and the
// status subscription go before the connection they use, and the connection goes before the
// sockets, scheduler and clock beneath it.
struct Player {
    engine::SystemClock clock;
    engine::Scheduler scheduler{clock};
    engine::Random random{1};
    std::unique_ptr<engine::Http> http;
    std::unique_ptr<engine::WebSockets> sockets;
    std::vector<std::string> statuses;
    std::optional<WorldConnection> connection;
    engine::Connection heard;
    engine::Tasks tasks;

    // Trusts the authority of the test server; the other constructor lets a test leave that out.
    explicit Player(const local_world::Server& server) : Player(server, {.trust_file = server.authority()}) {}
    Player(const local_world::Server& server, const engine::ClientOptions& options)
        : http(engine::make_http(scheduler, options)), sockets(engine::make_web_sockets(options)) {
        ConnectionData data = *ConnectionData::load(engine::FolderPackage({"data"}));
        // A single delay of 10 ms keeps the reconnecting tests short.
        data.recovery.delays_seconds = {0.01};
        connection.emplace(scheduler, random, *http, *sockets, std::move(data), ServiceOptions{server.origin()});
        connection->enter_scene();
        // The callback holds this, so a Player has to stay where it was built.
        heard = connection->status_changed.connect([this](const auto& now) { statuses.push_back(now.text); });
    }

    // One turn of the game loop. The client moves on only while a test runs frames, so with two
    // players the one not being played notices nothing. The yield gives other threads a turn.
    void frame() {
        http->poll();
        sockets->poll();
        scheduler.run();
        connection->update();
        std::this_thread::yield();
    }
    // Checks before the first frame, so a condition that already holds costs none. There is no
    // time limit: done has to come true through the frames of this player alone.
    template <class Done>
    void play_until(Done done) {
        while (!done()) frame();
    }
    // Makes a coroutine call look blocking by running frames until the answer is there.
    ApiResult ask(std::string path, Json body = Json::object(), int token = 0) {
        std::optional<ApiResult> result;
        // Everything is passed as a parameter because a coroutine keeps its parameters in its own
        // frame, while captures would vanish with this temporary lambda. The answer refers to the
        // local result, which is why ask must not return before it is filled.
        tasks.start([](WorldConnection& to, std::string at, Json what, int flow, auto& answer) -> engine::Task<> {
            answer = co_await to.api(std::move(at), std::move(what), "POST", flow);
        }(*connection, std::move(path), std::move(body), token, result));
        play_until([&] { return result.has_value(); });
        return *result;
    }
    void enter() {
        connection->connect_world();
        play_until([&] { return connection->character_ready(); });
    }
    // Looks the row up afresh by the current actor id, which changes after a reconnect.
    const Row* own(const char* table) {
        const Table& rows = connection->tables()[table];
        return rows.find(rows.column("actorId"), connection->actor_id());
    }
};

// Starts a fresh world for each test. The process id in the folder name keeps test programs
// running side by side apart.
struct LiveTest : testing::Test {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / ("live_test_" + std::to_string(::getpid()));
    engine::FolderPackage package{{BAKED_DATA, "data"}};
    std::mutex mutex;
    std::string code;
    std::unique_ptr<local_world::Server> server;

    LiveTest() {
        std::filesystem::remove_all(folder);
        // Port 0 lets the system pick a free one; only a restart asks for a particular port.
        start(0);
    }
    // Leaves the state folder alone, so a world started a second time finds what the first one
    // left there.
    void start(std::uint16_t port) {
        local_world::Server::Options options;
        options.port = port;
        options.state = folder;
        options.package = &package;
        options.api.send_code = [this](std::string_view, std::string_view sent) {
            // The code may be written on a server thread while the test reads it, so mailed_code
            // takes the same lock and returns a copy.
            const std::lock_guard lock(mutex);
            code = sent;
        };
        auto started = local_world::Server::start(std::move(options));
        EXPECT_TRUE(started) << started.error();
        server = std::move(*started);
    }
    ~LiveTest() override {
        // The server has to stop before its state folder is removed; left to the member
        // destructors, it would stop only afterwards.
        server.reset();
        std::filesystem::remove_all(folder);
    }
    std::string mailed_code() {
        const std::lock_guard lock(mutex);
        return code;
    }
};

TEST_F(LiveTest, APlayerRegistersEntersWalksAndTalks) {
    Player player(*server);
    WorldConnection& connection = *player.connection;
    ASSERT_TRUE(player.ask("/api/session", nullptr));
    EXPECT_EQ(connection.session_profile().registered, false);

    // Start and finish carry the same flow token, as two steps of one registration.
    const int flow = connection.begin_auth_flow();
    const ApiResult started = player.ask("/api/register/email/start", {{"email", "ada@example.com"}}, flow);
    ASSERT_TRUE(started) << started.error;
    const ApiResult finished = player.ask(
        "/api/register/email/finish",
        {{"nonce", started.data.value("nonce", "")}, {"code", mailed_code()}, {"password", "correct horse battery"}},
        flow);
    ASSERT_TRUE(finished) << finished.error;
    EXPECT_EQ(connection.session_profile().registered, true);

    player.enter();
    const Table& players = connection.tables()["world_players"];
    const Column x = players.column("x");
    const double start = player.own("world_players")->number(x);
    // Each frame asks for a place 0.1 beyond the x in the table, with the revision read from the
    // same row. The goal is more than 0.3 away, so a single accepted pose is not enough.
    player.play_until([&] {
        const Row* own = player.own("world_players");
        MovementPose pose{
            .position = {own->number(x) + 0.1, own->number(players.column("y")), own->number(players.column("z"))},
            .speed = 2,
            .clip = "walk",
            .revision = static_cast<int>(own->integer(players.column("motionRevision")))};
        connection.movement_pose(pose);
        return own->number(x) > start + 0.3;
    });

    connection.call_reducer("send_general_chat_v1", {{"text", std::string_view("Hello, town")}});
    const Table& chat = connection.tables()["general_chat_v1"];
    player.play_until([&] { return chat.find(chat.column("text"), "Hello, town"); });
    EXPECT_TRUE(connection.party_supported());
}

TEST_F(LiveTest, ThePlaceWhereOnePlaysIsTheLastOneEntered) {
    // Serves both players: the first reply holds a nonce and needs the mailed code, while a login
    // without one is already finished. The assertions leave only this lambda, not the test.
    const auto sign_in = [&](Player& player, const char* path, Json body) {
        player.ask("/api/session", nullptr);
        const ApiResult reply = player.ask(path, std::move(body), player.connection->begin_auth_flow());
        ASSERT_TRUE(reply) << reply.error;
        if (!reply.data.contains("nonce")) return;
        const ApiResult finished =
            player.ask("/api/register/email/finish",
                       {{"nonce", reply.data["nonce"]}, {"code", mailed_code()}, {"password", "correct horse battery"}},
                       player.connection->begin_auth_flow());
        ASSERT_TRUE(finished) << finished.error;
    };
    const Json login = {{"email", "ada@example.com"}, {"password", "correct horse battery"}};
    Player here(*server), there(*server);
    sign_in(here, "/api/email/entry", login);
    sign_in(there, "/api/email/entry", login);
    here.enter();
    there.enter();
    // Only now does the first player run frames again and learn that the second has taken its
    // place.
    here.play_until([&] { return !here.connection->active(); });
    EXPECT_EQ(here.statuses.back(), "Already here. Close the other window");
    EXPECT_FALSE(here.connection->recovery_pending()) << "or the two would throw each other out for ever";
    here.enter();
    there.play_until([&] { return !there.connection->active(); });
}

TEST_F(LiveTest, ComesBackAfterACutAndStaysOutAfterNonsense) {
    Player player(*server);
    player.enter();
    const std::string first = player.connection->actor_id();
    server->inside([](const auto& workings) { workings.faults.cut(); });
    // Readiness alone could still be that of the old connection, so a new actor id is awaited as
    // well.
    player.play_until([&] { return player.connection->actor_id() != first && player.connection->character_ready(); });
    EXPECT_THAT(player.statuses, testing::Contains("Reconnecting…"));
    EXPECT_FALSE(player.connection->recovery_pending());
    const WorldConnection::Diagnostics& counted = player.connection->diagnostics();
    // Two arrivals, the first entry and the return, but only the return counts as recovered.
    EXPECT_EQ(counted.ready, 2);
    EXPECT_EQ(counted.recovered_count, 1);

    // Unlike a cut, a message that cannot be read ends the connection for good, with no retry
    // pending.
    server->inside([](const auto& workings) { workings.faults.say(engine::Bytes{0, 3, 255}); });
    player.play_until([&] { return !player.connection->active(); });
    EXPECT_EQ(player.statuses.back(), "Protocol error: Truncated number");
    EXPECT_FALSE(player.connection->recovery_pending());
}

TEST_F(LiveTest, ComesBackToAWorldThatWasStartedAgain) {
    Player player(*server);
    player.enter();
    // Kept before the reset, as the server is needed to ask for its origin.
    const std::string first = player.connection->actor_id(), origin = server->origin();
    server.reset();
    player.play_until([&] { return player.connection->recovery_pending(); });
    // The port follows the last colon, since the scheme has a colon too: an origin ending in
    // ":4321" gives 4321. The client keeps trying the old address, so the new world must listen
    // there.
    start(static_cast<std::uint16_t>(std::stoi(origin.substr(origin.rfind(':') + 1))));
    player.play_until([&] { return player.connection->character_ready(); });
    EXPECT_NE(player.connection->actor_id(), first);
}

TEST_F(LiveTest, ComesInHoweverOftenTheWayIsCut) {
    Player player(*server);
    player.connection->connect_world();
    // Runs 0, 20, 40 and so on up to 380 frames before each of 20 cuts, so that they fall at
    // different stages of coming in.
    for (int frames = 0; frames < 400; frames += 20) {  // each time a little further on
        for (int i = 0; i < frames; ++i) player.frame();
        server->inside([](const auto& workings) { workings.faults.cut(); });
    }
    player.play_until([&] { return player.connection->character_ready(); });
    // 20 << 20 makes 20,971,520 zero bytes. This is answered with a retry, not with staying out.
    server->inside([](const auto& workings) { workings.faults.say(engine::Bytes(20 << 20)); });
    player.play_until([&] { return player.connection->recovery_pending(); });  // more than anybody may say at once
    player.play_until([&] { return player.connection->character_ready(); });
}

TEST_F(LiveTest, TrustsNoCertificateThatNobodySigned) {
    // The empty options name no trust file, so the request fails before any reply.
    Player player(*server, {});
    EXPECT_EQ(player.ask("/api/session").error, "Connection unavailable");
}

TEST_F(LiveTest, RefusesAWorldOfAnotherProtocolAndTriesAgain) {
    // Set before the player connects, so that the very first attempt is refused.
    server->inside([](const auto& workings) { workings.faults.subprotocol = "other"; });
    Player player(*server);
    player.connection->connect_world();
    player.play_until([&] { return player.connection->recovery_pending(); });
    EXPECT_FALSE(player.connection->world_ready());
    // No second connect_world follows: the pending retry has to get in by itself.
    server->inside([](const auto& workings) { workings.faults.subprotocol.clear(); });
    player.play_until([&] { return player.connection->character_ready(); });
}

}  // namespace
}  // namespace game
