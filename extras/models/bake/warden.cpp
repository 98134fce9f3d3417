/*
 * Builds the warden's body and the clips it fights with. The body is made of simple solids put on
 * the bones of a Figure, each rigid on its bone. The clips are made of stances: most are the guard
 * with some bones changed, and each key joins a stance to a time and a shift of the hips. Angles
 * and shifts are tuned to the bone lengths of Figure, so a change to those moves feet off the
 * ground here.
 */
#include "extras/models/bake/warden.h"

namespace models {

using engine::Color;
using engine::Vec3;

namespace {

// The game gives all of it one colour: these are its shades.
constexpr Color plate = Color::rgb(0xffffff), joint = Color::rgb(0x54617c), trim = Color::rgb(0xb9c6dc),
                light = Color::rgb(0xfff2c4);

}  // namespace

engine::model::Model warden() {
    using engine::model::ball;
    using engine::model::box;
    using engine::model::cylinder;
    // Places are given from the bone, not from the ground: the chest bone is 1.22 up, so a body at
    // 0.14 on it is centred at 1.36.
    Figure made;
    made.put("hips", cylinder(0.15, 0.19, 0.18, 8, nullptr), {0, 0.02, 0}, plate);
    made.put("hips", cylinder(0.195, 0.195, 0.05, 8, nullptr), {0, 0.08, 0}, trim);
    made.put("spine", cylinder(0.12, 0.12, 0.16, 8, nullptr), {0, 0.06, 0}, joint);
    made.put("chest", cylinder(0.26, 0.17, 0.3, 8, nullptr), {0, 0.14, 0}, plate);
    made.put("chest", cylinder(0.12, 0.25, 0.06, 8, nullptr), {0, 0.31, 0}, trim);
    // A lean of 1.4 radians, about 80 degrees, tips the upright disc over so that its flat side
    // looks forward out of the chest.
    made.put("chest", cylinder(0.055, 0.055, 0.04, 8, nullptr), {0, 0.17, 0.225}, light, 1.4);
    made.put("head", cylinder(0.06, 0.07, 0.1, 6, nullptr), {0, -0.01, 0}, joint);
    made.put("head", ball({0.125, 0.15, 0.135}, 10, nullptr), {0, 0.15, 0}, plate);
    made.put("head", box({0.2, 0.045, 0.06}, nullptr), {0, 0.15, 0.105}, light);
    made.put("head", box({0.03, 0.12, 0.2}, nullptr), {0, 0.27, -0.02}, trim, -0.15);
    // Only what lies off the middle of its bone needs the side as a sign; the bones themselves are
    // mirrored already.
    for (const double side : {1.0, -1.0}) {
        const std::string tail = side > 0 ? "_l" : "_r";
        made.put("arm" + tail, ball({0.115, 0.1, 0.12}, 8, nullptr), {side * 0.02, 0.03, 0}, plate);
        made.put("arm" + tail, cylinder(0.055, 0.05, 0.24, 6, nullptr), {0, -0.15, 0}, joint);
        // Set right on the joint, the ball covers the gap that opens when the elbow bends.
        made.put("forearm" + tail, ball({0.06, 0.06, 0.06}, 6, nullptr), {}, trim);
        made.put("forearm" + tail, cylinder(0.055, 0.085, 0.22, 8, nullptr), {0, -0.15, 0}, plate);
        // The fist hangs on the forearm, 0.04 below where the hand bone starts. No body is on the
        // hand bones, so turning them in a stance would show nothing.
        made.put("forearm" + tail, box({0.11, 0.12, 0.12}, nullptr), {0, -0.3, 0}, trim);
        made.put("thigh" + tail, cylinder(0.095, 0.075, 0.34, 8, nullptr), {0, -0.18, 0}, plate);
        made.put("shin" + tail, ball({0.07, 0.07, 0.075}, 6, nullptr), {0, 0, 0.01}, joint);
        made.put("shin" + tail, cylinder(0.07, 0.1, 0.32, 8, nullptr), {0, -0.2, 0}, plate);
        // The foot bone is 0.08 above the ground. The box is 0.08 high and centred 0.04 lower, so
        // its sole is at 0.
        made.put("foot" + tail, box({0.14, 0.08, 0.28}, nullptr), {0, -0.04, 0.05}, trim);
    }
    return std::move(made).done("warden");
}

// ---- How it moves

namespace {

// Negative angles around x swing a limb forward. Those of a leg add up from hip to foot: on the
// left -30 + 42 - 12 = 0, so the sole is level; on the right 10 + 24 - 30 = 4, nearly so. Whoever
// changes a thigh or shin has to make up for it at the foot.
const Stance guard = {{"spine", {8, 0, 0}},       {"chest", {4, -18, 0}},     {"head", {-6, 16, 0}},
                      {"arm_l", {-52, 0, 14}},    {"forearm_l", {-82, 0, 0}}, {"arm_r", {-26, 0, -16}},
                      {"forearm_r", {-98, 0, 0}}, {"thigh_l", {-30, 0, 5}},   {"shin_l", {42, 0, 0}},
                      {"foot_l", {-12, 0, 0}},    {"thigh_r", {10, 0, -6}},   {"shin_r", {24, 0, 0}},
                      {"foot_r", {-30, 0, 0}}};
// The bent legs of the guard reach about 0.73 down instead of 0.8, so the hips sink by the
// difference to keep the feet on the ground.
constexpr Vec3 crouch(0, -0.07, 0);

}  // namespace

engine::Json warden_motion() {
    // Three degrees at the chest and the left arm, four at the right forearm: enough to look
    // alive. The chest's -18 is repeated because with() replaces the whole turn.
    const Stance breath = with(guard, {{"chest", {7, -18, 0}}, {"arm_l", {-49, 0, 15}}, {"forearm_r", {-94, 0, 0}}});
    // Turning the chest to -46 takes the right shoulder back, and the arm's 34 swings the elbow
    // behind the body.
    const Stance drawn = with(guard, {{"chest", {0, -46, 0}}, {"arm_r", {34, 0, -20}}, {"forearm_r", {-118, 0, 0}}});
    // The chest turns from -46 to 38, which carries the right shoulder forward with the fist. The
    // head turns against it, 38 - 36 = 2, and so keeps facing ahead.
    const Stance thrust = with(guard, {{"spine", {16, 0, 0}},
                                       {"chest", {6, 38, 0}},
                                       {"head", {-10, -36, 0}},
                                       {"arm_r", {-92, 0, 4}},
                                       {"forearm_r", {-4, 0, 0}},
                                       {"arm_l", {-8, 0, 20}},
                                       {"thigh_r", {26, 0, -6}},
                                       {"shin_r", {10, 0, 0}}});
    // The chest winds up to the left, to 62, and the sweep ends at -66: 128 degrees in the 0.18
    // seconds between their keys. The left arm is turned around all three axes, so here the order
    // in which clip() multiplies them shows.
    const Stance wound = with(guard, {{"chest", {0, 62, 0}},
                                      {"head", {0, -50, 0}},
                                      {"arm_l", {-70, 40, 60}},
                                      {"forearm_l", {-40, 0, 0}},
                                      {"arm_r", {-60, 0, 30}}});
    const Stance swept = with(guard, {{"spine", {14, 0, 0}},
                                      {"chest", {8, -66, 0}},
                                      {"head", {-8, 56, 0}},
                                      {"arm_l", {-84, 0, -36}},
                                      {"forearm_l", {-8, 0, 0}},
                                      {"arm_r", {20, 0, -46}}});
    // At -180 the arms would point straight up along the trunk; -188 takes them a little behind
    // it. The head's 16 makes up for about half of the 30 degrees by which spine and chest lean
    // back.
    const Stance raised = with(guard, {{"spine", {-14, 0, 0}},
                                       {"chest", {-16, 0, 0}},
                                       {"head", {16, 0, 0}},
                                       {"arm_l", {-188, 0, 8}},
                                       {"forearm_l", {-34, 0, 0}},
                                       {"arm_r", {-188, 0, -8}},
                                       {"forearm_r", {-34, 0, 0}}});
    // Spine and chest bend 34 + 24 = 58 forward and the arms are at -62 from there, so they end up
    // pointing almost straight down.
    const Stance slammed = with(guard, {{"spine", {34, 0, 0}},
                                        {"chest", {24, 0, 0}},
                                        {"head", {-34, 0, 0}},
                                        {"arm_l", {-62, 0, 6}},
                                        {"forearm_l", {-4, 0, 0}},
                                        {"arm_r", {-62, 0, -6}},
                                        {"forearm_r", {-4, 0, 0}},
                                        {"thigh_l", {-62, 0, 8}},
                                        {"shin_l", {78, 0, 0}},
                                        {"thigh_r", {-20, 0, -8}},
                                        {"shin_r", {72, 0, 0}}});
    // Also the start of the fall, which goes on from this stance.
    const Stance hurt = with(guard, {{"spine", {-18, 0, 6}},
                                     {"chest", {-16, 24, 0}},
                                     {"head", {22, -10, 8}},
                                     {"arm_l", {10, 0, 40}},
                                     {"forearm_l", {-50, 0, 0}},
                                     {"arm_r", {16, 0, -44}},
                                     {"forearm_r", {-40, 0, 0}},
                                     {"thigh_r", {30, 0, -6}}});
    // Not based on the guard: bones left out are at rest. Turning the hips by -88 lays the whole
    // body on its back, since every other bone hangs from them.
    const Stance lying = {{"hips", {-88, 0, 0}},     {"head", {10, 0, 0}},       {"arm_l", {10, 0, 62}},
                          {"arm_r", {6, 0, -54}},    {"forearm_l", {-22, 0, 0}}, {"forearm_r", {-30, 0, 0}},
                          {"thigh_l", {-34, 0, 10}}, {"shin_l", {48, 0, 0}},     {"thigh_r", {-6, 0, -8}},
                          {"shin_r", {10, 0, 0}}};
    // The hips aren't named, so they are upright again. The right shin lies along the ground, -4 +
    // 94 = 90, while the left stands, -86 + 88 = 2. With the hips lowered by 0.46, the right knee
    // is at 0.94 - 0.46 - 0.06 - 0.4 = 0.02.
    const Stance kneeling = {{"spine", {26, 0, 0}},      {"head", {-18, 0, 0}},    {"arm_l", {-40, 0, 10}},
                             {"forearm_l", {-30, 0, 0}}, {"arm_r", {-10, 0, -14}}, {"forearm_r", {-40, 0, 0}},
                             {"thigh_l", {-86, 0, 6}},   {"shin_l", {88, 0, 0}},   {"thigh_r", {-4, 0, -4}},
                             {"shin_r", {94, 0, 0}}};

    // A stance given at two times in a row is held between them, as the thrust is from 0.42 to
    // 0.56. The guard and the attacks begin and end in the same guard, so they can follow one
    // another, and the guard can loop without a jump. The fall ends lying, and getting up begins
    // with the same stance and the same shift of the hips; change both together. In the fall the
    // hips rise by 0.06 at 0.62 and drop again, a small bounce.
    engine::Json clips = {
        {"combat_guard", clip({{0, guard, crouch}, {0.9, breath, {0, -0.055, 0}}, {1.8, guard, crouch}}, true)},
        {"combat_jab", clip({{0, guard, crouch},
                             {0.3, drawn, {0, -0.09, -0.06}},
                             {0.42, thrust, {0, -0.12, 0.22}},
                             {0.56, thrust, {0, -0.12, 0.24}},
                             {0.9, guard, crouch}})},
        {"combat_slash_2", clip({{0, guard, crouch},
                                 {0.4, wound, {0, -0.1, -0.05}},
                                 {0.58, swept, {0, -0.13, 0.12}},
                                 {0.76, swept, {0, -0.13, 0.12}},
                                 {1.1, guard, crouch}})},
        {"combat_heavy", clip({{0, guard, crouch},
                               {0.5, raised, {0, 0.03, -0.05}},
                               {0.72, raised, {0, 0.04, -0.05}},
                               {0.84, slammed, {0, -0.26, 0.2}},
                               {1.08, slammed, {0, -0.26, 0.2}},
                               {1.5, guard, crouch}})},
        {"combat_stagger", clip({{0, guard, crouch},
                                 {0.12, hurt, {0, -0.04, -0.18}},
                                 {0.36, hurt, {0, -0.06, -0.2}},
                                 {0.65, guard, crouch}})},
        {"combat_fall", clip({{0, hurt, {0, -0.04, -0.1}},
                              {0.3, with(hurt, {{"hips", {-40, 0, 0}}}), {0, -0.3, -0.4}},
                              {0.52, lying, {0, -0.78, -0.6}},
                              {0.62, lying, {0, -0.72, -0.62}},
                              {0.74, lying, {0, -0.78, -0.62}},
                              {1, lying, {0, -0.78, -0.62}}})},
        {"combat_getup", clip({{0, lying, {0, -0.78, -0.62}},
                               {0.45, kneeling, {0, -0.46, -0.2}},
                               {0.7, with(guard, {{"spine", {30, 0, 0}}}), {0, -0.2, -0.05}},
                               {1, guard, crouch}})}};
    // Falling and getting up share a key, so one cuts to the other. That doesn't show, because the
    // poses where they meet are equal.
    return motion(std::move(clips), {{"combat_guard", "guard"}, {"combat_fall", "down"}, {"combat_getup", "down"}});
}

}  // namespace models
