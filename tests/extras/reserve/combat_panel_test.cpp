/*
 * Shows the fight panel in a game without a screen to check its texts, its button and how long
 * news stays, and looks up item actions in a small catalog.
 */
#include "extras/reserve/combat_panel.h"

#include "engine/ui/ui.h"
#include "engine/ui/window.h"
#include "extras/reserve/item_actions.h"
#include "tests/support/headless_game.h"

namespace reserve {
namespace {

TEST(CombatPanels, SayEachNewsForAMoment) {
    test::HeadlessGame game;
    std::string pressed;
    auto& window = game.services().ui.add<engine::Window>("Fight");
    auto& panel = window.add<CombatPanel>([&](const char* verb) { pressed = verb; });
    window.show_centered({320, 0});
    panel.show({.health = 50}, 0, 50, "");
    game.player.wait(0.1);
    EXPECT_TRUE(game.player.sees("Target: none"));
    EXPECT_TRUE(game.player.sees("Ready · confirmed by server"));
    game.player.click("Focus next");
    EXPECT_EQ(pressed, "focus");
    panel.say("Hit · -6");
    // News stays for more than 1.4 seconds and less than 1.7, the sum of both waits.
    game.player.wait(1.4);
    EXPECT_TRUE(game.player.sees("Hit · -6"));
    game.player.wait(0.3);
    EXPECT_FALSE(game.player.sees("Hit · -6"));
}

TEST(ItemActions, AreThoseOfTheCatalog) {
    const engine::Json catalog = *engine::parse_json(
        R"({"kinds":{"hat":{"actions":{"equipped":[{"id":"take-off"}],"bag":[{"id":"wear"},{"id":"drop"}]}},"nut":{}}})");
    // The first action listed for the place counts: wear comes before drop. A kind without actions
    // gives one with the id none, not an error.
    EXPECT_EQ(first_action(catalog, "hat", false)["id"], "wear");
    EXPECT_EQ(first_action(catalog, "hat", true)["id"], "take-off");
    EXPECT_EQ(first_action(catalog, "nut", true)["id"], "none");
}

}  // namespace
}  // namespace reserve
