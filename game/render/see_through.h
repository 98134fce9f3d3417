#pragma once
// Nothing hides the own character: what stands before it fades as far as it covers it.
#include "engine/canvas/resources.h"
#include "game/view/screen_mapping.h"

namespace game {

// Of a picture that stands on `ground`; 1 unless it is in the way.
float see_through(const ScreenMapping& screen, engine::Vec2 ground, const engine::Rect& picture,
                  engine::Vec2 character);

// For a picture drawn with that opacity: pixel by pixel it goes, until a dashed outline is left. No veil lies over the
// ground.
const std::shared_ptr<const engine::Material>& giving_way();

}  // namespace game
