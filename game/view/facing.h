#pragma once
// The eight directions in which figures are drawn. A world facing is where an actor looks on the ground, counted
// from +z towards +x; a screen facing is how the current view shows it (Navigation::facing).
#include <array>
#include <string_view>

#include "engine/base/geometry.h"

namespace game {

enum class Facing : std::uint8_t { front, front_right, right, back_right, back, back_left, left, front_left };
inline constexpr int facing_count = 8;
inline constexpr std::array<std::string_view, facing_count> FACINGS = {"front", "front_right", "right", "back_right",
                                                                       "back",  "back_left",   "left",  "front_left"};

inline std::string_view facing_name(Facing facing) { return FACINGS[static_cast<std::size_t>(facing)]; }
Facing facing_by_name(std::string_view name);  // front for an unknown one

Facing nearest_facing(double yaw);            // radians; halfway goes away from front
Facing world_facing(engine::Vec2 direction);  // (x, z); front for none
double yaw_of(Facing facing);                 // radians, 0 to 7/4 pi
engine::Vec2 forward(Facing facing);          // unit vector (x, z)

// The tables count the rotation of people, in radians too, from a diagonal of the ground.
double rotation_towards(engine::Vec2 direction);  // (x, z)
engine::Vec2 direction_of(double rotation);

}  // namespace game
