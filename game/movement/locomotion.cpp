#include "game/movement/locomotion.h"

#include <algorithm>
#include <cmath>

namespace game {
namespace {

constexpr char rules_file[] = "ports/attack-motion-tuning-v1/locomotion-v1.json";

}  // namespace

engine::Result<Locomotion> Locomotion::load(const engine::Package& package) {
    return engine::read_document(package, rules_file, [](const engine::JsonReader& json) {
        const auto gait = json["locomotion"], physics = json["physics"];
        return Locomotion(Rules{.deadzone = gait["deadzone"].number(),
                                .run_enter = gait["runEnter"].number(),
                                .run_exit = gait["runExit"].number(),
                                .run_min = gait["runMin"].number(),
                                .run_max = gait["runMax"].number(),
                                .run_span = gait["runSpan"].number(),
                                .walk_min = gait["walkMin"].number(),
                                .walk_max = gait["walkMax"].number(),
                                .walk_span = gait["walkSpan"].number(),
                                .turn_response = gait["turnResponse"].number(),
                                .jump_buffer = gait["jumpBuffer"].number(),
                                .coyote_time = gait["coyoteTime"].number(),
                                .air_start_duration = gait["airStartDuration"].number(),
                                .gravity = physics["gravity"].number(),
                                .jump_speed = physics["jumpSpeed"].number(),
                                .takeoff_hold = physics["takeoffHold"].number(),
                                .landing_duration = physics["landingDuration"].number()});
    });
}

Locomotion::Pace Locomotion::movement(double amount, bool was_running) const {
    amount = std::clamp(amount, 0.0, 1.0);
    bool running = amount > (was_running ? rules_.run_exit : rules_.run_enter);
    if (!(amount > rules_.deadzone)) return {running, 0};
    if (running)
        return {true, engine::lerp(rules_.run_min, rules_.run_max, (amount - rules_.run_exit) / rules_.run_span)};
    return {false, engine::lerp(rules_.walk_min, rules_.walk_max, (amount - rules_.deadzone) / rules_.walk_span)};
}

double Locomotion::turn_alpha(double seconds) const { return 1 - std::exp(-rules_.turn_response * seconds); }

void Locomotion::advance_jump_window(std::string_view phase, double seconds) {
    jump_buffer_ = std::max(0.0, jump_buffer_ - seconds);
    bool grounded = phase == "ground" || phase == "land";
    coyote_ = grounded ? rules_.coyote_time : std::max(0.0, coyote_ - seconds);
}

bool Locomotion::can_takeoff(std::string_view phase) const {
    return jump_buffer_ > 0 && phase != "takeoff" && (phase != "air" || coyote_ > 0);
}

}  // namespace game
