// The own half of a fight above a world that the test plays.
#include "game/combat/combat_controller.h"
#include "tests/support/feature_test.h"

namespace game {
namespace {

using engine::Vec2;
using engine::Vec3;

struct CombatControllerTest : FeatureTest {
    CombatControllerTest() {
        heard.push_back(connection->snapshot.connect([this](const Tables& tables) {
            world_clock.read(tables, connection->actor_id());
            combat.read(tables);
        }));
        heard.push_back(combat.status_changed.connect([this](const std::string& text) { status = text; }));
        heard.push_back(combat.refused.connect([this](const Refusal& refusal) { status = refusal.text; }));
        enter();
        say("TransactionUpdate",
            change("world_combat_actors_v1", {}, own_fighter(R"({"health":5,"mana":5,"maxMana":5})")));
        say_own();
        (void)heard_by_world();
    }
    // The own state, as strong as can be unless it says otherwise.
    void say_own(const Json& fields = Json::object()) {
        Json state = {{"health", 100}, {"maxHealth", 100},  {"stamina", 100},
                      {"mana", 100},   {"updatedAt", at()}, {"loadout", {{"weapon", "tamrik"}}}};
        state.update(fields);
        tell("world_combat_actors_v1", {{{"actorId", actor}, {"state", engine::write_json(state)}}});
    }
    Json blow(int seq, double started, int combo = 0) const {
        return {{"seq", seq},
                {"skill", "light"},
                {"abilityId", "tamrik-strike"},
                {"variantId", "ground"},
                {"environment", "ground"},
                {"combo", combo},
                {"startedAt", started},
                {"activeAt", started + 150},
                {"activeEnd", started + 217},
                {"endAt", started + 550},
                {"combatFlowRevision", 1}};
    }
    double at() const { return 1000 + clock.seconds() * 1000; }  // milliseconds of the world
    bool ask(const char* verb) { return combat.request(verb, stance); }
    void pass(double ms) {
        clock.advance(ms / 1000);
        combat.update(ms / 1000, stance);
    }
    double pace() const { return combat.rules().clock.movement_multiplier(combat.own(), combat.world_ms()); }
    // Which part of which clip the own figure shows, in milliseconds.
    std::string shown() const { return shown(combat.own()); }
    std::string shown(const CombatState& state) const {
        const auto pose = combat.rules().clock.pose(state, combat.world_ms());
        return pose ? fmt::format("{} {:.0f}", pose->clip, pose->seconds * 1000) : "";
    }

    WorldClock world_clock{clock};
    int published = 0;
    CombatController combat{*connection, world_clock, *CombatRules::load(package), [this] { ++published; }};
    const AimModel::FindHulls nothing_hides = [](Vec3, Vec3, HullSweep::Hulls&) {};
    CombatController::Stance stance{
        .direction = {0, 1}, .revision = 3, .map_id = "meadow", .find_hulls = nothing_hides};
    std::string status;
};

TEST_F(CombatControllerTest, ABlowBeginsWithThePressAndTheAnswerMovesNothing) {
    EXPECT_EQ(shown(), "");
    ASSERT_TRUE(ask("light"));
    EXPECT_THAT(heard_by_world(), testing::ElementsAre("combat_action_v_1"));
    EXPECT_EQ(published, 1) << "the world knows where it is struck from";
    EXPECT_EQ(shown(), "combat_slash_1 0");
    EXPECT_LT(pace(), 1);
    pass(120);
    EXPECT_EQ(shown(), "combat_slash_1 120");
    say_own({{"action", blow(7, at() - 30)}});  // it came late, and is on its way
    EXPECT_EQ(shown(), "combat_slash_1 120");
    pass(60);
    EXPECT_EQ(shown(), "combat_slash_1 180");

    Json hit = blow(7, at() - 90);
    hit.update({{"hitConfirmed", true}, {"hitAt", at()}, {"freezeUntil", at() + 70}});
    say_own({{"action", hit}});
    EXPECT_EQ(shown(), "combat_slash_1 180");
    pass(60);
    EXPECT_EQ(shown(), "combat_slash_1 180") << "felt";
    pass(30);
    EXPECT_EQ(shown(), "combat_slash_1 200");
}

TEST_F(CombatControllerTest, AnEarlyPressWaitsAndGoesOnInTheSeries) {
    ask("light");
    (void)heard_by_world();
    pass(20);
    ask("light");  // much too early: the world would refuse it
    pass(201);
    EXPECT_THAT(heard_by_world(), testing::IsEmpty());
    pass(319);
    EXPECT_EQ(shown(), "combat_slash_1 540");
    pass(10);
    EXPECT_EQ(shown(), "");
    ask("light");
    EXPECT_EQ(shown(), "combat_slash_2 0");
    pass(300);
    ask("light");
    pass(250);
    EXPECT_EQ(shown(), "combat_slash_3 0");
    pass(2000);
    ask("light");
    EXPECT_EQ(shown(), "combat_slash_1 0") << "too late to go on";
    pass(100);
    (void)heard_by_world();
    ask("light");
    for (int i = 0; i < 5; ++i) pass(40);
    EXPECT_THAT(heard_by_world(), testing::ElementsAre("combat_action_v_1")) << "kept until it could wait";
    ask("dodge");
    EXPECT_EQ(shown(), "combat_roll 0") << "in place of the rest";
}

TEST_F(CombatControllerTest, WhatTheWorldRefusesStops) {
    stance.on_foot = false;
    ask("light");
    EXPECT_EQ(shown(), "") << "nobody strikes from a mount";
    (void)heard_by_world();
    result("OkEmpty");
    stance.on_foot = true;
    ask("light");
    pass(50);
    (void)heard_by_world();
    result("Err", Json::binary({3, 0, 0, 0, 'N', 'o', '!'}));
    frame();
    EXPECT_EQ(shown(), "");

    say_own({{"stamina", 3}, {"regenAt", at() + 9999}});
    ask("light");
    EXPECT_EQ(shown(), "") << "it will be refused";
    say_own();
    ask("light");
    say_own({{"staggerUntil", at() + 500}, {"reaction", {{"startedAt", at()}, {"riseAt", at() + 400}}}});
    EXPECT_EQ(shown().substr(0, 11), "combat_fall");
    EXPECT_EQ(pace(), 0);
}

TEST_F(CombatControllerTest, APotionWhoseAnswerComesAfterTheFallRaisesNobody) {
    const auto drunk = [this](double health) { return Json{{"health", health}, {"mana", 50}, {"updatedAt", at()}}; };
    say_own({{"health", 10}});
    pass(50);
    const Json answer = drunk(45);
    combat.take_resources(answer);
    EXPECT_EQ(combat.own().health, 45) << "at once";
    pass(50);
    say_own({{"health", 0}, {"recoverAt", at() + 3000}});
    combat.take_resources(answer);
    EXPECT_FALSE(combat.own().alive());
}

TEST_F(CombatControllerTest, WhoeverRaisesTheGuardRestedHasAllTheirBreath) {
    pass(30'000);
    ASSERT_TRUE(ask("guard"));
    const CombatClock& rules = combat.rules().clock;
    EXPECT_NEAR(rules.stamina(combat.own(), combat.world_ms()), 100, 1);
    EXPECT_EQ(combat.jump_refusal(), "");
    pass(1000);
    EXPECT_LT(rules.stamina(combat.own(), combat.world_ms()), 95);
}

TEST_F(CombatControllerTest, NewsOfOthersLeavesTheOwnGuardUp) {
    const auto others = [this](int health) {
        tell("world_combat_actors_v1", {{{"actorId", actor}, {"state", R"({"health":100,"stamina":100})"}},
                                        {{"actorId", "bo"}, {"state", fmt::format(R"({{"health":{}}})", health)}}});
    };
    others(90);
    ask("guard");
    others(80);
    EXPECT_TRUE(combat.guard_held());
}

TEST_F(CombatControllerTest, TheGuardStaysAsPressedUntilTheWorldAnswers) {
    ask("guard");
    (void)heard_by_world();
    say_own({{"stamina", 90}});  // sent before the world knew
    EXPECT_TRUE(combat.guard_held());
    result("OkEmpty");
    frame();
    say_own({{"stamina", 95}});
    EXPECT_FALSE(combat.guard_held()) << "now it counts";

    ask("guard");
    (void)heard_by_world();
    result("Err", Json::binary({3, 0, 0, 0, 'N', 'o', '!'}));
    frame();
    EXPECT_FALSE(combat.guard_held());
}

TEST_F(CombatControllerTest, OnlyWhatOneCouldKnowIsExplained) {
    const auto refuse = [this](const char* reason) {
        (void)heard_by_world();
        Json bytes = {std::strlen(reason), 0, 0, 0};
        for (const char* letter = reason; *letter; ++letter) bytes.push_back(*letter);
        result("Err", Json::binary(bytes.get<std::vector<std::uint8_t>>()));
        frame();
    };
    ask("light");
    const std::string before = status;
    refuse("Finish this blow first");
    EXPECT_EQ(status, before) << "it was late, or the world was";
    say_own({{"stamina", 3}, {"regenAt", at() + 9999}});
    ask("light");
    refuse("Out of breath. Wait a moment");
    EXPECT_EQ(status, "Out of breath. Wait a moment");
}

TEST_F(CombatControllerTest, StrikesTurnToTheNearestEnemy) {
    tell("world_mobs", {{{"mobId", "meadow:green:1"}, {"x", 2}, {"health", 30}},
                        {{"mobId", "meadow:green:2"}, {"x", 0}, {"z", -1}, {"health", 0}}});
    ask("light");
    EXPECT_NEAR(combat.own().action->direction.x, 1, 1e-9);
    pass(100);
    ASSERT_TRUE(combat.aimed_at());
    EXPECT_EQ(combat.aimed_at()->position, Vec3(2, 0, 0));
    EXPECT_EQ(combat.aimed_at()->id, "meadow:green:1");
    tell("world_mobs", {{{"mobId", "meadow:green:3"}, {"x", 500}, {"health", 30}}});
    pass(100);
    EXPECT_FALSE(combat.aimed_at());
    stance.position.x = 499;  // where the world has put the character
    pass(100);
    ASSERT_TRUE(combat.aimed_at());
    EXPECT_EQ(combat.aimed_at()->position, Vec3(500, 0, 0));
}

TEST_F(CombatControllerTest, RequestsThatMakeNoSenseAreNotSent) {
    struct Case {
        const char *verb, *status;
    };
    for (const Case& c : std::vector<Case>{{"wave", "Unknown combat action"},
                                           {"skill:zephrane", "Skill unavailable for this loadout"},
                                           {"fire", ""}}) {
        status.clear();
        EXPECT_FALSE(ask(c.verb));
        EXPECT_EQ(status, c.status);
    }
    EXPECT_TRUE(ask("guard"));
    EXPECT_EQ(shown().substr(0, 12), "combat_guard");
    EXPECT_TRUE(ask("guard"));
    EXPECT_EQ(status, "Guard release sent · server confirmation pending");
    EXPECT_THAT(heard_by_world(), testing::ElementsAre("combat_action_v_1", "combat_action_v_1"));
    connection->disconnect_world("Gone");
    EXPECT_FALSE(ask("light"));
    EXPECT_EQ(status, "Connect before fighting");
}

TEST_F(CombatControllerTest, WhoHasFallenStaysDownWhileTheWorldIsAway) {
    const Json fall = {{"startedAt", at()}, {"fallUntil", at() + 500}, {"riseAt", at() + 2000}, {"endAt", at() + 2500}};
    say_own({{"health", 0}, {"reaction", fall}});
    pass(600);
    const std::string lies = shown();
    EXPECT_NE(lies, "");
    combat.lose_world();
    world_clock.lose_world();
    pass(60'000);
    EXPECT_EQ(shown(), lies);
    say_own({{"health", 5}});
    EXPECT_EQ(shown(), "");
}

TEST_F(CombatControllerTest, FriendsWhoHaveFallenStayDownWhileTheWorldIsAway) {
    const Json fall = {{"startedAt", at()}, {"fallUntil", at() + 500}, {"riseAt", at() + 2000}, {"endAt", at() + 2500}};
    const auto fighter = [](const char* id, const Json& state) -> Json {
        return {{"actorId", id}, {"state", engine::write_json(state)}};
    };
    const auto friend_shown = [&] {
        const CombatState* state = combat.fighter("friend");
        return state ? shown(*state) : "";
    };
    tell("world_combat_actors_v1", {fighter("friend", {{"health", 0}, {"reaction", fall}}),
                                    fighter("another", {{"health", 5}, {"guard", true}})});
    pass(600);
    const std::string lies = friend_shown();
    EXPECT_NE(lies, "");
    combat.lose_world();
    pass(60'000);
    EXPECT_EQ(friend_shown(), lies);
    EXPECT_EQ(combat.fighter("another"), nullptr) << "who knows";
    combat.read(connection->tables());
    EXPECT_THAT(friend_shown(), testing::StartsWith("combat_getup")) << "as the world says again";
    combat.lose_world();
    tell("world_combat_actors_v1", {});
    EXPECT_EQ(combat.fighter("friend"), nullptr) << "gone meanwhile";
}

TEST_F(CombatControllerTest, EventsHappenOnce) {
    const auto event = [&](const char* id, const char* kind, const char* skill) -> Json {
        return {{"id", id}, {"kind", kind}, {"skill", skill}, {"targetId", actor}, {"damage", 6}, {"at", at()}};
    };
    std::vector<std::string> news;
    const auto take = [&](const std::vector<Json>& rows) {
        tell("world_combat_events_v1", rows);
        for (const CombatEvent& e : combat.news()) news.emplace_back(e.id);
    };
    const Json old = event("a", "hit", ""), hit = event("b", "hit", ""), gel = event("c", "stop", "gel");
    take({old});
    take({old, hit});
    EXPECT_EQ(status, "hit · 6");
    take({hit, gel});
    EXPECT_TRUE(combat.held()) << "the feet are stuck";
    take({gel});
    EXPECT_THAT(news, testing::ElementsAre("a", "b", "c"));
    pass(601);
    EXPECT_FALSE(combat.held());

    combat.lose_world();
    news.clear();
    take({gel, hit});
    EXPECT_THAT(news, testing::IsEmpty()) << "what happened while away is past";

    take({});
    combat.lose_world();
    combat.read(connection->tables());  // where nothing has happened yet
    take({event("d", "heal", "")});
    EXPECT_THAT(news, testing::ElementsAre("d"));
}

TEST_F(CombatControllerTest, AVictoryIsWhoseBlowItWas) {
    int won = 0;
    heard.push_back(combat.won.connect([&] { ++won; }));
    const auto mobs = [&](int mine, int theirs) {
        tell("world_mobs", {{{"mobId", "mine"}, {"health", mine}}, {{"mobId", "theirs"}, {"health", theirs}}});
    };
    const auto blow = [&](const char* id, const std::string& by, const char* at_whom) -> Json {
        return {{"id", id}, {"kind", "hit"}, {"actorId", by}, {"targetId", at_whom}, {"at", at()}};
    };
    tell("world_combat_events_v1", {});
    mobs(30, 30);
    tell("world_combat_events_v1", {blow("a", actor, "mine"), blow("b", "another", "theirs")});
    mobs(24, 0);
    EXPECT_EQ(won, 0);
    mobs(0, 0);
    mobs(0, 30);
    EXPECT_EQ(won, 1);
}

TEST_F(CombatControllerTest, EveryActionIsReportedOnce) {
    std::vector<std::string> started;
    heard.push_back(combat.action_started.connect([&](const std::string& who, const CombatAction& action) {
        started.push_back(fmt::format("{} {} {}", who, action.seq, action.weapon_kind));
    }));
    const auto other = [&](int seq) {
        const Json state = {{"health", 5}, {"action", {{"seq", seq}, {"startedAt", 5}, {"endAt", 9}}}};
        tell("world_combat_actors_v1",
             {{{"actorId", "bo"}, {"state", engine::write_json(state)}}, {{"actorId", "x"}, {"state", "[1]"}}});
    };
    tell("world_equipment", {{{"actorId", "bo"}, {"lightsaber", true}}});
    tell("world_guns", {{{"actorId", "bo"}, {"equipped", true}}});
    other(1);
    other(1);
    other(2);
    EXPECT_THAT(started, testing::ElementsAre("bo 1 pixel_blaster", "bo 2 pixel_blaster"));
    EXPECT_FALSE(combat.fighter("x"));
}

}  // namespace
}  // namespace game
