/*
 * Sets a hand-driven clock back and forth under one OnwardClock and checks that the time it gives
 * out never falls.
 */
#include "local_world/onward_clock.h"

namespace local_world {
namespace {

TEST(OnwardClock, RunsOnWhenTheClockIsSetBack) {
    struct : engine::Clock {
        std::int64_t ticks_usec() const override { return 0; }
        std::int64_t unix_msec() const override { return time; }
        std::int64_t time = 0;
    } clock;
    const OnwardClock onward(clock);
    // The order matters, as each answer builds on the last. From 5050 back to 1000 it stands at
    // 5050, then 1050 adds 50. At the end 550 to 9000 adds 8450 to 5150, which makes 13'600.
    const std::pair<std::int64_t, std::int64_t> cases[] = {{5000, 5000}, {5050, 5050}, {1000, 5050},  {1050, 5100},
                                                           {500, 5100},  {550, 5150},  {9000, 13'600}};
    for (const auto& [time, expected] : cases) {
        clock.time = time;
        EXPECT_EQ(onward.unix_msec(), expected) << "the clock says " << time;
    }
}

}  // namespace
}  // namespace local_world
