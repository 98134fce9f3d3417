#pragma once
// Pictures that stand all around the land and turn with the view: clouds, the city, walls of a place below the ground.
#include "engine/canvas/painter.h"
#include "game/view/screen_mapping.h"

namespace game {

inline constexpr double quarter_texels = 512;  // that a quarter turn moves them

// The column that lies at the left edge of the screen, as they count them.
double first_belt_column(const ScreenMapping& screen);

// Repeats the picture over the whole width. `first`: its column at the left edge; `scale`: pixels to one of its own.
void draw_belt(engine::Painter& painter, const engine::TextureRef& texture, const engine::Rect& source, double first,
               double y, double scale, double width, engine::Color color = {});

}  // namespace game
