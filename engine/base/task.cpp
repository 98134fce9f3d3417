/*
 * Gathers the waiters whose wait is over in one ready queue and resumes them in turn until it is
 * empty.
 */
#include "engine/base/task.h"

namespace engine {

void Scheduler::run() {
    // Taken before anything resumes, so a task that awaits next_frame() during this run waits for
    // the following one.
    ready_.take(next_frame_);
    timers_.each([&](Waiter& waiter) {
        if (waiter.due <= clock_.seconds()) ready_.push_back(waiter);
    });
    while (!ready_.empty()) {
        Waiter& waiter = ready_.front();
        // Leaves the queue first, as resuming may end the coroutine frame that holds the waiter.
        waiter.unlink();
        waiter.handle.resume();
    }
}

void Scheduler::frame_drawn() { ready_.take(drawn_); }

Tasks::Root Tasks::drive(Tasks&, Task<> task) { co_await std::move(task); }

void Tasks::stop() {
    while (!running_.empty()) std::coroutine_handle<Root::promise_type>::from_promise(running_.front()).destroy();
}

}  // namespace engine
