#pragma once
// Long work in slices between frames, so that the picture never stands still:
//     for (const auto& file : files) {
//         read(file);
//         co_await slices.rest();
//     }
#include <algorithm>

#include "engine/base/task.h"

namespace engine {

class Slices {
public:
    explicit Slices(Scheduler& scheduler, double seconds_a_frame = 0.008)
        : scheduler_(scheduler), least_(seconds_a_frame), started_(scheduler.clock().seconds()) {}

    // Goes on in the next frame once this one's share is used up. Where the picture takes long by itself, the work gets
    // as much time as that, or a slow device would wait for nothing but frames.
    Task<> rest() {
        const double now = scheduler_.clock().seconds();
        if (now - started_ < share_) co_return;
        co_await scheduler_.next_frame();
        started_ = scheduler_.clock().seconds();
        share_ = std::max(least_, started_ - now - quick_frame);
    }

private:
    static constexpr double quick_frame = 1.0 / 60;  // seconds

    Scheduler& scheduler_;
    const double least_;
    double started_, share_ = least_;
};

}  // namespace engine
