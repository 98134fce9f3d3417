#include "game/live/pose_clocks.h"

#include <algorithm>
#include <cmath>

#include "game/live/poses.h"

namespace game {

using engine::pi;
using engine::Vec2;

Facing FacingPolicy::facing(Vec2 direction, Facing previous) const {
    if (!(direction.length() > deadzone)) return previous;
    const double yaw = std::atan2(direction.x, direction.y);
    const double away = std::abs(std::remainder(yaw - yaw_of(previous), 2 * pi));
    return away <= (22.5 + hysteresis_degrees) * pi / 180 ? previous : nearest_facing(yaw);
}

double GaitClock::gait(std::string_view clip, std::string_view family, double duration, double dt, double speed,
                       bool on_foot) {
    const auto strides = [](std::string_view name) { return name == "walk" || name == "run" || name == prowl; };
    duration = std::max(duration, 0.001);
    if (family != family_) {
        family_ = family;
        clip_.clear();
    }
    if (clip != clip_) {
        // From walk to run the same foot stays in front.
        const bool keeps_phase = strides(clip) && strides(clip_);
        seconds_ = keeps_phase ? engine::positive_modulo(seconds_, duration_) / duration_ * duration : 0;
        clip_ = clip;
    }
    duration_ = duration;
    const double drawn = clip == "run" ? speeds_.run : speeds_.walk;
    const double rate = strides(clip) && on_foot ? std::max(0.0, speed / drawn) : 1;
    seconds_ = engine::positive_modulo(seconds_ + std::max(0.0, dt) * rate, duration_);
    return seconds_;
}

void JumpClock::tick(double dt, bool airborne) {
    seconds_ += std::max(0.0, dt);
    if (airborne && (phase_ == Phase::ground || phase_ == Phase::land))
        set(Phase::loop);
    else if (airborne && phase_ == Phase::start && seconds_ >= rules_.air_start_duration)
        set(Phase::loop, seconds_ - rules_.air_start_duration);
    else if (!airborne && phase_ == Phase::land && seconds_ >= rules_.landing_duration)
        set(Phase::ground);
}

std::optional<JumpClock::Pose> JumpClock::pose() const {
    switch (phase_) {
        case Phase::start:
            return Pose{"jump_start", seconds_ * tuning_.source_start / tuning_.start};
        case Phase::loop:
            return Pose{"jump_loop", seconds_};
        case Phase::land:
            return Pose{"jump_land", seconds_ * tuning_.source_landing / tuning_.landing};
        case Phase::ground:
            break;
    }
    return std::nullopt;
}

}  // namespace game
