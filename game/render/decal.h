#pragma once
// Pictures that lie flat on the ground.
#include "engine/canvas/painter.h"
#include "game/view/screen_mapping.h"

namespace game {

struct Decal {
    engine::Rect source;                   // pixels of the texture
    engine::Vec2 corner;                   // where the first pixel lies, metres
    engine::Vec2 along_row, along_column;  // from there over the whole picture
};

void draw_decal(const engine::Painter& painter, const ScreenMapping& screen, const engine::TextureRef& texture,
                const Decal& decal);

}  // namespace game
