#pragma once
// A connection whose services and world are played by the test, one frame at a time.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/output.h"
#include "game/net/world_connection.h"
#include "tests/support/machine.h"

namespace game {

struct ScriptedWorld : testing::Test, test::Machine {
    using Json = engine::Json;
    using Line = engine::ScriptedWebSockets::Line;

    ScriptedWorld() {
        http.rule = [this](const engine::HttpRequest& request) -> std::optional<engine::HttpReply> {
            const auto reply = replies.find(request.url.substr(17));
            if (reply == replies.end()) return {};
            return reply->second;
        };
        make({});
    }

    void make(ServiceOptions options, const std::vector<std::string>& without = {}) {
        options.origin = "https://game.test";
        ConnectionData known = data();
        for (const std::string& feature : without) known.leave_out(feature);
        connection = std::make_unique<WorldConnection>(scheduler, random, http, sockets, std::move(known), options);
        connection->enter_scene();
        heard.clear();
        heard.push_back(connection->status_changed.connect([this](const auto& now) { log.push_back(now.text); }));
        heard.push_back(connection->snapshot.connect([this](const auto&) { log.push_back("snapshot"); }));
        heard.push_back(connection->admitted.connect([this](const auto&) { log.push_back("admitted"); }));
        heard.push_back(connection->command_error.connect([this](const Refusal& refusal) {
            log.push_back(fmt::format("error {}{}{}", refusal.call, refusal.call.empty() ? "" : ": ", refusal.text));
        }));
        heard.push_back(connection->command_completed.connect([this](const auto& name, bool succeeded) {
            log.push_back(fmt::format("completed {} {}", name, succeeded));
        }));
    }
    static ConnectionData data() {
        auto loaded = ConnectionData::load(engine::FolderPackage({"data"}));
        EXPECT_TRUE(loaded) << loaded.error();
        return *loaded;
    }

    // What a path answers until something else is set. Paths without an answer wait for the test.
    std::map<std::string, engine::HttpReply> replies = {
        {"/api/session", ok(R"({"id":"u1","role":"player","registered":true,"saveMode":"account"})")},
        {"/api/multiplayer-config", ok(R"({"uri":"https://world.test/","database":"the town"})")},
        {"/api/model-rig", ok("{}")},
        {"/api/minigames/status", ok(R"({"serverTime":1000})")},
        {"/api/minigames/return", ok("{}")},
        {"/api/world-ticket", ok(R"({"ticket":"t1"})")},
        {"/api/account", ok(R"({"role":"player"})")},
        {"/api/session/renew", ok(R"({"serverTime":1,"expiresAt":2})")},
        {"/api/sign-out", ok("{}")},
    };
    static engine::HttpReply ok(std::string body, std::vector<std::string> headers = {}) {
        return engine::ScriptedHttp::answer(200, std::move(body), std::move(headers));
    }
    static engine::HttpReply refused(int status, std::string body = "{}") {
        return engine::ScriptedHttp::answer(status, std::move(body));
    }

    void frame(double seconds = 0.02, int count = 1) {
        for (; count > 0; --count) {
            clock.advance(seconds);
            scheduler.run();
            connection->update();
        }
    }

    Line& line() { return sockets.line(); }
    void say(const char* tag, const Json& value) {  // by the world
        engine::Bytes message;
        WireWriter writer(message);
        const Protocol& protocol = connection->schema();
        writer.write(protocol.server.members[static_cast<std::size_t>(protocol.server.index_of(tag))].type, &value);
        ASSERT_EQ(writer.failure(), "");
        message.insert(message.begin(), {0, static_cast<std::uint8_t>(protocol.server.index_of(tag))});
        line().deliver(message);
    }
    // The rows of a table are these now.
    void tell(const char* table, const std::vector<Json>& rows) {
        engine::Bytes now;
        for (const Json& fields : rows) {
            const engine::Bytes bytes = row(table, fields);
            now.insert(now.end(), bytes.begin(), bytes.end());
        }
        say("TransactionUpdate", change(table, now, std::exchange(told[table], now)));
        connection->update();
    }
    // What the game sent, as "reducer name" or "set 2"; the last request's id is kept.
    std::vector<std::string> heard_by_world() {
        std::vector<std::string> sent;
        for (const auto& message : line().from_client) {
            const auto value = decode(message.content, connection->schema().client);
            const WireValue content = value->content();
            last_request = static_cast<int>(content["requestId"].integer());
            sent.push_back(value->tag() == "CallReducer"
                               ? std::string(content["reducer"].text())
                               : fmt::format("set {}", content["querySetId"]["id"].integer()));
        }
        line().from_client.clear();
        return sent;
    }

    // Columns that are left out are 0, false or empty.
    engine::Bytes row(const char* table, Json fields) {
        const WireType& type = connection->schema().tables.at(table);
        for (const WireType::Member& column : type.members)
            if (!fields.contains(column.name)) fields[column.name] = nothing(column.type.kind);
        engine::Bytes bytes;
        WireWriter writer(bytes);
        writer.write(type, &fields);
        EXPECT_EQ(writer.failure(), "");
        return bytes;
    }
    static Json nothing(WireType::Kind kind) {
        if (kind == WireType::Kind::boolean) return false;
        if (kind == WireType::Kind::text) return "";
        if (kind == WireType::Kind::list) return Json::array();
        return 0;
    }
    engine::Bytes own_player(double x) {
        return row(
            "world_players",
            {{"actorId", actor}, {"name", "Ada"}, {"x", x}, {"clip", "idle"}, {"motionRevision", 1}, {"updatedAt", 1}});
    }
    engine::Bytes own_fighter(const char* state) {
        return row("world_combat_actors_v1", {{"actorId", actor}, {"state", state}});
    }
    static Json applied(int set, std::vector<std::pair<std::string, engine::Bytes>> tables = {}) {
        Json list = Json::array();
        for (auto& [name, rows] : tables) {
            Json table = {{"table", name}, {"rows", {{"rowsData", Json::binary(rows)}}}};
            list.push_back(std::move(table));
        }
        return {{"querySetId", {{"id", set}}}, {"rows", {{"tables", list}}}};
    }
    static Json change(const char* table, engine::Bytes inserts, engine::Bytes deletes = {}) {
        const Json group = {{"tag", "PersistentTable"},
                            {"value",
                             {{"inserts", {{"rowsData", Json::binary(std::move(inserts))}}},
                              {"deletes", {{"rowsData", Json::binary(std::move(deletes))}}}}}};
        const Json changed = {{"tableName", table}, {"rows", Json::array({group})}};
        const Json set = {{"tables", Json::array({changed})}};
        return {{"querySets", Json::array({set})}};
    }
    void result(const char* tag, const Json& value = Json::object()) {  // of the last request
        say("ReducerResult", {{"requestId", last_request}, {"result", {{"tag", tag}, {"value", value}}}});
    }

    // From nothing to the first message of the world, to its tables, to the own character.
    void reach_socket() {
        connection->connect_world();
        frame(0.02, 3);
        ASSERT_FALSE(sockets.lines.empty());
        line().state = engine::WebSocket::State::open;
        say("InitialConnection",
            {{"identity", {{"__identity__", std::string(64, '1')}}}, {"connectionId", {{"__connection_id__", actor}}}});
        frame(0.02, 4);
        ASSERT_THAT(heard_by_world(), testing::ElementsAre("join_android_room_v1"));
    }
    void enter() {
        reach_socket();
        result("OkEmpty");
        frame();
        ASSERT_THAT(heard_by_world(), testing::ElementsAre("set 1", "set 2", "set 3", "set 4"));
        say("SubscribeApplied",
            applied(1, {{"world_players", own_player(0)},
                        {"world_combat_actors_v1", own_fighter(R"({"health":5,"mana":5,"maxMana":5})")}}));
        frame();
        ASSERT_TRUE(connection->character_ready());
    }

    const std::string actor = std::string(32, 'a');
    std::vector<std::string> log;
    std::map<std::string, engine::Bytes> told;  // the rows of each table, as `tell` knows them
    int last_request = 0;
    std::unique_ptr<WorldConnection> connection;
    engine::Connections heard;
};

}  // namespace game
