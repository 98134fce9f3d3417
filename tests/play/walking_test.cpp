// How the feet follow the hands, whatever the view and the rest of the game do meanwhile.
#include "tests/play/whole_game.h"

namespace {

using engine::Key;

class Walking : public test::WholeGame {
protected:
    bool runs(std::int64_t visitor = 1) {
        player().press(Key::d);
        const bool seen = player().wait_until([&] { return row_of(visitor).clip == "jog"; }, 2);
        player().release(Key::d);
        return seen;
    }
};

TEST_F(Walking, WhoRunsRunsOnUntilLoggingOut) {
    reach_world();
    EXPECT_FALSE(runs());
    player().tap(Key::left_shift);
    EXPECT_TRUE(runs());
    player().click("Menu");
    player().click("Training");
    player().wait_for("BRACKENFOLD  /  TRAINING ROOM", 60);
    player().click("Menu");
    player().click("Return to starting area");
    player().wait_for_line("ENTRY_CHARACTER_READY", 60);
    EXPECT_TRUE(runs());
    player().click("Menu");
    player().click("Start screen");
    reach_world();
    EXPECT_TRUE(runs());
    player().click("Menu");
    player().click("Log out");
    player().wait_for("Continue", 30);
    reach_world();
    EXPECT_FALSE(runs(2)) << "somebody else";
}

}  // namespace
