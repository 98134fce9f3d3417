#include <gtest/gtest.h>

#include "game/effects/ribbon.h"

namespace game {
namespace {

using engine::pi;
using engine::Vec2;
using engine::Vec3;

const engine::FolderPackage& shipped() {
    static const engine::FolderPackage files({"data"});
    return files;
}

struct AttackTest : testing::Test {
    static CombatState acting(const std::string& fields, const std::string& action) {
        const std::string said = "{" + fields + R"("action":{"activeAt":100,"activeEnd":170,"endAt":500,
            "environment":"ground",)" +
                                 action + "}}";
        return CombatState::read(engine::JsonText(said).root());
    }
    std::optional<AttackShape> at(const CombatState& state, double now, AttackRole role = AttackRole::peer) const {
        return model.shape({.role = role, .state = state, .position = {5, 0, 5}}, rules, now);
    }
    const CombatRules rules = *CombatRules::load(shipped());
    const AttackModel model = *AttackModel::load(shipped());
    const AfterimagePolicy policy = *AfterimagePolicy::load(shipped());
};

TEST_F(AttackTest, CoversWhatTheBlowReaches) {
    using enum AttackShape::Trace;
    using enum AttackShape::Form;
    struct Case {
        const char* action;
        AttackShape::Form form;
        AttackShape::Trace trace;
        double range;
    };
    for (const Case& c : std::vector<Case>{
             {R"("abilityId":"tamrik-strike","variantId":"ground","weaponKind":"tamrik")", sector, sweep, 1.9},
             {R"("abilityId":"punch","variantId":"ground","weaponKind":"")", sector, thrust, 0.9},
             {R"("abilityId":"punch","variantId":"ground","combatFlowRevision":1,
                 "resolvedVariant":{"hitMotionRevision":3,"hitMotionClip":"combat_jab"})",
              sector, limb, 0.9},
             {R"("abilityId":"punch","variantId":"air","environment":"air")", sector, ring, 1.3},
             {R"("abilityId":"kick","variantId":"ground","weaponKind":"tamrik")", sector, thrust, 1.1},
             {R"("abilityId":"break","variantId":"ground","weaponKind":"lightsaber")", sector, sweep, 2.1},
             {R"("abilityId":"pulse","variantId":"ground")", capsule, plain, 7},
             {R"("abilityId":"blaster-shot","variantId":"ground")", ray, plain, 9},
             {R"("abilityId":"zephrane","variantId":"ground","beamLength":2.5)", corridor, plain, 2.5},
             {R"("id":"bite","range":2.2,"coneDegrees":80)", sector, plain, 2.2},
         }) {
        const auto shape = at(acting("", c.action), 50);
        ASSERT_TRUE(shape) << c.action;
        EXPECT_EQ(shape->form, c.form) << c.action;
        EXPECT_EQ(shape->trace, c.trace) << c.action;
        EXPECT_NEAR(shape->range, c.range, 1e-9) << c.action;
        EXPECT_EQ(shape->phase, CombatPhase::startup);
    }
}

TEST_F(AttackTest, ShowsNothingOfThoseWhoDoNothing) {
    const std::string blow = R"("abilityId":"tamrik-strike","variantId":"ground")";
    EXPECT_FALSE(at(acting("", blow), 500)) << "over";
    EXPECT_FALSE(at(acting(R"("health":0,)", blow), 50));
    EXPECT_FALSE(at(acting(R"("staggerUntil":90,)", blow), 50));
    EXPECT_FALSE(at(acting("", R"("skill":"dodge","abilityId":"dodge","variantId":"air")"), 50));
    EXPECT_FALSE(at(acting("", R"("abilityId":"dance","variantId":"ground")"), 50));
    EXPECT_FALSE(at(acting("", R"("range":99,"coneDegrees":80)"), 50)) << "no such reach";
    EXPECT_FALSE(at(acting("", R"("range":3,"coneDegrees":0)"), 50));

    const Ability* next = rules.abilities().resolve("light", {.weapon = "tamrik"});
    const CombatState calm;
    const auto preview =
        model.shape({.role = AttackRole::self, .state = calm, .yaw = pi / 2, .preview = next}, rules, 50);
    ASSERT_TRUE(preview);
    EXPECT_EQ(preview->phase, CombatPhase::ready);
    EXPECT_NEAR(preview->direction.x, 1, 1e-9);
}

TEST_F(AttackTest, OutlinesAreClosedAndLieWithinReach) {
    std::vector<Vec3> points;
    const AttackShape slice{.direction = {0, 1}, .range = 2, .angle = pi / 2};
    slice.outline(points, 40);
    EXPECT_EQ(points.size(), 42);
    EXPECT_EQ(points.back(), Vec3());
    for (const Vec3& p : points) EXPECT_LE(p.length(), 2 + 1e-9);
    AttackShape disc = slice;
    disc.angle = 2 * pi;
    disc.outline(points, 40);
    EXPECT_EQ(points.size(), 40);
    disc.minimum = 1;
    disc.outline(points, 40);
    EXPECT_EQ(points.size(), 82);
    AttackShape pill = slice;
    pill.form = AttackShape::Form::capsule, pill.radius = 0.5;
    pill.outline(points, 40);
    EXPECT_EQ(points.size(), 42);
    for (const Vec3& p : points) EXPECT_LE(std::abs(p.x), 0.5 + 1e-9);
}

TEST_F(AttackTest, ARibbonFollowsTheBladeFromContactOn) {
    const CombatState state = acting("", R"("abilityId":"tamrik-strike","variantId":"ground","weaponKind":"tamrik",
        "startedAt":0,"dx":0,"dz":1)");
    const auto ribbon_at = [&](double now) {
        const auto shape = at(state, now);
        return shape ? Ribbon::of(*shape, *state.action, now, policy, 0.4) : std::nullopt;
    };
    EXPECT_FALSE(ribbon_at(99));
    ASSERT_TRUE(ribbon_at(100));
    EXPECT_EQ(ribbon_at(150)->born, 100);
    EXPECT_FALSE(ribbon_at(351)) << "seen much too late";

    const Ribbon ribbon = *ribbon_at(100);
    std::vector<Vec3> quads;
    const auto widest = [&](double age) {  // degrees that it spans
        ribbon.quads(quads, age, 0, policy, 16);
        const auto degrees = [&](Vec3 p) { return std::atan2(p.x - 5, p.z - 5) * 180 / pi; };
        return quads.empty() ? 0 : std::abs(degrees(quads[quads.size() - 3]) - degrees(quads[0]));
    };
    EXPECT_LT(widest(0), 40);
    EXPECT_NEAR(widest(ribbon.lifetime * 0.5), 171, 1) << "the whole way of the blade";
    EXPECT_EQ(quads.size(), 4 * 16);
    EXPECT_NEAR(quads[0].y, policy.melee_height, 1e-9);
    EXPECT_EQ(widest(ribbon.lifetime), 0) << "gone";
}

TEST_F(AttackTest, ABlowThatLandsLeavesNoLightInTheAir) {
    const std::string smash = R"("abilityId":"punch","variantId":"air","environment":"air","startedAt":0,
        "impactCondition":"landing")";
    const auto ribbon = [&](const CombatState& state) {
        return Ribbon::of(*at(state, 120), *state.action, 120, policy, 0.4);
    };
    EXPECT_FALSE(ribbon(acting("", smash)));
    EXPECT_TRUE(ribbon(acting("", smash + R"(,"landingAt":110)")));
}

TEST_F(AttackTest, EarlierBuildsDrewOtherRibbons) {
    struct Case {
        int version;
        bool blunt, lights_long_blows, weapons;
    };
    for (const Case& c : {Case{1, true, true, false},
                          {2, false, true, false},
                          {3, false, false, false},
                          {10, false, false, false},
                          {11, false, false, true}}) {
        AfterimagePolicy then = policy;
        then.version = AfterimageVersion::of(c.version);
        const CombatState heavy = acting("", R"("abilityId":"break","variantId":"ground","weaponKind":"tamrik")"),
                          kick = acting("", R"("abilityId":"kick","variantId":"ground")");
        const auto shape = [&](const CombatState& state) {
            return *model.shape({.state = state}, rules, 150, then.version.weapons);
        };
        EXPECT_NEAR(shape(heavy).range, c.weapons ? 2.1 : 1.9, 1e-9) << c.version;
        EXPECT_EQ(shape(heavy).trace, c.weapons ? AttackShape::Trace::sweep : AttackShape::Trace::plain) << c.version;
        const auto ribbon = Ribbon::of(shape(kick), *kick.action, 150, then, 0.4);
        ASSERT_TRUE(ribbon) << c.version;
        EXPECT_EQ(ribbon->shape.origin.y, c.weapons ? 0.4 : policy.melee_height) << c.version;

        CombatState slow = heavy;
        slow.action->active_end = slow.action->active_at + policy.max_active_ms + 1;
        EXPECT_EQ(Ribbon::of(shape(slow), *slow.action, 150, then, 0.4).has_value(), c.lights_long_blows) << c.version;

        AttackShape ring{.phase = CombatPhase::active, .direction = {0, 1}, .range = 2, .angle = 2 * pi};
        std::vector<Vec3> quads;
        const auto widths = [&](const AttackShape& of) {  // at its first edge, and in the middle
            Ribbon::of(of, *heavy.action, 150, then, 0.4)->quads(quads, 100, 0, then, 16);
            return std::pair((quads[0] - quads[3]).length(), (quads[4 * 8] - quads[4 * 8 + 3]).length());
        };
        const auto [first, middle] = widths(ring);
        EXPECT_EQ(first < middle * 0.5, c.blunt) << c.version << ": a ring narrows along its circle";
        ring.angle = 2;
        EXPECT_EQ(widths(ring).first > 0.01, c.blunt) << c.version << ": a crescent ends in a point";
    }
}

TEST_F(AttackTest, AFistLeavesItsWay) {
    const CombatState state = acting("", R"("abilityId":"punch","variantId":"ground","combatFlowRevision":1,
        "startedAt":0,"yaw":1.5707963,"resolvedVariant":{"hitMotionRevision":3,"hitMotionClip":"combat_jab"})");
    const Ribbon ribbon = *Ribbon::of(*at(state, 100), *state.action, 100, policy, 0.4);
    std::vector<Vec3> quads;
    ribbon.quads(quads, 0, 2, policy, 16);
    EXPECT_EQ(quads.size(), 4);
    ribbon.quads(quads, 100, 2, policy, 16);
    EXPECT_EQ(quads.size(), 16);
    EXPECT_NEAR(quads.back().x, 5.7, 0.06) << "ahead of one who looks to the right";
}

}  // namespace
}  // namespace game
