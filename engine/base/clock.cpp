/*
 * Tells the time from std::chrono: ticks_usec counts on the steady clock from the moment the
 * SystemClock was made, whose reading start_ keeps, while unix_msec reads the system clock afresh
 * at each call.
 */
#include "engine/base/clock.h"

#include <chrono>

namespace engine {
namespace {

template <class Unit, class ClockKind>
std::int64_t since_epoch() {
    return std::chrono::duration_cast<Unit>(ClockKind::now().time_since_epoch()).count();
}

}  // namespace

SystemClock::SystemClock() : start_(since_epoch<std::chrono::microseconds, std::chrono::steady_clock>()) {}

std::int64_t SystemClock::ticks_usec() const {
    return since_epoch<std::chrono::microseconds, std::chrono::steady_clock>() - start_;
}

std::int64_t SystemClock::unix_msec() const {
    return since_epoch<std::chrono::milliseconds, std::chrono::system_clock>();
}

}  // namespace engine
