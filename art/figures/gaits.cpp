// Standing, walking, running, jumping.
#include "art/figures/motion.h"

namespace art {
namespace {

// The path of one foot over eight frames; the other foot is four frames behind.
struct Step {
    double ahead, lift, toe;
};
constexpr Step walk_path[cycle_frames] = {{10, 0, -16},   {5, 0, 0},   {0, 0, 0},  {-5, 0, 4},
                                          {-10, 2.2, 26}, {-9, 5, 42}, {0, 6, 16}, {9, 3, -16}};
constexpr Step run_path[cycle_frames] = {{9, 0, -12},   {2, 0, 0},    {-5, 0.5, 16}, {-12, 4, 50},
                                         {-12, 11, 75}, {-3, 12, 45}, {7, 9, 8},     {12, 4, -16}};

void hold_still(Pose& p, Hold hold) {
    if (hold == Hold::blade) p.hand[0] = {-6.4, -13, 2}, p.blade = {-0.35, -0.6, 0.75};
    if (hold == Hold::gun) p.hand[0] = {-4.5, -11, 7}, p.blade = {-0.35, 0.35, 0.9};
}

std::vector<Still> evenly(double duration, const std::vector<Pose>& poses) {
    std::vector<Still> out;
    for (std::size_t i = 0; i < poses.size(); i++)
        out.push_back({duration * static_cast<double>(i) / static_cast<double>(poses.size()), poses[i]});
    return out;
}

}  // namespace

Clip idle(Hold hold) {
    Pose rest;
    hold_still(rest, hold);
    Pose in = rest;  // a breath lifts the shoulders, the arms come after
    in.root.y = -0.6;
    in.hand[0].y += 0.7;
    in.hand[1].y += 0.7;
    Pose closed = rest;
    closed.mood = blink;
    return {"idle", "idle", true, 3.2, {{0, rest}, {0.8, in}, {1.6, rest}, {2.4, in}, {3.0, closed}}};
}

Clip walk(Hold hold) {
    constexpr double bob[4] = {-2.8, -3, -0.8, -0.6};  // contact, down, passing, up
    std::vector<Pose> poses;
    for (int f = 0; f < cycle_frames; f++) {
        const double swing = cosine(f * 45);  // 1: right foot in front
        Pose p;
        p.root = {-1.7 * sine(f * 45), bob[f % 4], 0};  // over the standing foot
        p.lean = 5;
        p.twist = 12 * swing;
        for (int i : {0, 1}) {
            const Step& s = walk_path[(f + i * 4) % cycle_frames];
            p.foot[i] = {side[i] * -1.3, s.lift, s.ahead};
            p.toe[i] = s.toe;
            p.hand[i] = {side[i] * 5, -14 + std::fabs(swing) * 1.5, 1 + side[i] * 7 * swing};
        }
        if (hold == Hold::blade) p.hand[0] = {-5.5, -13, -3 - 3 * swing}, p.blade = {-0.35, -0.45, -0.8};
        if (hold == Hold::gun) p.hand[0] = {-3.5, -10, 6 - swing}, p.blade = {-0.35, 0.5, 0.8};
        p.sway = {0, 1.5 + 1.5 * sine(f * 90), -3};
        poses.push_back(p);
    }
    return {"walk", "walk", true, 0.72, evenly(0.72, poses)};
}

Clip run(Hold hold) {
    constexpr double bob[4] = {-2.2, -3.5, -1, 2.5};  // contact, pressed, push, flight
    std::vector<Pose> poses;
    for (int f = 0; f < cycle_frames; f++) {
        const double swing = cosine(f * 45 - 20);
        Pose p;
        p.root = {0, bob[f % 4], 0};
        p.lean = 16;
        p.nod = -6;
        p.twist = 14 * swing;
        for (int i : {0, 1}) {
            const Step& s = run_path[(f + i * 4) % cycle_frames];
            p.foot[i] = {side[i] * -1, s.lift, s.ahead};
            p.toe[i] = s.toe;
            p.hand[i] = {side[i] * 4, -9 - side[i] * 2 * swing, 2 + side[i] * 9 * swing};  // bent arms
        }
        if (hold == Hold::blade) p.hand[0] = {-6, -11, -5 - 3 * swing}, p.blade = {-0.35, 0.1, -1};
        if (hold == Hold::gun) p.hand[0] = {-2, -8, 7 - swing}, p.blade = {-0.5, 0.75, 0.3};
        p.sway = {0, 7 + 2 * sine(f * 90), -9};
        poses.push_back(p);
    }
    return {"run", "jog", true, 0.48, evenly(0.48, poses)};
}

// The legs walk, low and without a sway; all above them keeps the guard.
Clip prowl(const Pose& ready) {
    constexpr double bob[4] = {-1.2, -1.2, 0, 0};
    std::vector<Pose> poses;
    for (int f = 0; f < cycle_frames; f++) {
        Pose p = ready;
        p.root.y += bob[f % 4];
        for (int i : {0, 1}) {
            const Step& s = walk_path[(f + i * 4) % cycle_frames];
            p.foot[i] = {side[i] * 1.5, s.lift * 0.7, s.ahead};
            p.toe[i] = s.toe * 0.7;
        }
        p.sway = {0, 1.5, -3};
        poses.push_back(p);
    }
    return {"prowl", "combat_prowl", true, 0.72, evenly(0.72, poses)};
}

std::vector<Clip> gaits(Hold hold) { return {idle(hold), walk(hold), run(hold)}; }

std::vector<Clip> jumps(Hold hold) {
    const bool armed = hold != Hold::free;
    Pose crouch, stretch, tucked, pressed;
    crouch.root = {0, -7, -1}, crouch.lean = 20;
    crouch.hand = {{{-5, -11, -7}, {5, -11, -7}}};
    crouch.blade = {-0.3, 0.1, -1}, crouch.sway = {0, 3, 0};

    stretch.root = {0, 2, 1}, stretch.lean = 2;
    stretch.hand = {{{-8, -8, -4}, {7, 6, 8}}};
    stretch.foot = {{{0, 1, -4}, {0, 6, 2}}}, stretch.toe = {55, 50};
    stretch.blade = {-0.4, -0.5, -0.8}, stretch.sway = {0, -5, -3};

    tucked.root = {0, 1, 0}, tucked.lean = 10;
    tucked.hand = {{{-12, -3, -2}, {12, -2, 2}}};
    tucked.foot = {{{0, 10, 5}, {0, 7, -5}}}, tucked.toe = {20, 30};
    tucked.blade = {-0.6, 0.3, -0.8}, tucked.sway = {0, 6, -2};

    pressed.root = {0, -9, 0}, pressed.lean = 26;
    pressed.hand = {{{-10, -9, 2}, {10, -9, 4}}};
    pressed.foot = {{{-2, 0, 3}, {2, 0, -2}}};
    pressed.blade = {-0.7, 0.2, -0.7}, pressed.sway = {0, 12, -2};

    Pose rise = pressed;  // half way up again
    rise.root.y = -4, rise.lean = 12;
    rise.hand = {{{-7, -12, 2}, {7, -12, 3}}};
    if (armed) rise.blade = {-0.5, -0.3, 0.2};
    return {{"jump_start", "jump_start", false, 0.2, {{0, crouch}, {0.08, stretch}}},
            {"jump_loop", "jump_loop", true, 0.4, {{0, tucked}}},
            {"jump_land", "jump_land", false, 0.24, {{0, pressed}, {0.14, rise}}}};
}

}  // namespace art
