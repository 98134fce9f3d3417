#include "game/live/track.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Vec3;

namespace {

// Milliseconds. A row is made once in 50 and travels with the next beat of the world, so this lets the next one arrive.
constexpr double behind = 100;
constexpr double longest_guess = 600;  // without news one goes on for so long
constexpr double pace_window = 90;     // over which the pace is measured: a single row is too short
constexpr double starting = 60;        // from standing, the first step began at most that long before its row
constexpr double remembered = 300;
constexpr double late_by = 60;  // at most, a row gets its stamp after it was made
constexpr double trust = 0.1;   // in a stamp, among the steps of one walk

constexpr double forgetting = 0.005;  // of the fastest way here, so that slower ones are believed after a while
constexpr double hurry = 0.1;         // by which the shown time runs faster or slower to catch up
constexpr double lost = 1000;         // farther off it jumps

}  // namespace

void Playback::heard(double stamp, double seconds) {
    const double ahead = stamp - seconds * 1000;
    ahead_ = std::max(ahead, ahead_.value_or(ahead));
}

void Playback::advance(double seconds, double dt) {
    if (!ahead_) return;
    *ahead_ -= forgetting * dt * 1000;
    const double goal = seconds * 1000 + *ahead_ - behind, next = shown_ + dt * 1000, off = goal - next;
    const bool jumps = !std::exchange(started_, true) || std::abs(off) > lost;
    shown_ = jumps ? goal : next + std::clamp(off, -hurry * dt * 1000, hurry * dt * 1000);
}

void Track::start(Step step) {
    latest_ = step.at;
    place_ = step.place;
    astray_ = {};
    steps_.clear();
    steps_.push_back(std::move(step));
}

// A row is stamped where it arrives, sometimes sooner, sometimes later. Within a walk its length and speed tell better
// when it was made.
double Track::when(const Step& step) const {
    const Step& last = steps_.back();
    if (last.speed == 0 || step.speed == 0) return std::max(step.at, last.at + 1);
    const double took = std::hypot(step.place.x - last.place.x, step.place.z - last.place.z) / step.speed * 1000;
    const double made = std::clamp(engine::lerp(last.at + took, step.at, trust), step.at - late_by, step.at + late_by);
    return std::max(made, last.at + 1);
}

void Track::add(Step step) {
    if (step.at <= latest_) return;
    latest_ = step.at;
    step.at = when(step);
    const Vec3 expected = at(now_);
    const auto old =
        std::find_if(steps_.begin(), steps_.end(), [&](const Step& s) { return s.at > now_ - remembered; });
    if (old - steps_.begin() > 1) steps_.erase(steps_.begin(), old - 1);
    steps_.push_back(std::move(step));
    astray_ += expected - at(now_);
}

void Track::rest(double now) {
    Step here = step();
    here.at = now;
    here.place = place_;
    here.speed = 0;
    here.clip = "idle";
    start(std::move(here));
}

void Track::play(double now, double share) {
    now_ = now;
    astray_ = astray_ * (1 - share);
    place_ = at(now) + astray_;
}

std::size_t Track::under_way(double time) const {
    const auto next =
        std::upper_bound(steps_.begin(), steps_.end(), time, [](double t, const Step& step) { return t < step.at; });
    return next == steps_.begin() ? 0 : static_cast<std::size_t>(next - steps_.begin()) - 1;
}

const Track::Step& Track::step() const { return steps_[under_way(now_)]; }

double Track::clip_seconds() const {
    const Step& now = step();
    return now.clip_time + (now.clip_paused ? 0 : std::max(0.0, now_ - now.at) / 1000);
}

Vec3 Track::at(double time) const {
    const std::size_t i = under_way(time);
    const Step& from = steps_[i];
    if (time <= from.at) return from.place;
    if (i + 1 == steps_.size()) return beyond(time);
    const Step& to = steps_[i + 1];
    const double began = from.speed > 0 ? from.at : std::max(from.at, to.at - starting);
    return from.place + (to.place - from.place) * std::clamp((time - began) / (to.at - began), 0.0, 1.0);
}

Vec3 Track::beyond(double time) const {
    const Step& last = steps_.back();
    if (last.speed == 0) return last.place;
    for (auto earlier = steps_.rbegin() + 1; earlier != steps_.rend() && earlier->speed > 0; ++earlier)
        if (const double took = last.at - earlier->at; took >= pace_window)
            return last.place + (last.place - earlier->place) * (std::min(time - last.at, longest_guess) / took);
    return last.place;
}

}  // namespace game
