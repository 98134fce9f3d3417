#include "tests/local_world/fight_test.h"

namespace local_world {
namespace {

class MapConsoleTest : public FightTest {
protected:
    ApiReply ask_as(std::string_view role, const Json& body) {
        return requests_.find("/api/gm/maps")->at("POST")({1, "", std::string(role)}, body);
    }
    Json read(std::string_view map = "") {
        const ApiReply reply = ask_as("game_master", {{"action", "read"}, {"mapId", map}});
        EXPECT_EQ(reply.status, 200);
        return reply.body;
    }
    // As a game does it: what was seen goes back unchanged.
    ApiReply act(const char* action, const Json& seen, std::string_view map = "android-start-room-v1") {
        return ask_as("game_master", {{"action", action},
                                      {"mapId", map},
                                      {"actorId", seen["id"]},
                                      {"expectedUpdatedAt", seen["updatedAt"]},
                                      {"expectedVersion", seen["version"]}});
    }
    static Json entry(const Json& reply, const char* list, std::string_view id) {
        for (const Json& each : reply["selected"][list])
            if (each["id"] == id) return each;
        return {};
    }
    static int people_on(const Json& reply, std::string_view map) {
        for (const Json& each : reply["maps"])
            if (each["id"] == map) return each["counts"]["players"];
        return -1;
    }
};

TEST_F(MapConsoleTest, EverybodyIsOnTheMapWhereTheyStand) {
    Game& ann = join({-20000, 0, -20});
    join({-21006, 16, -20});
    join({-640, 0, -380});
    const Json meadow = read();
    EXPECT_EQ(meadow["selected"]["map"]["id"], "android-start-room-v1");
    EXPECT_EQ(meadow["selected"]["map"]["width"], 64);
    EXPECT_EQ(meadow["selected"]["counts"]["players"], 1);
    EXPECT_EQ(entry(meadow, "players", ann.visitor->actor)["x"], -20000);
    EXPECT_EQ(meadow["selected"]["bosses"][0]["name"], "King Slime");
    EXPECT_GT(meadow["selected"]["counts"]["mobs"], 20);
    EXPECT_GT(meadow["selected"]["counts"]["actors"], 3) << "the world's own people";
    for (const char* map : {"android-start-room-v1", "android-tamrik-interior-v1-3", "android-club-interior-v1"}) {
        EXPECT_EQ(people_on(meadow, map), 1) << map;
        EXPECT_EQ(read(map)["selected"]["counts"]["players"], 1) << map;
    }
    EXPECT_EQ(people_on(meadow, "android-tamrik-interior-v1-2"), 0);
    EXPECT_EQ(read("long gone")["selected"]["map"]["id"], "android-start-room-v1");
}

// Places where people are sent: each has a floor, and is where its map says.
TEST_F(MapConsoleTest, ReturnsPlayersToTheSpawnOfTheirMap) {
    Game& game = join({-20010, 0, 10});
    const Json answer = read();
    for (const Json& map : answer["maps"]) {
        const std::string id = map["id"];
        SCOPED_TRACE(id);
        const Json spawn = read(id)["selected"]["map"]["spawn"];
        const float y = id.starts_with("android-tamrik") ? static_cast<float>(id.back() - '1') * 8 : 0;
        stand(game, {spawn["x"], y, spawn["z"].get<float>() + 3});
        const Json seen = entry(read(id), "players", game.visitor->actor);
        ASSERT_FALSE(seen.is_null());
        EXPECT_TRUE(act("teleport_player", seen, id).body.contains("selected"));
        pass(2000);
        EXPECT_FLOAT_EQ(place(game).x, spawn["x"]);
        EXPECT_FLOAT_EQ(place(game).y, y);
        EXPECT_FLOAT_EQ(place(game).z, spawn["z"]);
    }
}

TEST_F(MapConsoleTest, HealsAndRespawnsWhateverCanBeStruck) {
    Game& game = join({-20000, 0, 0});
    const std::string slime = provoke(game);
    const auto row = [&] { return *world_.tables.mobs.find(slime); };
    EXPECT_LT(row().health, row().max_health);
    Json healed = act("heal_mob", entry(read(), "mobs", slime)).body;
    EXPECT_EQ(row().health, row().max_health);
    EXPECT_EQ(entry(healed, "mobs", slime)["health"], row().max_health) << "the answer shows it at once";
    EXPECT_EQ(entry(healed, "mobs", slime)["mode"], "hunting") << "and the fight goes on";

    while (row().health > 0) provoke(game);
    const Json fallen = entry(read(), "mobs", slime);
    EXPECT_TRUE(fallen.contains("respawnAt"));
    EXPECT_EQ(act("heal_mob", fallen).status, 409);
    EXPECT_EQ(act("respawn_mob", fallen).status, 200);
    EXPECT_EQ(row().health, row().max_health);
    EXPECT_EQ(row().life, 2u);
    EXPECT_EQ(act("respawn_mob", fallen).body, Json({{"refreshRequired", true}})) << "once is enough";
    EXPECT_EQ(row().life, 2u);

    const Json king = read()["selected"]["bosses"][0];
    EXPECT_EQ(act("respawn_mob", king).status, 200);
    EXPECT_EQ(read()["selected"]["bosses"][0]["life"], 2);
}

TEST_F(MapConsoleTest, NobodyIsActedUponWhoIsNoLongerAsSeen) {
    Game& game = join({-20010, 0, 10});
    const Json refused = {{"refreshRequired", true}};
    const Json seen = entry(read(), "players", game.visitor->actor);
    EXPECT_EQ(act("teleport_player", seen, "android-club-interior-v1").body, refused) << "on another map";
    Json other = seen;
    other["id"] = "companion:0";
    EXPECT_EQ(act("teleport_player", other).body, refused) << "no player";
    other["id"] = "nobody";
    EXPECT_EQ(act("heal_mob", other).body, refused);
    pass(10'000);
    stand(game, {-20005, 0, 12});
    EXPECT_TRUE(act("teleport_player", seen).body.contains("selected")) << "walking on is no other state";
    EXPECT_EQ(act("teleport_player", seen).body, refused) << "moved by the world since";
    const Json late = entry(read(), "players", game.visitor->actor);
    pass(16'000);
    EXPECT_EQ(act("teleport_player", late).body, refused) << "seen too long ago";
}

TEST_F(MapConsoleTest, AnswersGameMastersOnly) {
    for (const char* role : {"guest", "player", ""}) EXPECT_EQ(ask_as(role, {{"action", "read"}}).status, 403) << role;
    EXPECT_EQ(ask_as("game_master", {{"action", "dance"}}).status, 400);
    EXPECT_EQ(ask_as("game_master", nullptr).status, 400);
}

TEST_F(MapConsoleTest, AnExpeditionIsAMapWhileItLasts) {
    Game& game = join({-19978, 0, -21});
    EXPECT_EQ(read()["maps"].size(), 7u);
    EXPECT_EQ(go(game, "rudada-sluice"), "");
    const Json maps = read()["maps"];
    ASSERT_EQ(maps.size(), 8u);
    const Json inside = read(maps.back()["id"].get<std::string>());
    EXPECT_EQ(inside["selected"]["map"]["status"], "gate 1 of 3");
    EXPECT_EQ(inside["selected"]["counts"]["players"], 1);
    EXPECT_GT(inside["selected"]["counts"]["mobs"], 2);
    EXPECT_EQ(inside["selected"]["events"][0]["participants"], 1);
    const Json slime = inside["selected"]["mobs"][0];
    EXPECT_EQ(act("respawn_mob", slime, maps.back()["id"].get<std::string>()).status, 200);
    stand(game, {-19978, 0, -21});
    pass(61'000);
    EXPECT_EQ(read()["maps"].size(), 7u);
}

}  // namespace
}  // namespace local_world
