#include "engine/host/frame_pace.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace engine {

void FramePace::wait() {
    using Seconds = std::chrono::duration<double>;
    const auto now = [] { return Seconds(std::chrono::steady_clock::now().time_since_epoch()).count(); };
    due_ = std::max(due_ + frame_time, now() - frame_time);  // a late round is not made up for by a rush
    if (const double early = due_ - now(); early > 0) std::this_thread::sleep_for(Seconds(early));
}

}  // namespace engine
