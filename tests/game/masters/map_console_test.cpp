// What a game master sees of the world's maps, whatever the server answers and when.
#include "game/masters/map_console.h"

#include "tests/support/feature_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct MapConsoleTest : FeatureTest {
    static constexpr const char* path = "/api/gm/maps";

    MapConsoleTest() {
        for (const char* account : {"/api/session", "/api/account"})
            replies[account] = ok(R"({"id":"u1","role":"game_master","registered":true})");
        enter();
        replies[path] = map("meadow", {slime("a", "Horn Slime", 41)});
        // Calls made while entering are skipped here, so that asked() starts with what the console
        // itself sends.
        known_calls = http.calls.size();
    }

    static Json slime(const char* id, const char* name, int health, int version = 1) {
        return {{"id", id},      {"name", name}, {"health", health},           {"maxHealth", 54},
                {"x", -19980.5}, {"z", 15},      {"updatedAt", 1700000000123}, {"version", version}};
    }
    // A negative count stands for the length of the list. Any other number is reported as the
    // server's total, so one mob with a count of 120 looks like a list cut short.
    static engine::HttpReply map(const char* id, const std::vector<Json>& mobs, int count = -1) {
        Json selected = {{"map",
                          {{"id", id},
                           {"cohort", "shared"},
                           {"width", 64},
                           {"depth", 64},
                           {"status", "open"},
                           {"origin", {{"x", -20000}, {"z", 0}}},
                           {"spawn", {{"x", -20000}, {"z", -23}}}}},
                         {"counts", {{"players", 0}, {"mobs", count < 0 ? static_cast<int>(mobs.size()) : count}}},
                         {"mobs", mobs}};
        Json maps = Json::array();
        for (const char* each : {"meadow", "club"})
            maps.push_back({{"id", each}, {"name", each}, {"counts", {{"players", 2}}}});
        return ok(engine::write_json({{"selected", selected}, {"maps", maps}}));
    }

    void pass(double seconds = 0.1) {
        // Game and console advance together in rounds of a tenth of a second. The tests below rely
        // on 3.2 seconds being enough for the next regular reading.
        for (; seconds > 0; seconds -= 0.1) {
            frame(0.05, 2);
            console.update(0.1);
            game.player.frame();
        }
    }
    void open_mobs() {
        console.open();
        pass();
        game.player.click("Mobs");
    }
    // Since it was last asked.
    std::vector<std::string> asked() {
        // The mark moves past every call, also those to other addresses, so nothing is returned
        // twice. Tests also call this and drop the result, to begin counting afresh.
        std::vector<std::string> bodies;
        for (; known_calls < http.calls.size(); ++known_calls)
            if (const auto& request = http.calls[known_calls].request; request.url.ends_with(path))
                bodies.push_back(request.body);
        return bodies;
    }
    bool can_press(std::string_view name) {
        const engine::Control* button = game.services().ui.find(name);
        return button && button->enabled();
    }

    std::size_t known_calls = 0;
    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    MasterGate gate{*connection};
    MapConsole console{game.services().ui, *interface, *connection, gate, *MapReader::Policy::load(package)};
};

TEST_F(MapConsoleTest, ShowsTheServersMapAndReadsItAgain) {
    open_mobs();
    EXPECT_THAT(asked(), ElementsAre(R"({"action":"read"})"));
    for (const char* text :
         {"Live · shared · 64 × 64m · open", "meadow · 2 players", "Horn Slime",
          "Players 0  ·  Mobs 1  ·  Bosses 0  ·  Actors 0  ·  Events 0", "Select a server actor to inspect it."})
        EXPECT_TRUE(game.player.sees(text)) << text;
    game.player.click("Horn Slime");
    EXPECT_TRUE(game.player.sees("name: Horn Slime\nhealth: 41\nmaxHealth: 54\nx: -19980.5\nz: 15"));
    pass(3.2);
    // The first request names no map; the following one names the map that the first answer
    // selected.
    EXPECT_THAT(asked(), ElementsAre(R"({"action":"read","mapId":"meadow"})"));

    // Mob a is gone from this reading, so its details must give way to the hint. The new one has
    // an empty name, and the total of 120 exceeds the one entry sent.
    replies[path] = map("meadow", {slime("b", "", 1)}, 120);
    pass(3.2);
    EXPECT_TRUE(game.player.sees("Select a server actor to inspect it.")) << "who is gone stays chosen";
    game.player.click("Bosses");
    game.player.click("Mobs");
    EXPECT_TRUE(game.player.sees("Showing 1 of 120 entries; list is bounded."));
    EXPECT_TRUE(game.player.sees("b")) << "by its id";
}

TEST_F(MapConsoleTest, WhatMayHaveChangedCantBeActedUpon) {
    struct Case {
        engine::HttpReply reply;
        const char* words;
    };
    open_mobs();
    game.player.click("Horn Slime");
    // A refusal, an error inside a successful answer and an answer with no selected map all count
    // as failed readings: the old details stay on view while the action is locked.
    for (const Case& each : {Case{refused(503, R"({"error":"Down for tea"})"), "STALE / Down for tea"},
                             {ok(R"({"error":"No such map"})"), "STALE / No such map"},
                             {ok(R"({"maps":[]})"), "Live map data unavailable"}}) {
        EXPECT_TRUE(can_press("Heal"));
        replies[path] = each.reply;
        pass(3.2);
        EXPECT_TRUE(game.player.sees(each.words));
        EXPECT_TRUE(game.player.sees("health: 41")) << "what was seen stays";
        EXPECT_FALSE(can_press("Heal")) << each.words;
        // A good reading unlocks the action again, which the check at the top of the next round
        // relies on.
        replies[path] = map("meadow", {slime("a", "Horn Slime", 41)});
        pass(3.2);
    }
}

TEST_F(MapConsoleTest, AnActionNamesWhatWasSeenAndWaitsForAReadingUnderWay) {
    open_mobs();
    game.player.click("Horn Slime");
    asked();
    // Without a scripted reply the next reading stays open until the test resolves it.
    replies.erase(path);
    pass(3.2);
    // The handle is taken now, because a later call would become the last one in the list.
    auto late = http.calls.back().reply;
    game.player.click("Heal");
    // The one request is the reading; the click is held back until that is answered.
    EXPECT_EQ(asked().size(), 1u);
    // This answer raises the version from 1 to 7, and the waiting action must carry the 7, since
    // it is sent with what the latest reading says.
    late.resolve(map("meadow", {slime("a", "Horn Slime", 30, 7)}));
    pass();
    game.player.click("Heal");  // while the first one is under way
    // Bodies are compared as text, so the order of the fields counts too. A single element proves
    // that the second click sent nothing.
    EXPECT_THAT(asked(), ElementsAre(R"({"action":"heal_mob","actorId":"a","expectedUpdatedAt":1700000000123,)"
                                     R"("expectedVersion":7,"mapId":"meadow"})"));
    game.player.click("Players");
    EXPECT_TRUE(game.player.sees("Return to spawn"));
    EXPECT_FALSE(game.player.sees("Heal"));
    game.player.click("Actors");
    EXPECT_FALSE(game.player.sees("Return to spawn"));
}

TEST_F(MapConsoleTest, AnotherMapIsReadInPlaceOfTheOneUnderWay) {
    open_mobs();
    replies.erase(path);
    pass(3.2);
    auto late = http.calls.back().reply;
    game.player.click("meadow · 2 players");
    game.player.click("club · 2 players");
    EXPECT_TRUE(game.player.sees("Loading selected map…"));
    // Takes the reading of the old map out of the count. The request for club must therefore go
    // out after this point.
    asked();
    replies[path] = map("club", {});
    late.resolve(map("meadow", {slime("a", "Horn Slime", 41)}));
    pass();
    EXPECT_THAT(asked(), ElementsAre(R"({"action":"read","mapId":"club"})"));
    EXPECT_FALSE(game.player.sees("Horn Slime"));
    EXPECT_TRUE(game.player.sees("No active entries on this map."));
}

TEST_F(MapConsoleTest, ReadsAgainAtOnceButNotWithoutEnd) {
    open_mobs();
    asked();
    replies[path] = ok(R"({"refreshRequired":true})");
    pass(3.2);
    // The regular reading and one immediate repeat make two. As the repeat gets the same answer, a
    // console that obeyed each time would never stop asking.
    EXPECT_EQ(asked().size(), 2u);
    EXPECT_TRUE(game.player.sees("Horn Slime"));
    pass(6.4);
    EXPECT_LE(asked().size(), 4u);
}

TEST_F(MapConsoleTest, NothingMovesWhenAReadingComes) {
    std::vector<Json> many;
    for (int i = 0; i < 60; ++i)
        many.push_back(slime(fmt::format("m{:02}", i).c_str(), fmt::format("Slime {:02}", i).c_str(), 9));
    replies[path] = map("meadow", many);
    open_mobs();
    game.player.wheel({900, 300}, 6);
    pass();
    EXPECT_FALSE(game.player.sees("Slime 03"));
    const auto top_of = [&](const char* name) { return game.services().ui.find(name)->global_rect().y; };
    const double before = top_of("Slime 15");
    // The newcomer pushes each row down by one place in the list, so the scroll position has to
    // move along for Slime 15 to keep its height on the screen.
    many.insert(many.begin(), slime("new", "A newcomer", 9));
    replies[path] = map("meadow", many);
    game.player.click("meadow · 2 players");
    pass(3.2);
    EXPECT_TRUE(game.player.sees("club · 2 players")) << "an open list stays open";
    game.player.tap(engine::Key::escape);
    pass();
    EXPECT_EQ(top_of("Slime 15"), before);
}

TEST_F(MapConsoleTest, ClosesWithTheRole) {
    open_mobs();
    EXPECT_TRUE(game.player.sees("Horn Slime"));
    // A 401 takes the role away, and the window goes with it. Opening it afterwards must show
    // nothing and ask the server nothing.
    replies[path] = refused(401);
    pass(3.4);
    EXPECT_FALSE(game.player.sees("GM CONTROL SURFACE / MAPS"));
    asked();
    console.open();
    pass();
    EXPECT_FALSE(game.player.sees("GM CONTROL SURFACE / MAPS"));
    EXPECT_TRUE(asked().empty());
}

}  // namespace
}  // namespace game
