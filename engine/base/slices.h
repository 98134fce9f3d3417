#pragma once
// Long work in slices between frames, so that the picture never stands still:
//     for (const auto& file : files) {
//         read(file);
//         co_await slices.rest();
//     }
#include "engine/base/task.h"

namespace engine {

class Slices {
public:
    explicit Slices(Scheduler& scheduler, double seconds_a_frame = 0.008)
        : scheduler_(scheduler), budget_(seconds_a_frame), started_(scheduler.clock().seconds()) {}

    // Goes on in the next frame once this one's share is used up.
    Task<> rest() {
        if (scheduler_.clock().seconds() - started_ < budget_) co_return;
        co_await scheduler_.next_frame();
        started_ = scheduler_.clock().seconds();
    }

private:
    Scheduler& scheduler_;
    double budget_, started_;
};

}  // namespace engine
