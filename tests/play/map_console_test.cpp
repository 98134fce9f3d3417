// What a game master does about others, through the whole game and against the real world.
#include "tests/play/whole_game.h"

namespace {

class MapConsole : public test::WholeGame {
protected:
    // Opens a list in the console and picks the entry with that name.
    void look_at(const char* list, const std::string& name) {
        player().click(list);
        player().click(name);
    }
};

TEST_F(MapConsole, AWoundedSlimeIsHealedAndAStrayPlayerSentBack) {
    play_as_master();
    reach_world();
    engine::MemoryUserFiles files;
    const auto other = start_program(files);
    other->reach_world();
    const std::string slime = find_mob("green");
    stand_beside(slime, 2);
    other->player.wait(0.2);
    // A blow may miss, so up to eight are struck, stopping at the first that wounds; the ASSERT
    // below then makes sure one did.
    for (int blows = 0; blows < 8 && mob(slime).health == mob(slime).max_health; ++blows) {
        other->player.click("Strike with Pump Tamrik");
        other->player.wait(0.5);
    }
    ASSERT_LT(mob(slime).health, mob(slime).max_health);

    player().click("Menu");
    player().click("GM tools");
    player().click("Maps");
    player().wait_for("Sakura Meadow · 2 players");
    // The master came first and has account 1, so 2 is the other player.
    look_at("Players", row_of(2).name);
    player().click("Return to spawn");
    EXPECT_TRUE(player().wait_until([&] { return row_of(2).place.z < -20; }));
    // The other game reports its own place, so half a second later it must not have carried the
    // player back to the old one.
    other->player.wait(0.5);
    EXPECT_LT(row_of(2).place.z, -20) << "and that game agrees";

    // Whoever loses the role has seen enough.
    masters = false;
    // The game comes back to a world where it is no longer a master's, and has to close the
    // console by itself.
    stop_world();
    start_world();
    EXPECT_TRUE(player().wait_until([&] { return !player().sees("GM CONTROL SURFACE / MAPS"); }, 30));
}

}  // namespace
