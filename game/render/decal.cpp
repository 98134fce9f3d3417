#include "game/render/decal.h"

#include <cmath>

namespace game {

using engine::Vec2;

namespace {

// The canvas doesn't know perspective: across a narrow strip the picture bends less than a pixel.
constexpr int strips = 4;

}  // namespace

void draw_decal(engine::Painter painter, const ScreenMapping& screen, const engine::TextureRef& texture,
                const Decal& decal) {
    const Navigation& navigation = screen.navigation();
    const double width = texture->width(), height = texture->height();
    const double depth = navigation.depth(decal.corner);
    const bool rows_recede = std::abs(navigation.depth(decal.corner + decal.along_column) - depth) >
                             std::abs(navigation.depth(decal.corner + decal.along_row) - depth);
    for (int i = 0; i < strips; ++i) {
        const double from = double(i) / strips, to = double(i + 1) / strips;
        std::array<engine::Vertex, 4> corners;
        for (std::size_t c = 0; c < corners.size(); ++c) {
            Vec2 part(c == 1 || c == 2 ? 1 : 0, c >= 2 ? 1 : 0);
            double& cut = rows_recede ? part.y : part.x;
            cut = cut > 0 ? to : from;
            const Vec2 ground = decal.corner + decal.along_row * part.x + decal.along_column * part.y;
            if (navigation.scale_at(ground) <= 0) break;
            const Vec2 pixel = screen.screen_pixel(ground);
            corners[c] = {float(pixel.x), float(pixel.y), float((decal.source.x + decal.source.width * part.x) / width),
                          float((decal.source.y + decal.source.height * part.y) / height)};
            if (c + 1 == corners.size()) painter.quad(texture, corners);
        }
    }
}

}  // namespace game
