// Fights of whole games against the rules of the real world.
#include "game/world/world_room.h"
#include "tests/play/whole_game.h"

namespace {

// Tests here compare what a program believes, read by health_of(), with what mob() says, and bring
// about the moments in which the two could part.
class Fights : public test::WholeGame {
protected:
    // As that game knows it.
    static int health_of(const std::string& mob, Program& program) {
        // The cast to a reference throws if that program shows something other than the world, so
        // a wrong screen can't pass for a missing mob.
        auto& room = dynamic_cast<game::WorldRoom&>(*program.application.services().stage.current());
        const game::Table& mobs = room.connection().tables()["world_mobs"];
        const game::Row* row = mobs.find(mobs.column("mobId"), mob);
        // A mob unknown to the program gives -1, which differs from the health of any living one.
        return row ? static_cast<int>((*row)["health"].number()) : -1;
    }
};

TEST_F(Fights, AFirstOneIsWonAndALostOneForgiven) {
    reach_world();
    beat(find_mob("green"), [this] { player().click("Strike with Pump Tamrik"); });

    stand_beside(find_mob("horn"));  // and its friends are near
    player().tap(engine::Key::i);    // the bag, which closes by itself
    player().wait_for("Splat", 60);
    // Falling needs no key to get over: the message has to go by itself within 15 seconds, and the
    // strike after it must not bring up the old notice again.
    EXPECT_TRUE(player().wait_until([&] { return !player().sees("Splat"); }, 15));
    player().click("Strike with Pump Tamrik");
    player().wait(0.3);
    EXPECT_FALSE(player().sees("back on your feet"));
}

TEST_F(Fights, AConnectionThatBreaksInABlowLeavesNothingStuck) {
    reach_world();
    const std::string slime = find_mob("green");
    stand_beside(slime);
    player().wait(0.2);
    player().click("Strike with Pump Tamrik");
    // The connection is cut 0.05 seconds after the click, while the blow is still under way.
    player().wait(0.05);
    server->inside([](const auto& workings) { workings.faults.cut(); });
    player().wait_for_line("ENTRY_WORLD_READY", 30);
    player().wait(0.5);
    // The same slime has to be beaten to the end, which fails if the broken blow still blocks the
    // next.
    beat(slime, [this] { player().click("Strike with Pump Tamrik"); });
}

// The first tap strikes, and doesn't only close what another opened.
TEST_F(Fights, WhatAnEmptyCellOffersGivesWayToTheNextBlow) {
    reach_world();
    player().set_screen({.width = 1080, .height = 2400, .dots_per_inch = 420, .touch = true});
    player().wait(0.5);
    player().click(running->application.services().ui.find("Mana potion")->global_rect().center(), 2);
    player().touch("Clear slot");
    player().wait_for("Slot 2 updated");
    player().wait(0.5);
    const std::string slime = find_mob("green");
    // One touch, and the slime must have lost health within 3 seconds. Health is read anew each
    // time, so this works again on a wounded slime.
    const auto strikes = [&] {
        const int before = mob(slime).health;
        player().touch("Strike with Pump Tamrik");
        return player().wait_until([&] { return mob(slime).health < before; }, 3);
    };
    stand_beside(slime);
    player().wait(0.2);
    EXPECT_TRUE(strikes());
    player().wait(1);  // until one can strike again
    stand_beside(slime);
    player().touch("Potion 2");
    player().wait_for("CONSUMABLE SLOT 2");
    // The offer for the empty slot is still open here, and there is only one touch to get past it
    // and strike.
    EXPECT_TRUE(strikes());
    EXPECT_FALSE(player().sees("CONSUMABLE SLOT 2"));
}

TEST_F(Fights, TwoWhoStrikeTheSameSlimeSeeTheSameHealth) {
    reach_world();
    engine::MemoryUserFiles files;
    const auto other = start_program(files);
    other->reach_world();
    const std::string slime = find_mob("green");
    const int whole = mob(slime).health;
    stand_beside(slime, 1, 0.3f);
    stand_beside(slime, 2, -0.3f);
    // Both programs get a frame in turn, so neither falls behind: 0.7 seconds make about 42
    // rounds.
    const auto both_wait = [&](double seconds) {
        for (double left = seconds; left > 0; left -= 1.0 / 60) player().frame(), other->player.frame();
    };
    both_wait(0.3);
    // It stops at a third of the health, to leave a living slime to compare: one of 30 gets no
    // more blows at 10 or less.
    for (int blows = 0; blows < 8 && mob(slime).health > whole / 3; ++blows) {
        player().click("Strike with Pump Tamrik");
        other->player.click("Strike with Pump Tamrik");
        both_wait(0.7);
        EXPECT_EQ(health_of(slime, *running), mob(slime).health);
        EXPECT_EQ(health_of(slime, *other), mob(slime).health);
    }
    // Without this, two programs that agree on an untouched slime would pass.
    EXPECT_LT(mob(slime).health, whole);
}

}  // namespace
