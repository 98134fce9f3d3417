#pragma once
// Figures in dialogs are as large as people look at them.
#include "engine/canvas/resources.h"

namespace game {

// Twice as large; slanted edges stay lines in place of steps.
std::shared_ptr<const engine::Texture> enlarged(const engine::Image& small);

}  // namespace game
