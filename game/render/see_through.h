#pragma once
// Nothing hides the own character: what stands before it fades as far as it covers it.
#include "game/view/screen_mapping.h"

namespace game {

// Of a picture that stands on `ground`; 1 unless it is in the way.
float see_through(const ScreenMapping& screen, engine::Vec2 ground, const engine::Rect& picture,
                  engine::Vec2 character);

}  // namespace game
