// A whole fight above a world that the test plays: what the player sees of it.
#include "game/effects/fight.h"

#include "tests/game/live/live_session.h"
#include "tests/support/headless_game.h"

namespace game {
namespace {

using engine::Painter;

struct FightTest : LiveSession {
    FightTest() {
        heard.push_back(connection->snapshot.connect([this](const Tables& tables) {
            world_clock.read(tables, connection->actor_id());
            fight.read(tables);
        }));
        enter();
        told = {{"world_players", own_player(0)},
                {"world_combat_actors_v1", own_fighter(R"({"health":5,"mana":5,"maxMana":5})")}};
        tell("world_players", {{{"actorId", actor}, {"x", -20006}, {"z", 9}, {"motionRevision", 2}, {"updatedAt", 2}}});
        say_own();
        play();
    }
    static Fight::Parts parts() {
        engine::Documents documents(shipped());
        Fight::Parts loaded = Fight::Parts::read(documents);
        EXPECT_TRUE(documents.sound()) << documents.done(0).error();
        return loaded;
    }
    double at() const { return 1000 + clock.seconds() * 1000; }
    void say_own(const Json& fields = Json::object()) {
        Json state = {{"health", 100},
                      {"maxHealth", 100},
                      {"mana", 100},
                      {"updatedAt", at()},
                      {"loadout", {{"weapon", "tamrik"}}}};
        state.update(fields);
        tell("world_combat_actors_v1", {{{"actorId", actor}, {"state", engine::write_json(state)}}});
    }
    void play(int frames = 1) {
        for (; frames > 0; --frames) {
            pass(0.016);
            seconds += 0.016;
            const ScreenMapping mapping(view, {0, 0, 1280, 720}, {640, 430});
            Moment now = moment(mapping, 0.016);
            now.seconds = seconds, now.world_ms = world_clock.world_ms();
            view.focus = now.place.local(place());
            fight.update(now);
            list.clear();
            fight.draw(Painter(list), now, {});
        }
    }
    // Triangles on the ground and in the air, and what lies on the figures.
    std::size_t seen() const {
        std::size_t corners = list.vertices().size();
        for (const auto& paint : list.targets()) corners += paint.list->vertices().size();
        return corners;
    }

    test::HeadlessScreen screen{*this};
    WorldClock world_clock{clock};
    Fight fight{*connection, world_clock, live, parts()};
    engine::DrawList list;
    double seconds = 0;
};

TEST_F(FightTest, ABlowLightsUpAndFades) {
    const std::size_t calm = seen();
    ASSERT_TRUE(fight.press(Action::strike));
    play(11);
    EXPECT_GT(seen(), calm + 100) << "the ribbon of the blade";
    EXPECT_EQ(live.own().clip(), "combat_slash_1");
    play(40);
    EXPECT_EQ(seen(), calm);
    EXPECT_EQ(live.own().clip(), "idle");
}

TEST_F(FightTest, LightThatPassesTheCameraIsCutOff) {
    const ScreenMapping mapping(view, {0, 0, 1280, 720}, {640, 430});
    const engine::Vec3 from = place() + engine::Vec3{0, 1.2, 0}, to = from + engine::Vec3{0, 0, 20}, side{0.1, 0, 0};
    const Moment now = moment(mapping, 0);
    for (const bool line : {false, true}) {
        list.clear();
        ArtLayer lights;
        lights.begin(Painter(list), now);
        if (line)
            lights.edge(std::array{from, to}, 2, {}, false);
        else
            lights.quad({from - side, to - side, to + side, from + side}, {});
        lights.end();
        ASSERT_EQ(list.targets().size(), 1u) << line;
        float lowest = 0;
        for (const engine::Vertex& corner : list.targets()[0].list->vertices()) lowest = std::max(lowest, corner.y);
        EXPECT_GT(lowest, 300) << line << ": it comes near";
        EXPECT_LT(lowest, 5000) << line;
    }
}

TEST_F(FightTest, ABlowInAJumpShowsOnTheFloorBelow) {
    stands_in = &places[2];
    ASSERT_GT(stands_in->floor.height, 0);
    live.go_to(*stands_in);
    const engine::Vec2 lift = places.lift().exit;
    live.own().stand({lift.x, stands_in->floor.height, lift.y}, 0);
    play();
    ASSERT_FALSE(live.own().airborne());
    ASSERT_TRUE(fight.press(Action::jump));
    play(12);
    ASSERT_TRUE(live.own().airborne());
    ASSERT_TRUE(fight.press(Action::strike));
    play(4);
    ASSERT_FALSE(list.targets().empty());
    const auto& corners = list.targets()[0].list->vertices();
    EXPECT_TRUE(std::ranges::any_of(corners, [](const engine::Vertex& corner) {
        return corner.x > 0 && corner.x < 640 && corner.y > 0 && corner.y < 360;
    }));
}

TEST_F(FightTest, WhatHappenedShowsOnce) {
    const std::size_t calm = seen();
    const auto event = [&](const char* id, const char* kind) -> Json {
        return {{"id", id},       {"kind", kind}, {"actorId", actor}, {"targetId", "mob"},
                {"x", place().x}, {"y", 0.5},     {"z", place().z},   {"at", at()}};
    };
    tell("world_combat_events_v1", {});
    const Json hit = event("a", "hit"), heal = event("b", "heal");
    for (const Json& happened : {hit, heal}) {
        tell("world_combat_events_v1", {happened});
        play(6);
        EXPECT_GT(seen(), calm) << happened["kind"];
        play(70);
        EXPECT_EQ(seen(), calm);
        tell("world_combat_events_v1", {happened, event("c", "whiff")});
        play(6);
        EXPECT_EQ(seen(), calm) << "known";
    }
    tell("world_combat_events_v1", {event("d", "heal")});
    fight.lose_world();
    play(6);
    EXPECT_LE(seen(), calm) << "nothing of it is left";
}

TEST_F(FightTest, NoShotsAreSeenOfThoseWhoArent) {
    const std::size_t calm = seen();
    const Json shot = {{"abilityId", "pulse"},
                       {"origin", {{"x", place().x}, {"y", 0.7}, {"z", place().z - 2}}},
                       {"direction", {{"x", 1}, {"y", 0}, {"z", 0}}},
                       {"range", 7},
                       {"speed", 1},
                       {"travelled", 0},
                       {"launchedAt", at()},
                       {"expiresAt", at() + 7000}},
               state = {{"health", 100}, {"projectiles", {shot}}};
    const std::string other(32, 'b');
    tell("world_combat_actors_v1", {{{"actorId", other}, {"state", engine::write_json(state)}}});
    play(6);
    EXPECT_EQ(seen(), calm) << "on another floor";
    tell("world_players", {{{"actorId", actor}, {"x", place().x}, {"z", place().z}, {"motionRevision", 2}},
                           {{"actorId", other}, {"x", place().x}, {"z", place().z - 2}, {"motionRevision", 1}}});
    play(6);
    EXPECT_GT(seen(), calm);
}

TEST_F(FightTest, WhatAnEnemyThreatensIsSeenHoweverManyStrike) {
    const auto acts = [&](const Json& action) {
        Json state = {{"health", 100}, {"x", place().x}, {"z", place().z - 9}, {"action", action}};
        state["action"].update({{"startedAt", at()}, {"activeAt", at() + 800}, {"endAt", at() + 2000}});
        return engine::write_json(state);
    };
    std::vector<Json> players = {
        {{"actorId", actor}, {"x", place().x}, {"z", place().z}, {"motionRevision", 2}, {"updatedAt", 3}}};
    std::vector<Json> fighters;
    for (int i = 0; i < 30; ++i) {
        const std::string other = fmt::format("{:032}", i);
        players.push_back({{"actorId", other}, {"x", place().x}, {"z", place().z - 3}, {"updatedAt", 3}});
        fighters.push_back({{"actorId", other}, {"state", acts({{"abilityId", "punch"}, {"variantId", "ground"}})}});
    }
    tell("world_players", players);
    tell("world_combat_actors_v1", fighters);
    play(2);
    const std::size_t before = seen();
    tell("world_combat_enemies_v1",
         {{{"id", "slime"}, {"state", acts({{"id", "bite"}, {"range", 2.2}, {"coneDegrees", 80}})}}});
    play(2);
    EXPECT_GT(seen(), before);
}

TEST_F(FightTest, OneBlowFollowsTheOther) {
    ASSERT_TRUE(fight.press(Action::strike));
    play(8);
    ASSERT_TRUE(fight.press(Action::strike));
    std::string last = live.own().clip().data();
    for (int frame = 0; frame < 40 && last != "combat_slash_2"; ++frame) {
        play();
        last = live.own().clip();
        EXPECT_NE(last, "idle") << "at ease between them, in frame " << frame;
    }
    EXPECT_EQ(last, "combat_slash_2");
}

TEST_F(FightTest, AHitIsFeltAndAHealIsNone) {
    const auto tell_event = [&](const char* id, const char* kind) {
        tell("world_combat_events_v1", {{{"id", id},
                                         {"kind", kind},
                                         {"targetId", actor},
                                         {"damage", 5},
                                         {"x", place().x},
                                         {"z", place().z},
                                         {"at", at()}}});
        play(2);
    };
    tell("world_combat_events_v1", {});
    tell_event("a", "heal");
    EXPECT_EQ(live.own().jolt(), Jolt());
    tell_event("b", "hit");
    EXPECT_TRUE(live.own().jolt().struck);
    EXPECT_EQ(live.own().jolt().shift.length(), 3);
    play(3);
    EXPECT_TRUE(live.own().jolt().struck) << "it stays red a little longer";
    EXPECT_EQ(live.own().jolt().shift.length(), 0);
    play(2);
    EXPECT_EQ(live.own().jolt(), Jolt());
}

TEST_F(FightTest, TheFallenLieUntilTheyAreRevived) {
    EXPECT_FALSE(fight.fallen());
    say_own({{"health", 0}, {"recoverAt", at() + 4500}});
    play();
    EXPECT_TRUE(fight.fallen());
    const engine::Vec3 grave = place();
    for (int i = 0; i < 20; ++i) pass(0.016, {1, 0});
    EXPECT_EQ(place(), grave);
    EXPECT_EQ(live.own().clip(), "combat_fall");
    say_own();
    play();
    EXPECT_FALSE(fight.fallen());
}

TEST_F(FightTest, TakingTheSecondFormLeavesNoTimeForAnythingElse) {
    EXPECT_FALSE(fight.busy() || fight.since_burst(actor));
    say_own({{"burstUntil", at() + fight.combat().rules().book().burst().lasts_ms}});
    play(20);
    EXPECT_TRUE(fight.busy());
    play(60);
    EXPECT_FALSE(fight.busy());
    EXPECT_NEAR(fight.since_burst(actor).value_or(0), 1.3, 0.2);
}

TEST_F(FightTest, ADashGoesWhereOneLooks) {
    const engine::Vec3 before = place();
    ASSERT_TRUE(fight.press(Action::dash));
    play(24);
    EXPECT_GT((place() - before).length(), 2);
    play(20);
    const engine::Vec3 after = place();
    play(10);
    EXPECT_EQ(place(), after);
}

}  // namespace
}  // namespace game
