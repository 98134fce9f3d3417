// A game master gives things away, and the answer is lost on its way.
#include "tests/play/whole_game.h"

namespace {

class ItemGrant : public test::WholeGame {
protected:
    void open_tool() {
        player().tap(engine::Key::escape);
        player().click("GM tools");
        player().click("Item Lookup");
    }
};

// The world carries out the grant but its answer never arrives, so the tool must keep the request
// and repeat the same one, even after a restart.
TEST_F(ItemGrant, WhoseAnswerIsLostIsFoundOnceInTheBagAfterARestart) {
    play_as_master();
    create_account();
    const std::int64_t before = owned("mana_potion");
    open_tool();
    player().wait_for("Select an item and recipient. Grants require confirmation.");
    player().click("Search items or stones…");
    // Typed in capitals and with a hyphen where the kind is mana_potion: the search has to find it
    // all the same.
    player().type("MANA-potion");
    player().wait_for("Tastes of blue.");
    // With `afterwards` the grant is done first and the 504 sent after it, which is why the bag
    // already holds one more below.
    server->inside([](const auto& workings) {
        workings.faults.answers["/api/gm/item-tools"] = {.status = 504, .body = "{}", .afterwards = true};
    });
    player().click("Grant item");
    player().click("Grant");
    player().wait_for("Use Retry saved grant to check the same request.");
    EXPECT_EQ(owned("mana_potion"), before + 1);

    play_as_master();  // the world and the game, started anew
    give_address(player());
    player().type(password);
    player().tap(engine::Key::enter);
    player().wait_for_line("ENTRY_CHARACTER_READY", 60);
    open_tool();
    player().wait_for("An earlier grant needs confirmation. Retry it safely.");
    player().click("Retry saved grant");
    player().wait_for("Granted 1 × Mana potion to ");
    EXPECT_TRUE(player().sees("Grant item"));
    // Still only one more. With 3 potions at first, both checks want 4; a retry taken for a new
    // grant would make it 5.
    EXPECT_EQ(owned("mana_potion"), before + 1);
}

}  // namespace
