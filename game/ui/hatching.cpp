/*
 * Covers an area with diagonal lines by repeating one small texture, which is made at the first
 * call and kept from then on. The texture is white on clear, and the caller's colour tints it.
 */
#include "game/ui/hatching.h"

namespace game {

using engine::Rect;

namespace {

// A multiple of the distance between lines, so that they run on unbroken from tile to tile.
constexpr int apart = 6, tile = 16 * apart;  // pixels of the art
constexpr double pixel = 2;

engine::TextureRef lines() {
    static const engine::TextureRef drawn = [] {
        engine::Image image(tile, tile);
        for (int y = 0; y < tile; ++y)
            for (int x = 0; x < tile; ++x)
                std::fill_n(image.at(x, y), 4, static_cast<std::uint8_t>((x + y) % apart ? 0 : 255));
        return std::make_shared<const engine::Texture>(std::move(image));
    }();
    return drawn;
}

}  // namespace

void draw_hatching(engine::Painter painter, const Rect& area, engine::Color color) {
    constexpr double step = tile * pixel;
    for (double y = 0; y < area.height; y += step)
        for (double x = 0; x < area.width; x += step) {
            // The last tile is cut, not squeezed: of a width of 500, it covers 116 and takes 58
            // from the texture.
            const double width = std::min(step, area.width - x), height = std::min(step, area.height - y);
            painter.region(lines(), {0, 0, width / pixel, height / pixel}, {area.x + x, area.y + y, width, height},
                           color);
        }
}

}  // namespace game
