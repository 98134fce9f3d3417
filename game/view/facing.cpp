#include "game/view/facing.h"

#include <cmath>

namespace game {

using engine::pi;
using engine::Vec2;

constexpr double rotation_offset = 3 * pi / 4;

Facing facing_by_name(std::string_view name) {
    for (std::size_t i = 0; i < FACINGS.size(); ++i)
        if (FACINGS[i] == name) return static_cast<Facing>(i);
    return Facing::front;
}

Facing nearest_facing(double yaw) {
    double steps = std::round(yaw / (pi / 4));
    return static_cast<Facing>(static_cast<int>(engine::positive_modulo(steps, facing_count)));
}

Facing world_facing(Vec2 direction) { return nearest_facing(std::atan2(direction.x, direction.y)); }

double yaw_of(Facing facing) { return static_cast<double>(facing) * (pi / 4); }

Vec2 forward(Facing facing) { return {std::sin(yaw_of(facing)), std::cos(yaw_of(facing))}; }

double rotation_towards(Vec2 direction) { return std::atan2(direction.x, direction.y) - rotation_offset; }
Vec2 direction_of(double rotation) {
    return {std::sin(rotation + rotation_offset), std::cos(rotation + rotation_offset)};
}

}  // namespace game
