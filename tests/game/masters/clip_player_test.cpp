/*
 * Drives a clip player by hand through opening, choosing, ticking and seeking, with a real avatar
 * supplying the clips and a gate deciding whether it may run. Time moves only when a test calls
 * tick, so positions can be checked exactly against the clip's length. A change of loadout or a
 * lost role is noticed on the following tick.
 */
#include "game/masters/clip_player.h"

#include "tests/support/scripted_world.h"
#include "tests/support/wardrobe.h"

namespace game {
namespace {

struct ClipPlayerTest : ScriptedWorld {
    // Members are built before this body runs, so gate and player already exist when the role
    // arrives and must pick it up afterwards. The loadout uses EXPECT because ASSERT macros can't
    // return from a constructor.
    ClipPlayerTest() {
        for (const char* account : {"/api/session", "/api/account"})
            replies[account] = ok(R"({"id":"u1","role":"game_master","registered":true})");
        enter();
        EXPECT_TRUE(avatar.set_loadout({.weapon = "tamrik"})) << avatar.error();
    }

    MasterGate gate{*connection};
    Avatar avatar{wardrobe()};
    ClipPlayer player{gate, avatar, {"front", "right"}};
};

TEST_F(ClipPlayerTest, OffersEveryClipOfTheBodyOnce) {
    ASSERT_TRUE(player.open(Facing::front));
    EXPECT_EQ(player.names().size(), avatar.look()->body().animations.size());
    EXPECT_TRUE(std::ranges::is_sorted(player.names()));
    EXPECT_EQ(player.selected(), "idle");
    EXPECT_EQ(player.pose()->facing, Facing::front);
    for (const std::string& name : player.names()) {
        EXPECT_TRUE(player.select(name));
        ASSERT_TRUE(player.clip()) << name;
        avatar.present(*player.pose());
        EXPECT_TRUE(avatar.picture()) << name;
    }
    EXPECT_FALSE(player.select("moonwalk"));
    ASSERT_TRUE(player.open(Facing::back_left));
    EXPECT_EQ(player.facing(), Facing::right) << "none of those offered";
}

TEST_F(ClipPlayerTest, PlaysOnceOrRoundAndRound) {
    ASSERT_TRUE(player.open(Facing::right));
    const double length = player.clip()->duration;
    ASSERT_TRUE(player.looping());
    // Looping carries the surplus over: length + 0.25 lands at 0.25, while the negative tick after
    // it changes nothing.
    player.tick(length + 0.25);
    EXPECT_NEAR(player.seconds(), 0.25, 1e-9);
    player.tick(-1);
    EXPECT_NEAR(player.seconds(), 0.25, 1e-9);
    player.set_looping(false);
    player.set_speed(0.5);
    // Speed scales the tick: 0.25 + 1 * 0.5 = 0.75.
    player.tick(1);
    EXPECT_NEAR(player.seconds(), 0.75, 1e-9);
    // At half speed this adds 1.5 lengths, so without looping it stops exactly at the end, where
    // frame_at must give the last frame and not one past it.
    player.tick(3 * length);
    EXPECT_EQ(player.seconds(), length);
    EXPECT_FALSE(player.playing());
    EXPECT_EQ(player.clip()->frame_at(player.pose()->seconds), player.clip()->frames.size() - 1);
    player.set_playing(true);
    EXPECT_EQ(player.seconds(), 0) << "anew";
    player.seek(-3);
    EXPECT_EQ(player.seconds(), 0);
    // Seeking past the end is clamped to the length and also stops playback, as running out does.
    player.seek(1000);
    EXPECT_EQ(player.seconds(), length);
    EXPECT_FALSE(player.playing());
}

TEST_F(ClipPlayerTest, BeginsAnewInOtherClothesAndEndsWithTheRole) {
    ASSERT_TRUE(player.open(Facing::right));
    player.select("walk");
    // Taken after select, so the later comparison shows only what ticks and the new loadout do to
    // the revision.
    const int list = player.revision();
    player.tick(0.1);
    EXPECT_EQ(player.revision(), list);
    ASSERT_TRUE(avatar.set_loadout({.weapon = "pixel_blaster"})) << avatar.error();
    player.tick(0.1);
    EXPECT_GT(player.revision(), list);
    EXPECT_EQ(player.selected(), "idle");

    connection->disconnect_world();  // which also ends the account's role
    player.tick(0.1);
    EXPECT_FALSE(player.active());
    EXPECT_FALSE(player.pose());
    EXPECT_FALSE(player.open(Facing::right));
    EXPECT_TRUE(avatar.clip("idle")) << "the character still moves by itself";
}

}  // namespace
}  // namespace game
