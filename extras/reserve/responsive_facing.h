#pragma once
// Another way to steer: the character looks where one pushes at once, also while it strikes, and ignores small pushes.
#include "game/combat/combat_clock.h"
#include "game/view/facing.h"

namespace reserve {

struct ResponsiveFacing {
    double dead_zone = 0;  // of the stick

    // In place of the rules' own limit, which holds for a dodge only. Radians.
    static double turn(const game::CombatClock& clock, const game::CombatState& state, double now, double previous,
                       double next, double seconds) {
        const game::CombatPhase phase = game::CombatClock::phase(state, now);
        if (phase == game::CombatPhase::down || phase == game::CombatPhase::stagger) return previous;
        if (state.acts(now) && state.action->skill == "dodge")
            return clock.turning(state, now).clamp(previous, next, seconds);
        return next;
    }
    engine::Vec2 push(engine::Vec2 axis) const { return axis.length() <= dead_zone ? engine::Vec2() : axis; }
    // Where a push turns the character; none in the dead zone.
    std::optional<double> yaw(engine::Vec2 axis) const {
        if (axis.length() <= dead_zone) return {};
        return std::atan2(axis.x, axis.y) - 3 * engine::pi / 4;
    }
};

// Of a figure with four sides only. `reluctance`: the cosine by which the last one is preferred.
inline game::Facing four_way_facing(engine::Vec2 way, game::Facing last, double dead_zone, double reluctance) {
    const double length = way.length();
    if (length <= dead_zone) return last;
    using enum game::Facing;
    const std::array<std::pair<game::Facing, double>, 4> sides = {
        {{right, way.x}, {left, -way.x}, {front, way.y}, {back, -way.y}}};
    game::Facing best = right;
    double most = way.x, of_last = -2 * length;
    for (const auto& [side, alike] : sides) {
        if (alike > most) best = side, most = alike;
        if (side == last) of_last = alike;
    }
    return of_last + reluctance * length >= most ? last : best;
}

}  // namespace reserve
