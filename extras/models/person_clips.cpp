/*
 * Plays a named deed on a skeleton by advancing one clock and writing the sampled tracks straight
 * into the bones. Only one deed plays at a time, and a change of name starts its clip from the
 * beginning without a blend.
 */
#include "extras/models/person_clips.h"

namespace models {
namespace {

struct Deed {
    std::string_view name, clip;
    bool loops;  // else the last frame stays
};
constexpr Deed deeds[] = {{"idle", "Idle_Loop_original", true}, {"walk", "Walk_Loop", true},
                          {"jog", "Jog_Fwd_Loop", true},        {"jump_start", "Jump_Start", false},
                          {"jump_loop", "Jump_Loop", true},     {"jump_land", "Jump_Land", false},
                          {"punch_jab", "Punch_Jab", false},    {"punch_cross", "Punch_Cross", false}};

}  // namespace

double PersonClips::rate(const std::string& deed, double speed) const {
    const auto gait = motion_.gait.find(deed);
    if (gait == motion_.gait.end()) return 1;
    const auto& [stride, stance, duration] = gait->second;
    // A foot on the ground covers the scaled stride in stance · duration seconds, which gives the
    // clip's natural speed. A stride of 0.9, scale 1, stance 0.6 and duration 1 make 1.5, so at
    // speed 3 it plays twice as fast. The floor keeps it creeping at a standstill.
    return std::max(0.05, speed / (stride * scale_ / (stance * duration)));
}

void PersonClips::animate(const std::string& name, double dt, double speed) {
    // Asking again for the same deed goes on with it, so a finished punch starts over only after
    // another name came between.
    if (name != deed_) deed_ = name, time_ = 0;
    time_ += dt * rate(name, speed);
    const Deed* deed = std::find_if(std::begin(deeds), std::end(deeds), [&](const Deed& d) { return d.name == name; });
    const bool known = deed != std::end(deeds);
    // An unknown name falls back to the first row of the table, so idle must stay there.
    const Clip* clip = motion_.find(known ? deed->clip : deeds[0].clip);
    if (!clip || clip->duration <= 0) return;
    const double at = known && deed->loops ? std::fmod(time_, clip->duration) : std::min(time_, clip->duration);
    for (const Track& track : clip->tracks)
        if (const int bone = skeleton_.find(track.bone); bone >= 0 && track.property != Track::Property::scale)
            set(skeleton_.bones[std::size_t(bone)].pose, track.property, track.at(at));
}

}  // namespace models
