#include <gtest/gtest.h>

#include "game/hud/medallion.h"
#include "game/hud/portrait_plate.h"
#include "game/live/belongings.h"
#include "tests/game/live/live_session.h"
#include "tests/support/headless_game.h"

namespace game {
namespace {

PortraitPolicy policy() {
    const auto loaded = PortraitPolicy::load(engine::FolderPackage({"data"}));
    EXPECT_TRUE(loaded) << loaded.error();
    return *loaded;
}

TEST(VitalsTest, SayWhatIsLeftAndWhatIsNotKnown) {
    struct Case {
        const char *state, *text;
        double ratio;
    };
    for (const Case& c : std::vector<Case>{{R"({"health":250,"maxHealth":200})", "200", 1},
                                           {R"({"health":0.2,"maxHealth":100})", "1", 0.002},
                                           {R"({"health":-3,"maxHealth":100})", "0", 0},
                                           {R"({"health":5,"maxHealth":0})", "—", 0},
                                           {R"({"health":"5","maxHealth":100})", "—", 0},
                                           {R"({"health":1e9,"maxHealth":1e9})", "999999", 1},
                                           {"null", "—", 0}}) {
        const Vitals vitals = Vitals::read(engine::JsonText(c.state).root(), {.level = -2, .experience = -1}, policy());
        EXPECT_EQ(label(vitals.hp, policy().largest_number), c.text) << c.state;
        EXPECT_DOUBLE_EQ(vitals.hp.ratio(), c.ratio) << c.state;
        EXPECT_EQ(vitals.level, 1);
        EXPECT_EQ(vitals.experience, 0);
    }
}

TEST(MedallionTest, HealthRisesOnTheLeftAndManaOnTheRight) {
    const PortraitPolicy rules = policy();
    const auto lit = [&](double health, double mana) {
        const engine::Image ring = draw_medallion(rules, health, mana);
        int left = 0, right = 0;
        for (int y = 0; y < ring.height; ++y)
            for (int x = 0; x < ring.width; ++x) {
                const std::uint8_t* pixel = ring.at(x, y);
                const bool red = pixel[0] > pixel[2] + 60, violet = pixel[2] > pixel[1] + 60;
                (x < ring.width / 2 ? left : right) += red || violet;
            }
        return std::pair(left, right);
    };
    const auto [all_left, all_right] = lit(1, 1);
    EXPECT_NEAR(all_left, all_right, 4);
    EXPECT_EQ(lit(0, 0), std::pair(0, 0));
    const auto [half, none_lit] = lit(0.5, 0);
    EXPECT_NEAR(half, all_left / 2, 8);
    EXPECT_EQ(none_lit, 0);
}

struct PlateTest : LiveSession {
    // What the screen says once the plate has heard of it.
    std::string read() {
        const ScreenMapping screen(view, {0, 0, 1280, 720}, {640, 430});
        plate.update(moment(screen, 0.2));
        game.player.frame();
        return game.player.screen_text();
    }
    void tell(const char* table, const engine::Bytes& now, const engine::Bytes& before = {}) {
        say("TransactionUpdate", change(table, now, before));
        connection->update();
    }

    test::HeadlessScreen game{*this};
    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    const PortraitPolicy rules = policy();
    PortraitPlate plate{game.services(), *interface, rules, wardrobe(), *connection, live};
};

TEST_F(PlateTest, TellsHowTheCharacterIsAndWhatIsWrong) {
    using testing::HasSubstr, testing::Not;
    EXPECT_THAT(read(), HasSubstr("HP — · MP —"));
    enter();
    tell("world_combat_actors_v1", own_fighter(R"({"health":41.2,"maxHealth":100,"mana":7,"maxMana":50})"),
         own_fighter(R"({"health":5,"mana":5,"maxMana":5})"));
    EXPECT_THAT(read(), AllOf(HasSubstr("HP 42 · MP 7"), Not(HasSubstr("Connected"))));

    const engine::Bytes donkey =
        row("world_mounts_v1", {{"actorId", actor}, {"mounted", true}, {"kind", "grey_donkey"}});
    tell("world_mounts_v1", donkey);
    EXPECT_THAT(read(), HasSubstr("Riding grey donkey · Menu → Dismount for Davoz skills"));
    tell("world_mounts_v1", {}, donkey);
    EXPECT_THAT(read(), Not(HasSubstr("Riding")));
    connection->status_changed.emit({"The world rests until noon"});
    EXPECT_THAT(read(), HasSubstr("The world rests until noon"));
}

TEST_F(PlateTest, WhatWasKnownStaysUntilTheWorldIsBackAndItsAnswerComesAtOnce) {
    replies["/api/inventory"] = ok(R"({"items":[],"progress":{"level":7,"totalExp":900}})");
    enter();
    Belongings belongings(*connection);
    const auto pass = [&](int frames) {
        for (; frames > 0; --frames) frame(), belongings.update(0.02);
        return read();
    };
    const std::string known = pass(4);
    EXPECT_THAT(known, testing::HasSubstr("Lv 7 · HP — · MP 5 · XP 900"));

    replies.erase("/api/inventory");
    belongings.refresh();  // a question that nobody answers any more
    line().state = engine::WebSocket::State::closed;
    EXPECT_THAT(pass(2), testing::StartsWith(known));
    replies["/api/inventory"] = ok(R"({"items":[],"progress":{"level":8,"totalExp":1000}})");
    for (int i = 0; i < 200 && sockets.lines.size() < 2; ++i) pass(1);
    EXPECT_THAT(pass(1), testing::StartsWith(known));
    enter();
    EXPECT_THAT(pass(4), testing::HasSubstr("Lv 8"));

    replies["/api/inventory"] = refused(500, R"({"error":"The bags are being counted"})");
    EXPECT_THAT(pass(550), testing::HasSubstr("The bags are being counted")) << "asked every ten seconds";
    const std::size_t asked = http.calls.size();
    pass(400);
    EXPECT_EQ(http.calls.size(), asked) << "no sooner";
    replies["/api/inventory"] = ok(R"({"items":[],"progress":{"level":8,"totalExp":1000}})");
    EXPECT_THAT(pass(150), testing::Not(testing::HasSubstr("counted")));
}

TEST_F(PlateTest, WhoIsTurnedAwayReadsWhyAndFindsTheBagAtOnceLater) {
    replies["/api/inventory"] = ok(R"({"items":[],"progress":{"level":7}})");
    const engine::HttpReply welcome =
        std::exchange(replies["/api/session"], refused(403, R"({"error":"Come back at noon"})"));
    connection->enter_scene(true);
    connection->connect_world();
    Belongings belongings(*connection);
    const auto pass = [&](int frames) {
        for (; frames > 0; --frames) frame(), belongings.update(0.02);
    };
    pass(10);
    EXPECT_EQ(log.back(), "Come back at noon");

    replies["/api/session"] = welcome;
    enter();
    pass(4);
    EXPECT_THAT(read(), testing::HasSubstr("Lv 7"));
}

TEST_F(PlateTest, ANewLevelIsAVictory) {
    enter();
    std::vector<std::string> won;
    const engine::Connection news = plate.won.connect([&](const Victory& victory) { won.push_back(victory.title); });
    const auto learn = [&](int level) {
        replies["/api/inventory"] = ok(fmt::format(R"({{"items":[],"progress":{{"level":{}}}}})", level));
        const Belongings asks(*connection);
        frame(0.02, 4);
        read();
    };
    learn(3);
    EXPECT_THAT(won, testing::IsEmpty()) << "that is how one came";
    learn(4);
    EXPECT_THAT(won, testing::ElementsAre("Level 4"));
}

}  // namespace
}  // namespace game
