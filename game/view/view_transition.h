#pragma once
// Swings the view from one quarter to another instead of cutting.
#include "engine/files/files.h"

namespace game {

class ViewTransition {
public:
    struct Policy {
        double quarter_seconds = 0, half_seconds = 0;
        static engine::Result<Policy> load(const engine::Package& package);
    };
    explicit ViewTransition(const Policy& policy) : policy_(policy) {}

    bool begin(int source, int target);  // the shorter way; false while turning, or without a turn to make
    bool advance(double dt);             // true in the frame in which it ends
    bool active() const { return active_; }
    int target() const { return target_; }
    double angle() const;  // radians; may lie outside one turn
    int nearest_quarter() const;

private:
    double travelled() const;  // quarters, eased

    Policy policy_;
    bool active_ = false;
    int source_ = 0, target_ = 0, steps_ = 0;
    double elapsed_ = 0, duration_ = 1;  // seconds
};

}  // namespace game
