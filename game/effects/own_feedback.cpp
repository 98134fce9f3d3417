#include "game/effects/own_feedback.h"

#include <cmath>

namespace game {

using engine::Color;
using engine::Vec2;

namespace {

constexpr double sway_seconds = 0.26, red_seconds = 0.18, fresh_ms = 3000;

}  // namespace

void OwnFeedback::read(std::string_view self, double seconds) {
    for (const CombatEvent& event : combat_.news())
        if (event.target_id == self && event.damage > 0 && std::abs(combat_.now() - event.at) < fresh_ms)
            hurt_at_ = seconds;
}

void OwnFeedback::update() {
    const CombatState& own = combat_.own();
    dead_ = own.health && *own.health <= 0 && own.max_health > 0;
}

Jolt OwnFeedback::jolt(double seconds) const {
    const double since = seconds - hurt_at_;
    if (dead_ || since < 0 || since >= sway_seconds) return {};
    const double sway = std::sin(engine::pi * since / sway_seconds);
    return {
        .struck = since < red_seconds, .lean = -0.12 * sway, .shift = Vec2(-5, -3) * (sway / ScreenMapping::art_pixel)};
}

}  // namespace game
