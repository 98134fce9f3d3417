#pragma once
// From how far the player pushes to how fast the character goes, and the constants of its jumps.
#include "engine/base/geometry.h"
#include "engine/files/files.h"

namespace game {

class Locomotion {
public:
    struct Rules {
        double deadzone, run_enter, run_exit;  // of the input, 0 to 1
        double run_min, run_max, run_span;     // metres a second, over that much of the input
        double walk_min, walk_max, walk_span;
        double turn_response;                                        // a second
        double jump_buffer, coyote_time, air_start_duration;         // seconds
        double gravity, jump_speed, takeoff_hold, landing_duration;  // metres and seconds
    };
    struct Pace {
        bool running = false;
        double speed = 0;  // metres a second
    };

    explicit Locomotion(const Rules& rules) : rules_(rules) {}
    static engine::Result<Locomotion> load(const engine::Package& package);

    const Rules& rules() const { return rules_; }
    Pace movement(double amount, bool was_running) const;
    double turn_alpha(double seconds) const;  // the part of the remaining angle to close

    // A jump asked for a moment too early, or just after leaving an edge, still counts.
    void buffer_jump() { jump_buffer_ = rules_.jump_buffer; }
    void advance_jump_window(std::string_view phase, double seconds);  // "ground", "takeoff", "air", "land"
    bool can_takeoff(std::string_view phase) const;
    void clear_jump() { jump_buffer_ = coyote_ = 0; }

private:
    Rules rules_;
    double jump_buffer_ = 0, coyote_ = 0;  // seconds left
};

}  // namespace game
