#include "game/hud/first_steps.h"

#include "tests/support/feature_test.h"

namespace game {
namespace {

// Each hint is for somebody new, comes once, and only when it helps.
struct FirstStepsTest : FeatureTest {
    FirstStepsTest() {
        heard.push_back(connection->snapshot.connect([this](const Tables& tables) { combat.read(tables); }));
        enter();
        quickbar.take(
            Inventory::read(*engine::parse_json(R"({"items":[{"id":"p1","kind":"hp_potion","quantity":2}]})")));
    }
    bool says(std::string_view hint) {
        toasts.update(10);
        first_steps.update(moment(1), &owned);
        game.player.frame();
        return game.player.sees(hint);
    }

    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    const ItemParts items{.catalog = *ItemCatalog::load(package), .cards = *CardPolicy::load(package)};
    KeyBindings bindings{*KeyBindings::Definition::load(package), user_files};
    WorldClock world_clock{clock};
    CombatController combat{*connection, world_clock, *CombatRules::load(package), [] {}};
    Toasts toasts{game.services().ui, interface->theme};
    Prompt prompt{game.services().ui, interface->theme};
    const Foreground front{game.services(), *interface, toasts, prompt};
    Quickbar quickbar{front, *QuickbarPolicy::load(package), items, bindings, *connection, combat, {}};
    FirstSteps first_steps{front, *connection, combat, quickbar, bindings};
    Inventory owned;
};

TEST_F(FirstStepsTest, WhoeverStandsStillIsToldHowToWalk) {
    constexpr char keys[] = "Walk with WASD or the arrow keys. Shift makes you run.",
                   stick[] = "Walk with the stick. Push it all the way to run.";
    struct Case {
        const char* who;
        std::int64_t experience;
        double steps;  // metres
        const char* hint;
        bool told, touch = false;
        std::map<engine::Key, std::string> printed = {};
    };
    for (const Case& c : {Case{"is new", 0, 0, keys, true},
                          {"is new on a phone", 0, 0, stick, true, true},
                          {"is new in France",
                           0,
                           0,
                           "Walk with ZQSD or the arrow keys. Shift makes you run.",
                           true,
                           false,
                           {{engine::Key::w, "Z"}, {engine::Key::a, "Q"}}},
                          {"is new, and walks", 0, 2, keys, false},
                          {"has played before", 8, 0, keys, false}}) {
        FirstSteps hints(front, *connection, combat, quickbar, bindings);
        game.host->printed = c.printed;
        game.player.set_screen({.touch = c.touch});
        owned.progress.experience = c.experience;
        self = {};
        int times = 0;
        for (int second = 0; second < 12; ++second) {
            toasts.update(10);
            hints.update(moment(1), &owned);
            game.player.frame();
            times += game.player.sees(c.hint);
            self.x = c.steps;
        }
        EXPECT_EQ(times, c.told) << c.who;
    }
}

TEST_F(FirstStepsTest, WhoeverChoseOtherKeysToWalkKnowsThem) {
    ASSERT_TRUE(bindings.assign(Action::up, engine::Key::i));
    for (int second = 0; second < 12; ++second) EXPECT_FALSE(says("Walk with"));
}

TEST_F(FirstStepsTest, ACharacterIsGreetedOnce) {
    constexpr char greeting[] = "Fennel: Hello, Davoz. That's our word for people.";
    const auto greeted_on_entry = [&] {
        FirstSteps anew(front, *connection, combat, quickbar, bindings);
        toasts.update(10);
        anew.update(moment(1), &owned);
        game.player.frame();
        return game.player.sees(greeting);
    };
    combat.take_resources({{"health", combat.own().max_health}, {"mana", 1}});  // or there is other news
    EXPECT_TRUE(greeted_on_entry());
    EXPECT_FALSE(greeted_on_entry());
    (void)game.services().user_files.write_json("greeted-v1.json", {{"accountId", "somebody else"}});
    EXPECT_TRUE(greeted_on_entry());
}

TEST_F(FirstStepsTest, WhoeverIsBadlyHurtIsShownThePotion) {
    constexpr char hint[] = "Hurt? The red potion is for that.";
    const double whole = combat.own().max_health;
    combat.take_resources({{"health", whole * 0.6}, {"mana", 1}});
    EXPECT_FALSE(says(hint));
    combat.take_resources({{"health", whole * 0.2}, {"mana", 1}});
    owned.progress.level = 9;
    EXPECT_FALSE(says(hint));
    owned.progress.level = 1;
    EXPECT_TRUE(says(hint));
    EXPECT_FALSE(says(hint));
}

TEST_F(FirstStepsTest, TheHintForTheStarGoesOnceItIsPressed) {
    constexpr char hint[] = "The star is full. Press it.";
    const auto charge = [&](double energy) {
        tell("world_combat_actors_v1",
             {{{"actorId", actor}, {"state", engine::write_json({{"health", 100}, {"energy", energy}})}}});
    };
    const double full = combat.rules().book().burst().cost;
    owned.progress.experience = 8;
    charge(full - 1);
    EXPECT_FALSE(says(hint));
    charge(full);
    EXPECT_TRUE(says(hint));
    charge(0);
    first_steps.update(moment(0.1), &owned);
    EXPECT_FALSE(game.player.sees(hint));
}

}  // namespace
}  // namespace game
