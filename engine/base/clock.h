#pragma once
// Time is passed in, so that tests move it by hand.
#include <cstdint>

namespace engine {

class Clock {
public:
    virtual ~Clock() = default;
    virtual std::int64_t ticks_usec() const = 0;  // since the program's start, never goes back
    virtual std::int64_t unix_msec() const = 0;   // wall clock, may jump

    std::int64_t ticks_msec() const { return ticks_usec() / 1000; }
    double seconds() const { return static_cast<double>(ticks_usec()) / 1e6; }
};

class SystemClock final : public Clock {
public:
    SystemClock();
    std::int64_t ticks_usec() const override;
    std::int64_t unix_msec() const override;

private:
    std::int64_t start_;
};

class ManualClock final : public Clock {
public:
    explicit ManualClock(std::int64_t unix_start_msec = 1'800'000'000'000) : unix_start_(unix_start_msec) {}
    void advance(double seconds) { ticks_ += static_cast<std::int64_t>(seconds * 1e6 + 0.5); }
    // Somebody sets the wall clock; no time passes.
    void leap(double seconds) { unix_start_ += static_cast<std::int64_t>(seconds * 1e3); }
    std::int64_t ticks_usec() const override { return ticks_; }
    std::int64_t unix_msec() const override { return unix_start_ + ticks_ / 1000; }

private:
    std::int64_t ticks_ = 0, unix_start_;
};

}  // namespace engine
