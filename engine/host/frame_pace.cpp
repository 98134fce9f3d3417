#include "engine/host/frame_pace.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace engine {
namespace {

constexpr double short_rest = 0.001;  // seconds

}  // namespace

void FramePace::wait(const std::function<bool()>& meanwhile) {
    using Seconds = std::chrono::duration<double>;
    const auto now = [] { return Seconds(std::chrono::steady_clock::now().time_since_epoch()).count(); };
    due_ = std::max(due_ + round_time_, now() - round_time_);  // a late round is not made up for by a rush
    while (now() < due_) {
        const bool again = meanwhile && meanwhile();
        const double early = due_ - now();
        std::this_thread::sleep_for(Seconds(again ? std::min(early, short_rest) : early));
    }
}

}  // namespace engine
