#pragma once
// The time of day, but it never goes back: when somebody sets the clock, nobody waits an hour for their next blow.
#include <algorithm>

#include "engine/base/clock.h"

namespace local_world {

class OnwardClock final : public engine::Clock {
public:
    explicit OnwardClock(const engine::Clock& clock) : clock_(clock) {}

    std::int64_t ticks_usec() const override { return clock_.ticks_usec(); }
    std::int64_t unix_msec() const override {
        const std::int64_t time = clock_.unix_msec();
        ahead_ = std::max(ahead_, last_ - time);
        return last_ = time + ahead_;
    }

private:
    const engine::Clock& clock_;
    mutable std::int64_t last_ = 0, ahead_ = 0;  // ahead: of the clock, since it was set back
};

}  // namespace local_world
