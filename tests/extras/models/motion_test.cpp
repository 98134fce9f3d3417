// How figures and what they wear move in time.
#include <gtest/gtest.h>

#include "extras/models/clip_mixer.h"
#include "extras/models/enemy_figures.h"
#include "extras/models/material_motion.h"
#include "extras/models/person_clips.h"

namespace models {
namespace {

using engine::Json;
using engine::Vec3;
using engine::model::Skeleton;

// ---- What hangs on a spring

MaterialMotion cloth() {
    // 60 steps a second with 2 substeps each make substeps of 1/120 s. At most 4 steps, which is 8
    // substeps, run in one frame; the tests below count in substeps.
    return MaterialMotion({.presets = {{"silk", {.density = 0.1, .frequency = 1, .damping = 0.5, .limit = 0.5}}},
                           .least_mass = 0.02,
                           .tolerance = 1e-6,
                           .gravity = {0, -10, 0},
                           .steps_per_second = 60,
                           .longest_frame = 0.25,
                           .most_acceleration = 40,
                           .most_steps = 4,
                           .substeps = 2});
}

TEST(MaterialMotions, HangBehindAndComeBack) {
    const MaterialMotion motion = cloth();
    const auto profile = motion.garment({.stiffness = 60, .damping = 6, .max_offset = 0.2, .inertia = 0.8}, 1);
    ASSERT_TRUE(profile) << profile.error();
    MaterialMotion::State state;
    // A frame of 1/60 s is worth exactly two substeps. The push also has an upward part of 3,
    // which must leave no trace in the offset.
    for (int i = 0; i < 30; ++i) EXPECT_EQ(*motion.step_garment(state, 1.0 / 60, {5, 3, 0}, *profile), 2);
    EXPECT_LT(state.position.x, -0.03) << "behind a body that speeds up to the east";
    EXPECT_EQ(state.position.y, 0) << "never up or down";
    for (int i = 0; i < 300; ++i) EXPECT_TRUE(motion.step_garment(state, 1.0 / 60, {}, *profile));
    EXPECT_NEAR(state.position.x, 0, 1e-4);

    // 1000 is far beyond the most_acceleration of 40, yet it is accepted rather than refused, and
    // the offset stays within the max_offset of 0.2.
    for (int i = 0; i < 60; ++i) EXPECT_TRUE(motion.step_garment(state, 1.0 / 60, {1000, 0, 0}, *profile));
    EXPECT_LE(state.position.length(), 0.2 + 1e-12) << "held at its limit";
}

TEST(MaterialMotions, StepsHaveOneLengthWhateverTheFrame) {
    const MaterialMotion motion = cloth();
    const MaterialMotion::Profile profile{.mass = 1, .stiffness = 10, .limit = 1, .freedom = 1};
    MaterialMotion::State state;
    const double h = 1.0 / 120;
    // Half a substep moves nothing but is remembered, so the second half completes one.
    EXPECT_EQ(*motion.step(state, h / 2, {}, profile), 0);
    EXPECT_EQ(*motion.step(state, h / 2, {}, profile), 1);
    // 0.2 s would be 24 substeps, but only 8 run. These use up 8 / 120 = 0.067 s, and about 0.133
    // s stay in the accumulator.
    EXPECT_EQ(*motion.step(state, 0.2, {}, profile), 8) << "no more in one frame";
    EXPECT_GT(state.accumulator, 0.1) << "the rest stays for the next";
    // 0.26 s is over the longest_frame of 0.25. The whole state is cleared, with the time saved up
    // so far, instead of catching up.
    EXPECT_EQ(*motion.step(state, 0.26, {}, profile), 0);
    EXPECT_EQ(state, MaterialMotion::State()) << "a frame too long puts it to rest";
}

TEST(MaterialMotions, RefuseWhatMakesNoSense) {
    const MaterialMotion motion = cloth();
    EXPECT_EQ(motion.garment({}, 0).error(), "Invalid garment units");
    EXPECT_EQ(motion.garment({.damping = -1}, 1).error(), "Invalid authored garment coefficient");
    EXPECT_TRUE(motion.garment({.inertia = 1}, 1));
    EXPECT_EQ(motion.garment({.inertia = 1.01}, 1).error(), "Garment modal gain exceeds declared domain");
    EXPECT_EQ(motion.derive("steel", 1, 1, 1, 1).error(), "Invalid measured material profile");
    // With a density of 0.1, so small a piece would weigh far less than least_mass, and the least
    // takes its place.
    EXPECT_EQ(motion.derive("silk", 0.001, 1, 1, 1)->mass, 0.02) << "the least";
    MaterialMotion::State state{.position = {0.1, 0, 0}};
    // A refused step must leave the state as it was, so the offset of 0.1 has to survive both
    // calls that are given NAN.
    const auto before = state;
    EXPECT_EQ(motion.step(state, NAN, {}, {.limit = 1}).error(), "Invalid material motion input/profile");
    EXPECT_EQ(motion.step_garment(state, 0.1, {NAN, 0, 0}, {.limit = 1}).error(), "Invalid garment driver");
    EXPECT_EQ(state, before);
}

// ---- Clips

Clip slide(double duration, bool loop, double from, double to, const char* bone = "arm") {
    // Makes a clip with two keys, at 0 and at its end, between which one bone goes along x. The
    // values lie flat, three for each key. With equal ends the bone stands still, so a blend shows
    // nothing but the weights.
    return {.duration = duration,
            .loop = loop,
            .tracks = {{bone, Track::Property::position, {0, duration}, {from, 0, 0, to, 0, 0}}}};
}

// Each clip moves a single bone along x, so one number tells how the layers are mixed. In the
// policy the name is the action that a clip belongs to: "jab" and "slash" share "strike". The
// first flag marks combat, which fades faster, and the second lets a clip hold its last frame when
// it ends.
struct ClipMixerTest : testing::Test {
    Motion motion{.clips = {{"idle", slide(1, true, 1, 1)},
                            {"jab", slide(0.5, false, 3, 5)},
                            {"slash", slide(0.5, false, 7, 7)},
                            {"nod", slide(1, true, 1, 1, "head")}},
                  .rest = {{"arm", {}}, {"head", {}}},
                  .blend_policy = {{"idle", {"idle", false, false}},
                                   {"jab", {"strike", true, false}},
                                   {"slash", {"strike", true, true}},
                                   {"nod", {"nod", false, false}}}};
    Skeleton skeleton;
    ClipMixerTest() { skeleton.bones = {{"arm", -1, {}}, {"head", -1, {}}}; }
    double arm() const { return skeleton.bones[0].pose.position.x; }
};

TEST_F(ClipMixerTest, AnotherActionFadesInAndTheSameCuts) {
    ClipMixer mixer(skeleton, motion);
    mixer.frame("idle", 0.1, 0, false);
    EXPECT_DOUBLE_EQ(arm(), 1);
    mixer.frame("jab", 0, 0, true);
    EXPECT_DOUBLE_EQ(arm(), 1) << "nothing of it yet";
    // 0.035 s is half of the fade, and the jab is still at its start, so the arm is at (1 + 3) / 2
    // = 2. The next 0.04 s bring the sum to 0.075, past the 0.07 s, and the jab stands alone.
    mixer.frame("jab", 0.035, 0, false);
    EXPECT_NEAR(arm(), 2, 1e-9) << "half way after half of 0.07 s";
    mixer.frame("jab", 0.04, 0, false);
    EXPECT_DOUBLE_EQ(arm(), 3);
    // Both are a "strike", so there is no fade: the arm jumps from 3 to 7 at once.
    mixer.frame("slash", 0, 0, true);
    EXPECT_DOUBLE_EQ(arm(), 7);
    mixer.frame("idle", 0, 0, true);
    // Half of 0.18 s leaves the arm at (7 + 1) / 2 = 4.
    mixer.frame("idle", 0.09, 0, false);
    EXPECT_NEAR(arm(), 4, 1e-9) << "what isn't combat takes 0.18 s";
}

TEST_F(ClipMixerTest, WhatALayerLeavesOpenComesFromTheRestPose) {
    ClipMixer mixer(skeleton, motion);
    // The first clip has nothing to fade from and counts in full at once, even though it starts at
    // its end.
    mixer.frame("jab", 0, 0.5, true);
    EXPECT_DOUBLE_EQ(arm(), 5);
    mixer.frame("nod", 0, 0, true);
    // 0.126 of 0.18 s gives "nod" a weight of 0.7. It has no track for the arm, so the rest pose,
    // 0 here, fills that share: 5 * 0.3 + 0 * 0.7 = 1.5.
    mixer.frame("nod", 0.126, 0, false);
    EXPECT_NEAR(mixer.weight("strike"), 0.3, 1e-9);
    EXPECT_NEAR(arm(), 5 * 0.3, 1e-9);
}

TEST_F(ClipMixerTest, OneThatEndsRestsOrHolds) {
    ClipMixer mixer(skeleton, motion);
    mixer.advance("jab", 1, {});
    EXPECT_EQ(arm(), 0) << "back at rest";
    mixer.advance("slash", 1, {});
    EXPECT_EQ(arm(), 7) << "holds its last frame";
    // An unknown clip is noted by name and the pose stays as it was. animate() differs: it plays
    // idle in its place.
    mixer.advance("dance", 1, {});
    EXPECT_TRUE(mixer.missing_clips().contains("dance"));
    EXPECT_EQ(arm(), 7);
    mixer.animate("dance", 0.1, 0);
    EXPECT_EQ(arm(), 1) << "idle";
}

TEST(PersonsClips, StepAsFastAsTheyGo) {
    const Motion motion{.clips = {{"Idle_Loop_original", slide(1, true, 1, 1)},
                                  {"Walk_Loop", slide(1, true, 0, 8)},
                                  {"Punch_Jab", slide(0.5, false, 0, 3)}},
                        .gait = {{"walk", {.stride = 1, .stance = 0.5, .duration = 1}}}};
    Skeleton skeleton;
    skeleton.bones = {{"arm", -1, {}}};
    // The reference stays good only while the vector of bones isn't resized, so the bones are set
    // first.
    const double& arm = skeleton.bones[0].pose.position.x;
    PersonClips person(skeleton, motion, 0.5);
    // The walk goes from 0 to 8 in one second, so the arm shows the phase: 0.25 s at speed 1 is a
    // quarter, 2. At speed 2 the same time adds a half, giving 0.75 and 6, and then 1.25, which
    // wraps to 0.25 and 2 again.
    person.animate("walk", 0.25, 1);
    EXPECT_DOUBLE_EQ(arm, 2) << "one metre a second";
    person.animate("walk", 0.25, 2);
    EXPECT_DOUBLE_EQ(arm, 6);
    person.animate("walk", 0.25, 2);
    EXPECT_DOUBLE_EQ(arm, 2) << "around";
    person.animate("punch_jab", 0.7, 2);
    EXPECT_DOUBLE_EQ(arm, 3) << "the last frame stays";
    person.animate("dance", 0.7, 0);
    EXPECT_DOUBLE_EQ(arm, 1) << "idle";
}

// ---- Enemies

struct EnemyClockTest : testing::Test {
    Motion motion;
    EnemyClock clock{motion};
    Json enemy = {{"x", 1}, {"z", 2}, {"health", 10}};
    EnemyClockTest() {
        for (const char* name : {"combat_guard", "combat_jab", "combat_slash_2", "combat_heavy", "combat_stagger",
                                 "combat_fall", "combat_getup"})
            motion.clips[name] = {.duration = 2};
    }
};

TEST_F(EnemyClockTest, WarnsOfAnAttackAndLeansBack) {
    // The attack has three parts: a warning until 1400, the blow until 1600 and a fading until
    // 2000. 1200 and 1800 lie in the middle of the first and the last. The enemy leans only during
    // the warning, and at endAt itself the mark is already gone.
    enemy["action"] = {{"id", "slam"}, {"startedAt", 1000}, {"activeAt", 1400}, {"activeEnd", 1600}, {"endAt", 2000}};
    const auto early = clock.step(enemy, 1200);
    EXPECT_EQ(early.clip, "combat_heavy");
    EXPECT_NEAR(early.telegraph.opacity, 0.24, 1e-9);
    EXPECT_NEAR(early.rotation.x, 0.045, 1e-9);
    EXPECT_NEAR(early.rotation.z, -0.035, 1e-9);
    EXPECT_NEAR(early.telegraph.theta_length, 100 * engine::pi / 180, 1e-9);
    const auto active = clock.step(enemy, 1500);
    EXPECT_EQ(active.telegraph.opacity, 0.52);
    EXPECT_EQ(active.rotation.x, 0);
    EXPECT_NEAR(clock.step(enemy, 1800).telegraph.opacity, 0.21, 1e-9);
    EXPECT_FALSE(clock.step(enemy, 2000).telegraph.visible);
    // Without its other times the attack is over right after it starts: visible at 3000, gone at
    // 3001. A cone of null isn't replaced by the 100 degrees of a missing one but ends at the
    // least, 8, just as the range of 0.1 gives a radius of 0.2.
    enemy["action"] = {{"startedAt", 3000}, {"coneDegrees", nullptr}, {"range", 0.1}};
    const auto bare = clock.step(enemy, 3000);
    EXPECT_TRUE(bare.restart) << "a new attack begins its clip anew";
    EXPECT_EQ(bare.telegraph.opacity, 0.42);
    EXPECT_NEAR(bare.telegraph.theta_length, 8 * engine::pi / 180, 1e-9);
    EXPECT_EQ(bare.telegraph.radius, 0.2);
    EXPECT_FALSE(clock.step(enemy, 3001).telegraph.visible);
}

TEST_F(EnemyClockTest, AReactionHoldsItWhereItWasThenThrowsItDown) {
    // This step lets the clock see the enemy at x = 1, the place where the freeze holds it after x
    // has become 5.
    clock.step(enemy, 900);
    enemy["x"] = 5;
    enemy["reaction"] = {{"startedAt", 1000}, {"freezeUntil", 1100}, {"endAt", 2100}, {"kind", "Down"}};
    const auto held = clock.step(enemy, 1050);
    EXPECT_TRUE(held.freeze);
    EXPECT_EQ(held.position, Vec3(1, 0, 2));
    // 1600 is half way from the end of the freeze at 1100 to endAt at 2100, hence 1 s into a clip
    // of 2 s. By 1800 it is getting up, and at 2100 the reaction is over.
    const auto falling = clock.step(enemy, 1600);
    EXPECT_EQ(falling.clip, "combat_fall");
    EXPECT_NEAR(falling.time, 1, 1e-9);
    EXPECT_EQ(falling.position, Vec3(5, 0, 2));
    EXPECT_EQ(clock.step(enemy, 1800).clip, "combat_getup");
    EXPECT_EQ(clock.step(enemy, 2100).clip, "combat_guard");
}

TEST_F(EnemyClockTest, SeesWhoIsAlive) {
    EXPECT_TRUE(clock.step(enemy, 0).visible);
    // The health is still 10 here, so a life of 0 hides the enemy by itself.
    enemy["life"] = 0;
    EXPECT_FALSE(clock.step(enemy, 0).visible);
    enemy = {{"health", 0}};
    EXPECT_FALSE(clock.step(enemy, 0).visible);
    // Text that reads as a number counts as one; other text gives the fallback.
    EXPECT_EQ(number({{"a", "12"}, {"b", "x"}}, "a", 1), 12);
    EXPECT_EQ(number({{"a", "12"}, {"b", "x"}}, "b", 1), 1);
}

// ---- Figures

struct EnemyFiguresTest : testing::Test {
    const engine::FolderPackage package{{MODEL_DATA, "data"}};
    engine::Result<EnemyFigures::Data> data = EnemyFigures::Data::load(package);
    engine::model::Scene scene;
    EnemyFigures figures{scene, *data};
    std::vector<Json> enemies{{{"id", "meadow:1"}, {"health", 10}, {"x", 2}},
                              {{"id", "b"}, {"health", 10}, {"kind", "echo"}}};
};

TEST_F(EnemyFiguresTest, ComeAndGoWithWhatTheServerSays) {
    figures.update(enemies, 0, "meadow:1");
    ASSERT_TRUE(figures.find("meadow:1"));
    EXPECT_EQ(figures.find("meadow:1")->name, "CombatEnemy_meadow_1");
    // The labels don't follow the order of the list: "b" comes second in it but has the first
    // label. The one with the id passed to update() says FOCUS.
    EXPECT_EQ(figures.labels()[0].state, "ECHO");
    EXPECT_EQ(figures.labels()[1].state, "FOCUS");
    enemies.pop_back();
    figures.update(enemies, 10, "");
    EXPECT_FALSE(figures.find("b"));
    figures.reset();
    EXPECT_TRUE(scene.children().empty());
}

TEST_F(EnemyFiguresTest, ABlowStopsWhoGaveAndWhoGotIt) {
    figures.update(enemies, 1000, "");
    figures.process_event(
        {{"id", "e1"}, {"kind", "hit"}, {"variantId", "heavy"}, {"targetId", "b"}, {"actorId", "me"}, {"at", 1000}},
        1000);
    enemies[1]["x"] = 5;
    figures.update(enemies, 1100, "");
    EXPECT_EQ(figures.find("b")->space.origin.x, 0) << "held where it was hit";
    EXPECT_TRUE(figures.frozen("me"));
    // A heavy hit stops both for 7 * 16 = 112 ms. The hold ends at 1112 itself, not after it.
    // frozen() takes no time, so an update has to bring the new one first.
    figures.update(enemies, 1000 + 7 * 16, "");
    EXPECT_FALSE(figures.frozen("me"));
    figures.update(enemies, 1120, "");
    EXPECT_EQ(figures.find("b")->space.origin.x, 5);
    // The id "e1" has been used before, so the later time doesn't matter.
    figures.process_event({{"id", "e1"}, {"kind", "hit"}, {"targetId", "b"}, {"at", 2000}}, 2000);
    EXPECT_FALSE(figures.frozen("b")) << "each event once";
    // This event has no "at", and still it freezes its target at the time passed beside it.
    figures.process_event(
        {{"id", "e2"}, {"kind", "hit"}, {"skill", "pulse-wave"}, {"targetId", "b"}, {"actorId", "me"}}, 2000);
    EXPECT_TRUE(figures.frozen("b"));
    EXPECT_FALSE(figures.frozen("me")) << "a pulse strikes from afar";
}

}  // namespace
}  // namespace models
