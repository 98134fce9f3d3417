#include "game/render/decal.h"

#include "game/render/faces.h"

namespace game {

void draw_decal(const engine::Painter& painter, const ScreenMapping& screen, const engine::TextureRef& texture,
                const Decal& decal) {
    std::array<Face::Corner, 4> corners;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const engine::Vec2 part(i == 1 || i == 2 ? 1 : 0, i >= 2 ? 1 : 0),
            ground = decal.corner + decal.along_row * part.x + decal.along_column * part.y;
        corners[i] = {{ground.x, 0, ground.y},
                      {(decal.source.x + decal.source.width * part.x) / texture->width(),
                       (decal.source.y + decal.source.height * part.y) / texture->height()}};
    }
    FaceView(screen).draw_flat(painter, texture, corners);
}

}  // namespace game
