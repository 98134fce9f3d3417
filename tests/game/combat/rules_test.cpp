#include <fmt/format.h>
#include <gtest/gtest.h>

#include "game/combat/combat_rules.h"

namespace game {
namespace {

using engine::Vec3;

struct CombatRulesTest : testing::Test {
    static CombatState state(const char* json) { return CombatState::read(engine::JsonText(json).root()); }
    const CombatRules rules = *CombatRules::load(engine::FolderPackage({"data"}));
};

TEST_F(CombatRulesTest, PhasesFollowTheStamps) {
    using enum CombatPhase;
    const std::string blow = R"("action":{"skill":"light","activeAt":100,"activeEnd":200,"endAt":300)";
    struct Case {
        std::string state;
        double now;
        CombatPhase phase;
    };
    for (const Case& c : std::vector<Case>{
             {"{}", 50, ready},
             {R"({"guard":true})", 50, guard},
             {R"({"health":0,"staggerUntil":99})", 50, down},
             {R"({"staggerUntil":99,"hurtFreeze":{"until":99}})", 50, stagger},
             {R"({"hurtFreeze":{"until":99}})", 50, hitstop},
             {"{" + blow + "}}", 99, startup},
             {"{" + blow + "}}", 100, active},
             {"{" + blow + "}}", 200, recovery},
             {R"({"guard":true,)" + blow + "}}", 299, recovery},
             {R"({"guard":true,)" + blow + "}}", 300, guard},
             {"{" + blow + R"(,"freezeUntil":150}})", 120, hitstop},
             {R"({"action":{"skill":"dodge","freezeUntil":99,"endAt":99}})", 50, dodge},
         })
        EXPECT_EQ(CombatClock::phase(state(c.state.c_str()), c.now), c.phase) << c.state << " at " << c.now;
}

TEST_F(CombatRulesTest, AHitHoldsThePictureAndThenItGoesOn) {
    CombatState s = state(R"({"action":{"skill":"light","abilityId":"tamrik-strike","variantId":"ground",
        "environment":"ground","combo":0,"startedAt":0,"activeAt":150,"activeEnd":217,"endAt":504,
        "hitConfirmed":true,"hitAt":160,"freezeUntil":230}})");
    const auto at = [&](double now) { return rules.clock.pose(s, now)->seconds; };
    EXPECT_NEAR(at(150), 0.15, 1e-9);
    EXPECT_NEAR(at(160), 0.16, 1e-9);
    EXPECT_NEAR(at(225), 0.16, 1e-9) << "held";
    EXPECT_NEAR(at(270), 0.2, 1e-9) << "and on from there";
    EXPECT_NEAR(at(503), 0.55, 0.01) << "the clip is over when the shorter rest is";
    EXPECT_EQ(rules.clock.pose(s, 504), std::nullopt);
    EXPECT_EQ(rules.clock.pose(s, 0)->clip, "combat_slash_1");
}

TEST_F(CombatRulesTest, ABlowThatLandsWaitsForTheGround) {
    const auto at = [&](double now, const char* landing) {
        const std::string action =
            R"({"action":{"skill":"heavy","startedAt":0,"endAt":1200,"impactCondition":"landing")";
        return rules.clock.pose(state((action + landing + "}}").c_str()), now)->seconds;
    };
    EXPECT_NEAR(at(200, ""), 0.27, 1e-9);
    EXPECT_NEAR(at(900, ""), 0.64, 1e-9) << "with the arms up";
    EXPECT_NEAR(at(1000, R"(,"landingAt":1000)"), 0.64, 1e-9);
    EXPECT_NEAR(at(1100, R"(,"landingAt":1000)"), 0.72, 1e-9) << "half of the rest of 0.8 s";
}

TEST_F(CombatRulesTest, TheFallenLieAndGetUp) {
    const CombatState s = state(R"({"health":0,"recoverAt":10000})");
    EXPECT_EQ(rules.clock.pose(s, 5500)->clip, "combat_fall");
    EXPECT_NEAR(rules.clock.pose(s, 9000)->seconds, 0.6, 1e-9);
    EXPECT_EQ(rules.clock.pose(s, 9500)->clip, "combat_getup");
    EXPECT_EQ(rules.clock.movement_multiplier(s, 6000), 0);
}

TEST_F(CombatRulesTest, BodiesTurnAsTheirActionAllows) {
    const auto turn = [&](const char* json, double from, double to, double seconds) {
        return rules.clock.turning(state(json), 50).clamp(from, to, seconds);
    };
    EXPECT_EQ(turn("{}", 0, 2, 0), 2);
    EXPECT_EQ(turn(R"({"staggerUntil":99})", 0, 2, 1), 0);
    EXPECT_NEAR(turn(R"({"action":{"endAt":99}})", 3, -3, 0.01), 3.12, 1e-9) << "the short way";
    EXPECT_NEAR(turn(R"({"action":{"endAt":99}})", 3, -3, 1), 2 * engine::pi - 3, 1e-9);
    EXPECT_NEAR(turn(R"({"action":{"endAt":99,"yaw":1}})", 0, 2, 0), 1 - 3 * engine::pi / 4, 1e-9);
    // In the build whose strikes don't hold.
    for (const auto& [said, to] : {std::pair(R"({"action":{"skill":"light","endAt":99,"yaw":1}})", 2),
                                   {R"({"action":{"skill":"dodge","endAt":99}})", 0},
                                   {R"({"action":{"skill":"dodge","endAt":50}})", 2},
                                   {R"({"staggerUntil":99})", 0}})
        EXPECT_EQ(rules.clock.turning(state(said), 50, false).clamp(0, 2, 0), to) << said;
}

TEST_F(CombatRulesTest, AimsAtTheNearestThatCanBeSeen) {
    const Vec3 origin(10, 0, 10);
    const AimModel::Profile reach{.range = 3, .max_vertical_distance = 1};
    const auto mob = [&](const char* id, double dx, double dz, double health = 5, double y = 0) {
        return AimModel::Target{id, "", origin + Vec3(dx, y, dz), health};
    };
    const Hull wall{.x = 11, .z = 10, .half_width = 0.1, .half_length = 1, .bottom = 0, .top = 2};
    struct Case {
        const char* what;
        std::vector<AimModel::Target> targets;
        std::vector<Hull> hulls;
        const char* id;
    };
    for (const Case& c : std::vector<Case>{
             {"nearest", {mob("far", 2, 0), mob("near", 0, 1)}, {}, "near"},
             {"exactly in reach", {mob("a", 3, 0)}, {}, "a"},
             {"out of reach", {mob("a", 3.01, 0)}, {}, ""},
             {"a boss by its side", {{"a", "", origin + Vec3(3.5, 0, 0), 5, 1}, mob("b", 2.6, 0)}, {}, "a"},
             {"dead", {mob("a", 1, 0, 0)}, {}, ""},
             {"above", {mob("a", 1, 0, 5, 1.1)}, {}, ""},
             {"underfoot", {mob("a", 0.01, 0)}, {}, ""},
             {"as near: by name", {mob("b", 1, 0), mob("a", 0, 1)}, {}, "a"},
             {"behind a wall", {mob("hidden", 2, 0), mob("seen", 0, 2.5)}, {wall}, "seen"},
             {"all behind it", {mob("hidden", 2, 0)}, {wall}, ""},
             {"elsewhere", {{"a", "tower", origin + Vec3(1, 0, 0), 5}}, {}, ""},
             {"unsound", {mob("a", NAN, 0), mob("b", 1, 0, NAN)}, {}, ""},
         }) {
        const auto aim = rules.aim.select(origin, c.targets, reach, "meadow", [&](Vec3, Vec3, HullSweep::Hulls& found) {
            for (const Hull& hull : c.hulls) found.push_back(&hull);
        });
        EXPECT_EQ(aim ? aim->target->id : "", c.id) << c.what;
    }
    EXPECT_NEAR(rules.aim.wider("meadow:king"), 0.95, 1e-9);
    EXPECT_EQ(rules.aim.wider("meadow:green:1"), 0);
    const Ability* punch = rules.abilities().resolve("light", {});
    EXPECT_NEAR(rules.aim.profile(punch, false).range, 0.9 + 0.75, 1e-9) << "to the side of a mob";
    EXPECT_EQ(rules.aim.profile(punch, true).range, 0) << "a smash turns nobody";
}

TEST_F(CombatRulesTest, JumpsAreRefusedWithAReason) {
    const std::string strong = R"("health":50,"stamina":50,"updatedAt":1000)";
    const std::string strike = R"("action":{"skill":"light","abilityId":"tamrik-strike","variantId":"ground",
        "environment":"ground","activeAt":1000,"endAt":1500)";
    struct Case {
        std::string state;
        double now;
        const char* reason;
    };
    for (const Case& c : std::vector<Case>{
             {"{" + strong + "}", 1000, ""},
             {"{}", 1000, "Wait until you're back on your feet"},
             {R"({"health":0,"stamina":50,"recoverAt":900,"updatedAt":800})", 1000, ""},
             {"{" + strong + R"(,"staggerUntil":1100})", 1000, "Dizzy. Give it a second"},
             {"{" + strong + R"(,"hurtFreeze":{"until":1100}})", 1000, "Too early. Press a moment later"},
             {"{" + strong + "," + strike + "}}", 1499, "Finish this blow first"},
             {"{" + strong + "," + strike + "}}", 1500, ""},
             {"{" + strong + "," + strike + R"(,"hitConfirmed":true,"hitAt":1000,"freezeUntil":1070}})", 1169,
              "Finish this blow first"},
             {"{" + strong + "," + strike + R"(,"hitConfirmed":true,"hitAt":1000,"freezeUntil":1070}})", 1171, ""},
             {R"({"health":50,"stamina":11,"updatedAt":1000,"regenAt":2000})", 1900, "Out of breath. Wait a moment"},
             {R"({"health":50,"stamina":11,"updatedAt":1000,"regenAt":2000})", 2100, ""},
             {R"({"health":50,"stamina":8,"guard":true,"updatedAt":1000})", 2000, "Dizzy. Give it a second"},
         })
        EXPECT_EQ(rules.clock.jump_refusal(state(c.state.c_str()), c.now), c.reason) << c.state << c.now;
    for (const auto& [more, reason] : {std::pair(R"(,"hurtFreeze":{"until":1100}})", "Land before using this action"),
                                       {R"(,"staggerUntil":1100})", "Dizzy. Give it a second"}})
        EXPECT_EQ(rules.clock.jump_refusal(state(("{" + strong + more).c_str()), 1000, true), reason) << more;
}

TEST_F(CombatRulesTest, FlightsThatMakeNoSenseAreNone) {
    const auto flight = [](const char* range, const char* speed, const char* travelled, const char* x) {
        const std::string said = fmt::format(
            R"({{"abilityId":"pulse","origin":{{"x":0,"y":1,"z":0}},"direction":{{"x":{},"y":0,"z":0}},
               "range":{},"speed":{},"travelled":{},"launchedAt":0,"expiresAt":900}})",
            x, range, speed, travelled);
        return Flight::read(engine::JsonText(said).root());
    };
    EXPECT_TRUE(flight("32", "32", "32", "1.009"));
    EXPECT_FALSE(flight("32.5", "10", "0", "1"));
    EXPECT_FALSE(flight("7", "0", "0", "1"));
    EXPECT_FALSE(flight("7", "10", "8", "1"));
    EXPECT_FALSE(flight("7", "10", "null", "1"));
    EXPECT_FALSE(flight("7", "10", "0", "1.011"));
    EXPECT_NEAR(flight("30", "10", "2", "1")->distance(500, 100), 3, 1e-9) << "not far ahead of the report";
    EXPECT_NEAR(flight("30", "10", "2", "1")->distance(500, 1000), 5, 1e-9);
    EXPECT_NEAR(flight("30", "10", "9", "1")->distance(500, 1000), 9, 1e-9) << "never behind it";
}

}  // namespace
}  // namespace game
