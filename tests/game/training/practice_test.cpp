#include "game/training/practice.h"

#include <gtest/gtest.h>

#include "game/training/training_policy.h"

namespace game {
namespace {

using Deed = Practice::Deed;

class PracticeTest : public testing::Test {
protected:
    static constexpr Practice::Target near{1, 0, true};

    template <class T>
    static T load() {
        auto read = T::load(engine::FolderPackage({"data"}));
        EXPECT_TRUE(read) << read.error();
        return *std::move(read);
    }
    // The damage of a blow, from the press to its end.
    std::optional<int> strike(Deed deed = Deed::strike, const Practice::Target& target = near) {
        EXPECT_TRUE(practice.press(deed));
        std::optional<int> damage;
        while (practice.busy())
            if (const auto landed = practice.advance(0.016, target)) {
                EXPECT_FALSE(damage) << "lands twice";
                damage = landed;
            }
        return damage;
    }

    const TrainingPolicy policy = load<TrainingPolicy>();
    const FightBook book = load<FightBook>();
    Practice practice{policy.practice, book};
};

TEST_F(PracticeTest, BlowsInARowAreASeries) {
    std::vector<int> damage, combos;
    for (int i = 0; i < 5; ++i) {
        damage.push_back(strike().value_or(0));
        combos.push_back(practice.state().action->combo);
    }
    EXPECT_EQ(combos, (std::vector{0, 1, 2, 3, 0}));
    EXPECT_EQ(damage, (std::vector{6, 6, 7, 11, 6}));
    practice.advance(policy.practice.combo_ms / 1000, near);
    strike();
    EXPECT_EQ(practice.state().action->combo, 0) << "after a pause";
    EXPECT_EQ(practice.hits(), 6);
    EXPECT_EQ(practice.target_health(), 400 - 42);
}

TEST_F(PracticeTest, ABlowLandsOnceWhereItReaches) {
    struct Case {
        const char* what;
        Practice::Target target;
        double frame;
        bool hits;
    };
    const Case cases[] = {{"before the player", near, 0.016, true},
                          {"in one long frame", near, 3, true},
                          {"too far", {2.1, 0, true}, 0.016, false},
                          {"too deep in the room", {1, 0.6, true}, 0.016, false},
                          {"behind the player", {1, 0, false}, 0.016, false}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        practice.reset();
        EXPECT_TRUE(practice.press(Deed::strike));
        for (double t = 0; t < 1; t += each.frame) practice.advance(each.frame, each.target);
        EXPECT_EQ(practice.hits(), each.hits);
    }
}

TEST_F(PracticeTest, SomeDeedsHaveToWait) {
    strike(Deed::pulse);
    EXPECT_FALSE(practice.press(Deed::pulse)) << "too soon after the last";
    EXPECT_TRUE(practice.press(Deed::strike));
    for (const Deed deed : {Deed::rest, Deed::guard, Deed::strike, Deed::burst})
        EXPECT_FALSE(practice.press(deed)) << "during a blow: " << static_cast<int>(deed);
    practice.advance(2, near);
    EXPECT_TRUE(practice.press(Deed::burst));
    EXPECT_FALSE(practice.press(Deed::strike)) << "while taking the other form";
    practice.advance(1, near);
    EXPECT_EQ(strike(), 9) << "half as much again";
}

TEST_F(PracticeTest, GearDecidesWhatIsPossible) {
    struct Case {
        const char* weapon;
        Mobility mobility;
        bool strikes, bursts;
    };
    const Case cases[] = {{"tamrik", Mobility::ground, true, true},   {"lightsaber", Mobility::ground, true, false},
                          {"none", Mobility::ground, true, false},    {"pixel_blaster", Mobility::ground, true, false},
                          {"tamrik", Mobility::flight, false, false}, {"tamrik", Mobility::cycle, false, false}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.weapon);
        practice.take(each.weapon, each.mobility);
        EXPECT_EQ(practice.press(Deed::burst), each.bursts);
        practice.take(each.weapon, each.mobility);
        EXPECT_EQ(practice.press(Deed::strike), each.strikes);
        EXPECT_EQ(practice.allows(Deed::guard), each.strikes);
    }
}

}  // namespace
}  // namespace game
