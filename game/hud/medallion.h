#pragma once
// The ring around the portrait: health on its left half, mana on its right, each rising in pieces from the bottom.
#include "engine/canvas/image.h"
#include "game/hud/portrait_policy.h"

namespace game {

// Its pixels are as large as those of the art; the middle of the picture is that of the ring.
engine::Image draw_medallion(const PortraitPolicy& policy, double health, double mana);

}  // namespace game
