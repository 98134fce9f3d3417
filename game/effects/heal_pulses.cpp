#include "game/effects/heal_pulses.h"

#include <cmath>

#include "game/effects/at_feet.h"

namespace game {

using engine::Color;

namespace {

constexpr std::size_t most = 8;
constexpr double duration = 1.1, frames_a_second = 12;
constexpr int last_frame = 13;

// In the pixels of figures, around the foot point.
void draw_pulse(engine::Painter pen, int frame) {
    const double t = frame / (duration * frames_a_second);
    const float fade = static_cast<float>(std::sin(engine::pi * std::sqrt(t)) * 0.82);
    const Color green{0.32f, 1, 0.63f, fade}, light{0.76f, 1, 0.83f, fade}, streak{0.3f, 1, 0.6f, fade * 0.45f};
    const double wide = 22 + std::floor(t * 5);
    for (const double side : {-1.0, 1.0}) {
        pen.rect({-wide, 4 * side - 2, 2 * wide, 2}, green);
        pen.rect({-wide - 3, 2 * side - 2, 3, 2}, green);
        pen.rect({wide, 2 * side - 2, 3, 2}, green);
        for (int i = 0; i < 5; ++i)
            pen.rect({side * (23 + 3 * (i % 2)), -12 - 13.0 * i - std::floor(t * 8), 2, 6}, streak);
    }
    constexpr double columns[] = {-28, 24, -23, 29, 2};
    for (int i = 0; i < 5; ++i) {
        const double y = std::round(-12 - 66 * std::fmod(t + 0.19 * i, 1));
        pen.rect({columns[i] + 1, y, 2, 6}, i % 2 ? green : light);
        pen.rect({columns[i] - 1, y + 2, 6, 2}, i % 2 ? green : light);
    }
}

}  // namespace

void HealPulses::read(double seconds) {
    for (const CombatEvent& event : combat_.news()) {
        if (event.kind != "heal") continue;
        for (const std::string_view id : {event.actor_id, event.target_id}) {
            const bool has_one =
                std::any_of(pulses_.begin(), pulses_.end(), [&](const Pulse& p) { return p.actor_id == id; });
            if (!has_one && pulses_.size() < most && live_.feet_of(id)) pulses_.push_back({std::string(id), seconds});
        }
    }
}

void HealPulses::draw(const engine::Painter& painter, const Moment& now) {
    std::erase_if(pulses_,
                  [&](const Pulse& p) { return now.seconds - p.since >= duration || !live_.feet_of(p.actor_id); });
    for (const Pulse& pulse : pulses_) {
        const int frame = std::min(last_frame, static_cast<int>((now.seconds - pulse.since) * frames_a_second));
        draw_pulse(at_feet(painter, now, *live_.feet_of(pulse.actor_id), 1), frame);
    }
}

}  // namespace game
