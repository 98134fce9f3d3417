/*
 * Checks which message can be read at which moment, with time passed by hand in seconds through
 * update. News comes in by show and add, and reminders by remind, which gives way to news and does
 * not repeat itself within a fight. The last test also covers the place of the messages, by
 * windows or by the flag of update.
 */
#include "game/ui/toasts.h"

#include <gmock/gmock.h>

#include "engine/ui/ui.h"
#include "game/ui/interface.h"
#include "tests/support/headless_game.h"
#include "tests/support/scripted_world.h"

namespace game {
namespace {

struct ToastsTest : ScriptedWorld {
    test::HeadlessScreen game{*this};
    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    Toasts toasts{game.services().ui, interface->theme};

    bool says(std::string_view text) { return game.player.sees(text); }
    void pass(double seconds) { toasts.update(seconds); }
};

// Somebody who presses a key again and again reads once why it does nothing, and again in a later fight.
TEST_F(ToastsTest, RemindOnceInAFight) {
    const std::array<std::string, 2> reasons{"Finish this blow first", "Out of breath. Wait a moment"};
    std::vector<std::string> read;
    for (double second = 0; second < 120; second += 0.5) {
        // The reason changes every five seconds: at 7.5 it is 7 / 5 % 2 = 1, the second one. Both
        // are asked for again and again over two minutes, and a return of either would lengthen
        // the list.
        toasts.remind(reasons[int(second) / 5 % 2]);
        for (const std::string& reason : reasons)
            if (says(reason) && (read.empty() || read.back() != reason)) read.push_back(reason);
        pass(0.5);
    }
    EXPECT_THAT(read, testing::ElementsAreArray(reasons));
    // A minute without any reminder ends the fight, after which the first reason may be read
    // again.
    pass(60);
    toasts.remind(reasons[0]);
    EXPECT_TRUE(says(reasons[0]));
}

TEST_F(ToastsTest, DontRemindOverNews) {
    toasts.remind("Finish this blow first");
    toasts.show("Sticky business · 1 / 6");
    toasts.remind("Out of breath. Wait a moment");
    EXPECT_TRUE(says("Sticky business · 1 / 6"));
    pass(5);
    // The same words were turned away above while news was showing; that attempt must not count as
    // having been read.
    toasts.remind("Out of breath. Wait a moment");
    EXPECT_TRUE(says("Out of breath. Wait a moment"));
}

TEST_F(ToastsTest, WhatIsAddedFollowsTheLast) {
    toasts.show("King Slime defeated!");
    toasts.add("New in your bag");
    // Each message has about four seconds: at 3.9 the first still stands, at 4.3 the second has
    // followed, and 4.2 seconds later that is gone too.
    pass(3.9);
    EXPECT_TRUE(says("King Slime defeated!"));
    pass(0.2);
    pass(0.2);
    EXPECT_TRUE(says("New in your bag"));
    pass(4);
    pass(0.2);
    EXPECT_FALSE(says("New in your bag"));
}

TEST_F(ToastsTest, WaitWhileTheirPlaceIsCoveredButNotUntilTheyAreOld) {
    toasts.lay_out(HudSpace::of(game.services().display, interface->theme));
    auto& window = game.services().ui.add<engine::Window>();
    for (const bool by_window : {true, false})
        for (const double waited : {5.0, 11.0}) {
            toasts.show("Tamrik Corp · Lobby");
            game.player.frame();
            if (by_window) window.show_centered({600, 600});
            game.player.frame();
            // Covers the place in one of two ways: by the large window, or by the second argument
            // when no window is open. A wait of 5 seconds is survived and one of 11 is not, as the
            // limit lies at 10.
            toasts.update(waited, !by_window);
            EXPECT_FALSE(says("Tamrik Corp · Lobby"));
            window.hide();
            toasts.update(0.1);
            EXPECT_EQ(says("Tamrik Corp · Lobby"), waited < 10) << waited;
        }
    toasts.show("Tamrik Corp · Lobby");
    window.show_centered({600, 200});
    game.player.frame();
    toasts.update(1);
    EXPECT_TRUE(says("Tamrik Corp · Lobby")) << "beside the window it is read";
    window.show_centered({600, 600});
    // The small window is now on top but leaves the place free; the large one beneath it still
    // covers it, so looking at the top window alone would not do.
    game.services().ui.add<engine::Window>().show_centered({600, 200});
    game.player.frame();
    toasts.update(1);
    EXPECT_FALSE(says("Tamrik Corp · Lobby")) << "nor does a small one above it uncover it";
}

}  // namespace
}  // namespace game
