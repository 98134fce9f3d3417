#pragma once
// How figures move: every stance has the same list of clips, so that nobody vanishes while an animation plays.
#include <string>
#include <vector>

#include "art/figures/skeleton.h"

namespace art {

struct Still {
    double seconds;  // from the start of the clip
    Pose pose;
};

struct Clip {
    std::string name;    // as the game draws it
    std::string source;  // as the world server calls the same movement
    bool loop;
    double duration;
    std::vector<Still> frames;
};

// A way to hold oneself, shared by all families whose figures differ only in what they carry.
struct Stance {
    std::string name;
    double distance;  // metres from the camera to the point the figure stands on
    std::vector<Clip> clips;
};
const std::vector<Stance>& stances();
const Stance& stance(const std::string& name);

// A foot on the ground goes back by the same amount every frame of these cycles. At a clip's natural rate the game
// must move the figure this far along the ground, or it slips.
inline constexpr int walk_step = 5, run_step = 7, cycle_frames = 8;  // pixels a frame

// What the hands do while the legs stand, walk, run or jump.
enum class Hold { free, blade, gun };
Clip idle(Hold hold);
Clip walk(Hold hold);
Clip run(Hold hold);
std::vector<Clip> gaits(Hold hold);  // all three
std::vector<Clip> jumps(Hold hold);

// combat, pulse, strike1 to strike4
std::vector<Clip> fist_fight();
std::vector<Clip> sword_fight();
std::vector<Clip> gun_fight();

// bankai, fall, getup, roll, heavy
std::vector<Clip> feats(Hold hold);

// Off foot a few poses serve all clips.
std::vector<Clip> flying();
std::vector<Clip> riding();

}  // namespace art
