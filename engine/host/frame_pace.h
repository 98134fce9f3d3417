#pragma once
// Holds a loop to 60 rounds a second at most.
namespace engine {

class FramePace {
public:
    static constexpr double frame_time = 1.0 / 60;
    void wait();  // until the next round is due; at once when it is late

private:
    double due_ = 0;  // seconds of the steady clock
};

}  // namespace engine
