// How the feet follow the hands, whatever the view and the rest of the game do meanwhile.
#include "tests/play/whole_game.h"

namespace {

using engine::Key;
using engine::Vec2;

class Walking : public test::WholeGame {
protected:
    // The next metre that the world sees the character go, in x and z: however fast this machine is.
    Vec2 way() {
        const local_world::Point before = row_of().place;
        const auto gone = [&] {
            const local_world::Point now = row_of().place;
            return Vec2(now.x - before.x, now.z - before.z);
        };
        EXPECT_TRUE(player().wait_until([&] { return gone().length() >= 1; }, 20));
        return gone();
    }
    bool stands() {
        return player().wait_until([&] { return row_of().clip == "idle"; }, 20);
    }
    // The left thumb pushes the stick that far, and stays there.
    void push(Vec2 way) {
        player().set_screen({.width = 1280, .height = 720, .touch = true});
        constexpr Vec2 stick{104, 634};
        player().touch(0, stick);
        player().slide(0, stick + way);
    }
    void tap(std::string_view control) {  // with the right one
        player().touch(1, running->application.services().ui.find(control)->global_rect().center());
        player().lift(1);
    }
    // Turns the view twice by a quarter, and the character goes on as before.
    void turn_around(const std::function<void()>& turn) {
        const Vec2 before = way();
        for (int quarter = 0; quarter < 2; ++quarter) {
            turn();
            for (const Vec2 went : {way(), way()})  // while it turns, and after that
                EXPECT_GT(went.x * before.x + went.y * before.y, 0.9 * went.length() * before.length()) << quarter;
        }
    }
    bool runs(std::int64_t visitor = 1) {
        player().press(Key::d);
        const bool seen = player().wait_until([&] { return row_of(visitor).clip == "jog"; }, 2);
        player().release(Key::d);
        return seen;
    }
};

TEST_F(Walking, GoesOnWhileTheViewTurns) {
    reach_world();
    player().press(Key::d);
    turn_around([&] { player().click("Drag to rotate"); });
    player().release(Key::d);

    stand_at({-20010, 0, 9});
    push({56, 0});
    turn_around([&] { tap("Drag to rotate"); });
    player().lift(0);
}

TEST_F(Walking, GoesOnBehindADoor) {
    reach_world();
    stand_at({-20000, 0, -25.5});
    push({0, -56});
    player().wait_for("Enter Tamrik Corp");
    tap("Enter Tamrik Corp");
    player().wait_for("Exit Tamrik Corp");
    EXPECT_LT(way().y, -0.8);
    player().lift(0);
    EXPECT_TRUE(stands());

    push({0, 56});  // out again: the view has turned, but not the way
    player().wait_for("Exit Tamrik Corp");
    tap("Exit Tamrik Corp");
    player().wait_for("Enter Tamrik Corp");
    EXPECT_GT(way().y, 0.8);
    player().lift(0);
}

TEST_F(Walking, TheRightThumbActsAsItComesDown) {
    reach_world();
    push({56, 0});
    player().touch(1, running->application.services().ui.find("Jump")->global_rect().center());
    EXPECT_TRUE(player().wait_until([&] { return row_of().place.y > 0.2; }, 1));
    player().lift(1);
}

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
    player().click("Cancel");
    EXPECT_TRUE(runs());
    player().click("Menu");
    player().click("Log out");
    player().click("Log out all the same");
    player().wait_for("Continue", 30);
    reach_world();
    EXPECT_FALSE(runs(2)) << "somebody else";
}

}  // namespace
