#pragma once
// Long work in slices between frames, so that the picture never stands still:
//     for (const auto& file : files) {
//         read(file);
//         co_await slices.rest();
//     }
#include <algorithm>
#include <optional>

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

// The same in one go, where nobody waits for frames:
//     const auto wardrobe = at_once([&](Scheduler& frames) { return Wardrobe::load(package, frames); });
template <class Begin>
auto at_once(const Begin& begin) {
    const SystemClock clock;
    Scheduler scheduler(clock);
    const auto finished = [&scheduler]<class T>(Task<T> work) {
        const auto keep = [](Task<T> from, std::optional<T>& to) -> Task<> { to.emplace(co_await std::move(from)); };
        std::optional<T> result;
        Tasks tasks;
        tasks.start(keep(std::move(work), result));
        while (!tasks.empty()) scheduler.run();
        return *std::move(result);
    };
    return finished(begin(scheduler));
}

}  // namespace engine
