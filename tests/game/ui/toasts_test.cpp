#include "game/ui/toasts.h"

#include <gtest/gtest.h>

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

// Somebody who presses a key five times a second reads once why it does nothing, and again in the next fight.
TEST_F(ToastsTest, DontRepeatThemselvesToOneWhoGoesOnPressing) {
    for (int press = 0; press < 100; ++press) {
        toasts.remind("Finish this blow first");
        EXPECT_EQ(says("Finish this blow first"), press * 0.2 < 4) << press;
        pass(0.2);
    }
    toasts.remind("Out of breath. Wait a moment");  // another reason is news
    EXPECT_TRUE(says("Out of breath. Wait a moment"));
    pass(10);
    toasts.remind("Out of breath. Wait a moment");
    EXPECT_TRUE(says("Out of breath. Wait a moment"));
}

TEST_F(ToastsTest, DontRemindOverNews) {
    toasts.remind("Finish this blow first");
    toasts.show("Sticky business · 1 / 6");
    toasts.remind("Out of breath. Wait a moment");
    EXPECT_TRUE(says("Sticky business · 1 / 6"));
    pass(5);
    toasts.remind("Out of breath. Wait a moment");
    EXPECT_TRUE(says("Out of breath. Wait a moment"));
}

TEST_F(ToastsTest, WhatIsAddedFollowsTheLast) {
    toasts.show("King Slime defeated!");
    toasts.add("New in your bag");
    pass(3.9);
    EXPECT_TRUE(says("King Slime defeated!"));
    pass(0.2);
    pass(0.2);
    EXPECT_TRUE(says("New in your bag"));
    pass(4);
    pass(0.2);
    EXPECT_FALSE(says("New in your bag"));
}

TEST_F(ToastsTest, ACountdownMakesWayForOtherNewsAndNeverStandsStill) {
    toasts.count("free in 9s");
    toasts.count("free in 8s");
    EXPECT_TRUE(says("free in 8s"));
    toasts.show("Bag full");
    toasts.count("free in 7s");
    EXPECT_TRUE(says("Bag full"));
    pass(4.1);
    toasts.count("free in 3s");
    EXPECT_TRUE(says("free in 3s"));
    pass(1.1);
    EXPECT_FALSE(says("free in 3s"));
}

TEST_F(ToastsTest, OnUprightScreensWaitForAPromptButNotUntilTheyAreOld) {
    toasts.lay_out({.size = {720, 1560}}, 300);
    for (const double waited : {5.0, 11.0}) {
        toasts.show("Tamrik Corp · Lobby");
        toasts.update(waited, true);
        EXPECT_FALSE(says("Tamrik Corp · Lobby"));
        toasts.update(0.1);
        EXPECT_EQ(says("Tamrik Corp · Lobby"), waited < 10) << waited;
    }
    toasts.lay_out({.size = {1280, 720}}, 300);
    toasts.show("Tamrik Corp · Lobby");
    toasts.update(1, true);
    EXPECT_TRUE(says("Tamrik Corp · Lobby")) << "stands elsewhere";
}

}  // namespace
}  // namespace game
