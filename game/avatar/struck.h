#pragma once
// Whoever is struck lights up in red for a moment, whatever its colours, for green and mint times red would be brown;
// and gives way to the blow.
#include <memory>

#include "engine/canvas/resources.h"

namespace game {

constexpr double struck_seconds = 0.09, recoil_seconds = 0.06;

const std::shared_ptr<const engine::Material>& struck_material();

// In pixels of the art; `way` leads on the screen from whoever strikes to whoever is struck.
engine::Vec2 recoil(engine::Vec2 way);

}  // namespace game
