#pragma once
// From the clips that the server names to the animations that are drawn.
#include <string_view>

#include "game/avatar/sprite_package.h"

namespace game {

// The animation of a body that shows a clip; "idle" for one that it lacks. `combo` counts the strikes of a series.
std::string_view animation_for(const SpritePackage& body, std::string_view clip, int combo = 0);

}  // namespace game
