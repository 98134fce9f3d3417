#pragma once
// Holds a loop to so many rounds a second at most.
#include <functional>

namespace engine {

class FramePace {
public:
    static constexpr double frame_time = 1.0 / 60;  // usually
    explicit FramePace(double round_time = frame_time) : round_time_(round_time) {}
    // Until the next round is due; at once when it is late. As long as `meanwhile` gives true, it is called again and
    // again until then.
    void wait(const std::function<bool()>& meanwhile = {});

private:
    double round_time_;
    double due_ = 0;  // seconds of the steady clock
};

}  // namespace engine
