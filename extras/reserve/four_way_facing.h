#pragma once
// Which side a figure with only four of them shows.
#include "game/view/facing.h"

namespace reserve {

// `reluctance`: the cosine by which the last one is preferred.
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
