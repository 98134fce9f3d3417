// A jump between the player's key, the rules of a fight and the ground.
#include "game/effects/fight.h"
#include "tests/game/live/live_session.h"
#include "tests/support/headless_game.h"

namespace game {
namespace {

struct JumpTest : LiveSession {
    JumpTest() {
        heard.push_back(connection->snapshot.connect([this](const Tables& tables) { fight.read(tables); }));
        enter();
        const engine::Bytes here =
            row("world_players", {{"actorId", actor}, {"x", -20012}, {"z", 4}, {"motionRevision", 2}});
        say("TransactionUpdate", change("world_players", here, own_player(0)));
        const char* const fit = R"({"health":100,"maxHealth":100,"stamina":30,"maxStamina":100,"mana":5,"maxMana":5})";
        say("TransactionUpdate",
            change("world_combat_actors_v1", own_fighter(fit), own_fighter(R"({"health":5,"mana":5,"maxMana":5})")));
        connection->update();
        heard_by_world();
    }
    int asked() {  // the world, for a jump
        const auto sent = heard_by_world();
        return static_cast<int>(std::count(sent.begin(), sent.end(), "combat_action_v_1"));
    }

    test::HeadlessScreen screen{*this};
    engine::Documents documents{package};
    WorldClock world_clock{clock};
    Fight fight{*connection, world_clock, live, Fight::Parts::read(documents)};
};

TEST_F(JumpTest, OnePressedJustBeforeLandingFollowsTheLast) {
    ASSERT_TRUE(documents.sound());
    ASSERT_TRUE(fight.press(Action::jump));
    double last = 0;
    do {
        last = place().y;
        pass(0.016);
    } while (place().y > last || place().y > 0.2);
    EXPECT_EQ(asked(), 1);
    EXPECT_TRUE(fight.press(Action::jump));
    EXPECT_EQ(asked(), 0) << "not before it takes off";
    for (int i = 0; i < 10; ++i) pass(0.016);
    EXPECT_GT(place().y, 0.1);
    EXPECT_EQ(asked(), 1);
}

}  // namespace
}  // namespace game
