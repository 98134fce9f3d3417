#pragma once
// Whoever is struck lights up in red for a moment, whatever its colours: green and mint times red would be brown.
#include <memory>

#include "engine/canvas/resources.h"

namespace game {

const std::shared_ptr<const engine::Material>& struck_material();

}  // namespace game
