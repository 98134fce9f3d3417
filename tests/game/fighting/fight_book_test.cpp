#include "game/fighting/fight_book.h"

#include <gtest/gtest.h>

namespace game {
namespace {

struct FightBookTest : testing::Test {
    const FightBook book = *FightBook::load(engine::FolderPackage({"data"}));
};

TEST_F(FightBookTest, VerbsFindTheirAbilities) {
    const CombatAccess fists, sword{.weapon = "tamrik"}, great{.weapon = "tamrik", .burst = true},
        blaster{.weapon = "pixel_blaster"}, royal{.weapon = "tamrik", .full_set = true}, odd{.weapon = "spoon"};
    struct Case {
        const char* verb;
        CombatAccess access;
        const char* ability;
    };
    for (const Case& c : std::vector<Case>{
             {"light", fists, "punch"},
             {"light", sword, "tamrik-strike"},
             {"light", odd, ""},
             {"light", great, "tamrik-bankai-wave"},
             {"fire", great, "tamrik-bankai-wave"},
             {"fire", blaster, "blaster-shot"},
             {"fire", sword, ""},
             {"burst", sword, ""},
             {"burst", fists, "overdrive"},
             {"skill", sword, "pulse"},
             {"skill", {.equipped_skill = "zephrane"}, "pulse"},
             {"skill", {.owned = {"zephrane"}, .equipped_skill = "zephrane"}, "zephrane"},
             {"skill:kick", blaster, "kick"},
             {"skill:punch", fists, ""},
             {"skill:zephrane", fists, ""},
             {"skill:pulse", royal, ""},
             {"light", royal, "royal-tamrik-shot"},
             {"heavy", royal, "royal-tamrik-volley"},
             {"burst", {.weapon = "lightsaber", .full_set = true}, "gate-of-tamriks"},
         }) {
        const Ability* found = book.abilities().resolve(c.verb, c.access);
        EXPECT_EQ(found ? found->id : "", c.ability) << c.verb << " with " << c.access.weapon;
    }
    EXPECT_FALSE(book.abilities().full_set(255)) << "nobody owns all of it";
}

TEST_F(FightBookTest, WeaponsChangeTheNumbers) {
    const auto blow = [&](const char* weapon, const char* verb, int combo) {
        return book.abilities().resolve(verb, {.weapon = weapon})->ground.blow(combo);
    };
    EXPECT_EQ(blow("", "light", 0).damage, 4) << "4.2";
    EXPECT_EQ(blow("tamrik", "light", 3).damage, 11);
    EXPECT_EQ(blow("lightsaber", "light", 3).damage, 13) << "12.65";
    EXPECT_EQ(blow("tamrik", "light", 3).stamina, 10);
    EXPECT_EQ(blow("tamrik", "skill:kick", 2).damage, 5) << "no series";
    EXPECT_LT(book.abilities().resolve("light", {})->ground.range,
              book.abilities().resolve("light", {.weapon = "tamrik"})->ground.range);
}

TEST_F(FightBookTest, ASeriesGoesOnByTheSameAbility) {
    const CombatAccess sword{.weapon = "tamrik"};
    struct Case {
        const char* verb;
        Series last;
        int combo;
    };
    for (const Case& c : std::vector<Case>{
             {"light", {}, 0},
             {"light", {"tamrik-strike", 0, 0}, 1},
             {"light", {"tamrik-strike", 3, 0}, 0},
             {"light", {"tamrik-strike", 1, -200}, 2},  // it waits for the end
             {"light", {"tamrik-strike", 1, 600}, 2},
             {"light", {"tamrik-strike", 1, 601}, 0},
             {"light", {"punch", 1, 0}, 0},  // with other hands
             {"heavy", {"break", 0, 0}, 0},
         })
        EXPECT_EQ(book.strike(c.verb, sword, false, c.last)->combo, c.combo)
            << c.verb << " after " << c.last.ability << " " << c.last.combo << ", " << c.last.rested_ms;
}

TEST_F(FightBookTest, AStrikeHasItsTimesAndItsLimb) {
    const Strike cross = *book.strike("light", {}, false, {"punch", 0, 0});
    EXPECT_EQ(cross.limb_clip(), "combat_cross");
    EXPECT_EQ(cross.move->active_at, 150);
    EXPECT_EQ(cross.move->active_end, 217) << "whole milliseconds, each part rounded by itself";
    EXPECT_EQ(cross.move->end_after_hit, 434);
    EXPECT_EQ(cross.move->end_after_miss, 550);
    EXPECT_FALSE(cross.in_air());
    EXPECT_TRUE(book.strike("light", {}, true)->variant->smash);
    EXPECT_TRUE(book.strike("dodge", {}, false)->in_air()) << "a dash leaves the ground";
    EXPECT_EQ(book.strike("burst", {}, false), std::nullopt) << "no blow";
    EXPECT_EQ(book.strike("light", {.weapon = "spoon"}, false), std::nullopt);
}

}  // namespace
}  // namespace game
