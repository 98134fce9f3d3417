// What earlier builds looked and steered like.
#include <gtest/gtest.h>

#include "extras/reserve/attack_buffer.h"
#include "extras/reserve/attack_caption.h"
#include "extras/reserve/combat_panel.h"
#include "extras/reserve/document_gate.h"
#include "extras/reserve/earlier_looks.h"
#include "extras/reserve/earlier_pause.h"
#include "extras/reserve/four_way_facing.h"
#include "extras/reserve/jump_steps.h"
#include "extras/reserve/model_settings.h"
#include "extras/reserve/prediction_batch.h"
#include "extras/reserve/startup_ambience.h"
#include "extras/reserve/status_line.h"
#include "tests/support/headless_game.h"

namespace reserve {
namespace {

using engine::Vec2;
using engine::Vec3;
using game::AttackShape;

// Read relative to the working directory, so the tests have to run where data is found.
const engine::FolderPackage shipped{{"data"}};

TEST(AttackCaptions, StandWhereTheAttackEnds) {
    // The end is the origin plus range times direction: z becomes 0 + 2.449 * 1. The direction is
    // flat, so its second part goes into z. The text shows one decimal, 2.4.
    const AttackShape slash{.origin = {1, 0, 0}, .direction = {0, 1}, .range = 2.449};
    EXPECT_EQ(AttackCaption(slash, "Strike", 99).text, "Strike · 2.4m");
    // The limit is 8 characters. The dot takes two bytes in UTF-8, so a limit in bytes would cut
    // it in half.
    EXPECT_EQ(AttackCaption(slash, "Strike", 8).text, "Strike ·") << "by characters";
    EXPECT_EQ(AttackCaption(slash, "Strike", 8).end, Vec3(1, 0, 2.449));
}

TEST(EarlierPauses, HoldABlowAtItsContact) {
    // The blow becomes active at 100, hits at 120 and is frozen until 200, which makes a pause of
    // 80.
    const game::CombatAction hit{
        .started_at = 0, .active_at = 100, .hit_at = 120.0, .freeze_until = 200.0, .hit_confirmed = true};
    EXPECT_EQ(elapsed(hit, 150, 10), 100) << "held";
    // 250 - 80 - 10 = 160: after the freeze the action goes on from where it stood and doesn't
    // catch up.
    EXPECT_EQ(elapsed(hit, 250, 10), 160) << "without 80 and 10";
    game::CombatAction slow = hit;
    // Without a confirmed hit the blow is held for a shorter time: at 110 it still stands at 100,
    // and at 150 it has gone on to 110.
    slow.hit_confirmed = false;
    EXPECT_EQ(elapsed(slow, 110, 10), 100);
    EXPECT_EQ(elapsed(slow, 150, 10), 110);
}

TEST(CombatPanels, ChooseOneTargetAfterTheOther) {
    // One in reach at 29.9, one at the same place as the player, one without health and one at
    // exactly 30, which is already too far.
    const std::vector<Target> all{
        {"mob:c", "C", {0, 0, 29.9}, 5}, {"a", "A", {}, 5}, {"b", "B", {}, 0}, {"mob:d", "D", {0, 0, 30}, 5}};
    const auto after = [&](const char* focus) { return Target::after(focus, all, {})->name; };
    // With no focus A comes first although C leads the list, so the order given is not the order
    // of choice.
    EXPECT_EQ(after(""), "A");
    EXPECT_EQ(after("a"), "C") << "the dead and the far are none";
    EXPECT_EQ(after("mob:c"), "A") << "around";
    // A focus that is out of reach itself counts as none, and the choice starts from the
    // beginning.
    EXPECT_EQ(after("mob:d"), "A");
    // From z = 99 even the nearest is 69 away, so the result is empty.
    EXPECT_FALSE(Target::after("a", all, {0, 0, 99}));
}

TEST(CombatPanels, CryWhatHappened) {
    struct Case {
        const char *event, *cry;
    };
    // Kinds are split into words whether written with underscores or capitals, and damage is added
    // only if it is given. A break replaces the name of the blow, a miss doesn't tell its reason,
    // and a fight between others gives an empty text.
    for (const Case& c : std::vector<Case>{{R"({"kind":"heavy_hit","actorId":"me","damage":12})", "Heavy Hit · -12"},
                                           {R"({"kind":"airKick","targetId":"me"})", "Air Kick"},
                                           {R"({"kind":"hit","actorId":"me","poiseBreak":true})", "BREAK!"},
                                           {R"({"kind":"whiff","actorId":"me","reason":"No contact"})", "Miss"},
                                           {R"({"kind":"hit","actorId":"you","damage":1})", ""}})
        EXPECT_EQ(cry_of(*engine::parse_json(c.event), "me"), c.cry) << c.event;
}

TEST(FourWayFacings, KeepTheirSideALittleLonger) {
    using enum game::Facing;
    // A way of length 0.1 is not above the dead zone and keeps the last facing. On an even
    // diagonal the side wins. From right, 1.2 against 1 is just at the margin of 0.2 and still
    // right; only 2 against 1 turns to the front.
    for (const auto& [way, last, facing] : std::initializer_list<std::tuple<Vec2, game::Facing, game::Facing>>{
             {{0.1, 0}, back, back}, {{1, 1}, front_left, right}, {{1, 1.2}, right, right}, {{1, 2}, right, front}})
        EXPECT_EQ(four_way_facing(way, last, 0.1, 0.2), facing) << way.x << " " << way.y;
}

TEST(JumpSteppers, HoldRiseAndLand) {
    const game::Locomotion::Rules rules{.gravity = 10, .jump_speed = 5, .takeoff_hold = 0.1, .landing_duration = 0.2};
    JumpSteps jump{.phase = JumpSteps::Phase::takeoff};
    jump.step(rules, 0.05);
    EXPECT_EQ(jump.phase, JumpSteps::Phase::takeoff);
    // The two steps make up the hold of 0.1, and the jump starts at the end of this one, so no
    // height is gained yet.
    jump.step(rules, 0.05);
    EXPECT_EQ(jump.y, 0) << "it only leaves the ground now";
    // Half a second of flight: 5 * 0.5 - 10 * 0.5² / 2 = 1.25, with the speed down to 5 - 10 * 0.5
    // = 0. Adding speed times step would give 1.0 or 1.5 here, depending on which is updated
    // first.
    for (int i = 0; i < 5; ++i) jump.step(rules, 0.1);
    EXPECT_NEAR(jump.y, 1.25, 1e-9) << "the same height whatever the steps";
    EXPECT_NEAR(jump.vertical_speed, 0, 1e-9);
    // The test sets the landing itself, and a single step of the full 0.2 ends it.
    jump.enter(JumpSteps::Phase::land);
    jump.step(rules, 0.2);
    EXPECT_EQ(jump.phase, JumpSteps::Phase::ground);
}

TEST(JumpSteppers, SomeBlowsDive) {
    const auto dives = Dives::load(shipped);
    ASSERT_TRUE(dives) << dives.error();
    game::CombatState state;
    state.action = game::CombatAction{.ability_id = "punch", .variant_id = "air", .end_at = 100};
    // The result is the lower of the present speed and the dive's -9, so a dive speeds a fall up
    // but never slows it down.
    EXPECT_EQ(dives->descent(state, 2, 50), -9);
    EXPECT_EQ(dives->descent(state, -12, 50), -12) << "it falls faster already";
    // The action ends at 100, and that moment no longer belongs to it.
    EXPECT_EQ(dives->descent(state, 2, 100), 2);
    state.action->landing_at = 40;
    EXPECT_EQ(dives->descent(state, 2, 50), 2) << "it has landed";
    state.action->landing_at.reset();
    state.action->variant_id = "ground";
    EXPECT_EQ(dives->descent(state, 2, 50), 2);
}

TEST(AttackBuffers, KeepABlowUntilTheCharacterIsInTheAir) {
    const auto abilities = game::Abilities::load(shipped);
    ASSERT_TRUE(abilities) << abilities.error();
    AttackBuffer buffer(*abilities, 200);
    // Both move upwards. The first has not left the ground yet, which is when a blow is kept, and
    // the second has, which is when it goes out.
    const AttackBuffer::Jump rising{.vertical_speed = 3}, flying{.airborne = true, .vertical_speed = 3};
    const game::CombatAccess fists;
    const auto step = [&](const AttackBuffer::Jump& jump, double now, std::string_view target, bool blocked = false) {
        return buffer.step(jump, now, target, blocked, fists);
    };
    EXPECT_FALSE(buffer.hold("light", {}, 0, "")) << "on the ground it goes out at once";
    EXPECT_FALSE(buffer.hold("dodge", rising, 0, ""));
    ASSERT_TRUE(buffer.hold("light", rising, 0, "a"));
    EXPECT_FALSE(step(rising, 100, "a"));
    // Exactly 200 after it was held it still goes out; below, 201 is too late.
    EXPECT_EQ(step(flying, 200, "a"), "light");
    EXPECT_FALSE(step(flying, 200, "a")) << "once";
    // Three ways to lose a blow: too late, another target, or blocked. Each round holds a new one.
    for (const auto& [now, target, blocked] : {std::tuple(201, "a", false), {100, "b", false}, {100, "a", true}}) {
        ASSERT_TRUE(buffer.hold("light", rising, 0, "a"));
        EXPECT_FALSE(step(flying, now, target, blocked)) << now << target << blocked;
    }
    ASSERT_TRUE(buffer.hold("skill", rising, 0, "a"));
    EXPECT_EQ(step(flying, 100, "b"), "skill") << "a pulse finds whoever is there";
}

TEST(StatusLines, TellAllInOne) {
    // Health that is not known is shown as a dash, and an empty last part leaves no separator
    // behind.
    EXPECT_EQ(status_line("Connecting…", 0, {}, {}, ""), "Connecting… · 0 players · HP — · Lv 1 · XP 0");
    EXPECT_EQ(status_line("Ready", 3, 72.5, {4, 250}, "Item bake pending: hat"),
              "Ready · 3 players · HP 72.5 · Lv 4 · XP 250 · Item bake pending: hat");
}

TEST(PredictionBatches, SendTheLastPoseOnly) {
    engine::Epoch line;
    PredictionBatch batch(line);
    EXPECT_FALSE(batch.hold({.speed = 1})) << "nothing waits outside of one";
    batch.begin();
    // Each pose replaces the one before, so of speeds 1, 2 and 3 only 3 is left at the end.
    for (const double speed : {1, 2, 3}) EXPECT_TRUE(batch.hold({.speed = speed}));
    EXPECT_EQ(batch.end(true)->speed, 3);
    batch.begin();
    batch.hold({.speed = 4});
    // The epoch moves on between begin and end, which voids the pose that was held.
    line.advance();
    EXPECT_FALSE(batch.end(true)) << "another line";
}

TEST(DocumentGates, OpenForOtherDocumentsOnly) {
    // Documents are compared by pointer, in their order, together with the numbers. That spares
    // comparing long texts, and the price is that an equal copy counts as a change.
    const auto estate = std::make_shared<const std::string>("estate"),
               tower = std::make_shared<const std::string>("tower");
    DocumentGate gate;
    EXPECT_TRUE(gate.changed({estate, tower}, {1.5}));
    EXPECT_FALSE(gate.changed({estate, tower}, {1.5}));
    EXPECT_TRUE(gate.changed({estate, tower}, {1.6}));
    EXPECT_TRUE(gate.changed({tower, estate}, {1.6})) << "in another order";
    EXPECT_TRUE(gate.changed({tower, std::make_shared<const std::string>("estate")}, {1.6})) << "a copy";
    gate.invalidate();
    EXPECT_TRUE(gate.changed({tower, estate}, {1.6}));
    // Five of the six calls said changed; only the exact repeat was a reuse.
    EXPECT_EQ(gate.rebuilds(), 5);
    EXPECT_EQ(gate.reuses(), 1);
}

TEST(EarlierLooks, MakeOnlyWantedButtonsStandOut) {
    const FrameLook look = *FrameLook::load(engine::FolderPackage({"data"}));
    const auto fill = [](const engine::Theme& theme, engine::Kind kind) {
        // A kind without a style of its own takes the one for every kind, so the fill is looked up
        // there instead.
        const engine::StyleRef& own = theme[kind].normal;
        return dynamic_cast<const game::PixelFrame&>(*(own ? own : theme.every.normal)).fill;
    };
    const engine::Theme plain = look.create(nullptr), wanted = look.create(nullptr, true);
    EXPECT_EQ(fill(plain, engine::Kind::button), look.colors.fill);
    EXPECT_EQ(fill(wanted, engine::Kind::button), look.colors.primary);
    // Being wanted changes the buttons only: a text field keeps the ordinary fill.
    EXPECT_EQ(fill(wanted, engine::Kind::line_edit), look.colors.fill);
}

TEST(ModelSettingsTest, KeepWhatIsChosen) {
    test::HeadlessGame screen;
    game::Preferences preferences(screen.user_files);
    screen.services().ui.add<engine::Layer>(0).add<ModelSettings>(preferences);
    screen.player.click("Render style");
    screen.player.click("Monochrome + ink");
    // Read through a second object over the same files, so the choice must have been written and
    // not just kept in memory.
    EXPECT_EQ(game::Preferences(screen.user_files).values().render_mode, "ink");
}

TEST(StartupAmbiences, MoveByOneClock) {
    const auto picture = std::make_shared<engine::Texture>(engine::Image(8, 4));
    StartupAmbience ambience(
        {.intro = picture, .login = picture, .petals = {{10, 0.1, 3, 1}, {5, 0.1, 3, 1}}, .longest_frame = 0.1});
    EXPECT_EQ(ambience.petals(), 15u);
    // A whole second arrives in one frame, but the clock moves only by the longest frame, 0.1. A
    // slow start therefore doesn't make the petals jump.
    ambience.update(1);
    EXPECT_NEAR(ambience.clock(), 0.1, 1e-12);
    // 36000 * 0.1 is 3600 seconds. The clock starts over on the way and stays small.
    for (int i = 0; i < 36000; ++i) ambience.update(0.1);
    EXPECT_LT(ambience.clock(), 1) << "around after an hour";
    engine::DrawList list;
    ambience.draw(engine::Painter(list), {100, 100});
    const std::size_t alone = list.indices().size();
    ambience.blend = 0.5;
    list.clear();
    ambience.draw(engine::Painter(list), {100, 100});
    // One more picture is one more rectangle: two triangles with six indices.
    EXPECT_EQ(list.indices().size(), alone + 6) << "the second picture above the first";
}

}  // namespace
}  // namespace reserve
