#pragma once
// Holds a loop to 60 rounds a second at most.
#include <functional>

namespace engine {

class FramePace {
public:
    static constexpr double frame_time = 1.0 / 60;
    // Until the next round is due; at once when it is late. As long as `meanwhile` gives true, it is called again and
    // again until then.
    void wait(const std::function<bool()>& meanwhile = {});

private:
    double due_ = 0;  // seconds of the steady clock
};

}  // namespace engine
