#pragma once
// The shadows of what moves. Every pixel of a figure has a known place thanks to its depth, and is thrown along the
// light onto the ground; the spots make a small mask, kept while the figure shows the same picture.
#include "engine/canvas/painter.h"
#include "game/avatar/figure_picture.h"
#include "game/render/lighting.h"
#include "game/view/screen_mapping.h"

namespace game {

class Shadows {
public:
    // `caster` tells figures apart; `height` metres above the ground. Call it each frame in which the figure is drawn.
    void cast(std::uint64_t caster, const FigurePicture& picture, engine::Vec2 ground, double height = 0);
};

}  // namespace game
