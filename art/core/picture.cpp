/*
 * Mixes colours, turns painted sprites into colours, and stamps pictures onto others.
 */
#include "art/core/picture.h"

#include "art/core/numbers.h"

namespace art {

std::uint32_t mixed(std::uint32_t a, std::uint32_t b, double t) {
    std::uint32_t out = opaque(0);
    // Blue, green and red are mixed one by one; the alpha of both is left out.
    for (int shift = 0; shift < 24; shift += 8)
        out |= static_cast<std::uint32_t>(whole(mix(a >> shift & 255, b >> shift & 255, t))) << shift;
    return out;
}

Picture coloured(const Grid<Pixel>& sprite) {
    Picture out(sprite.width, sprite.height);
    for (std::size_t i = 0; i < out.cells.size(); i++)
        if (sprite.cells[i].solid()) out.cells[i] = opaque(hex_of(sprite.cells[i].paint));
    return out;
}

// Nothing is blended: a half clear pixel replaces what was there. fill() clips, so a stamp may
// hang over the edge.
void stamp(Picture& to, const Picture& from, int x, int y, int zoom) {
    for (int j = 0; j < from.height; j++)
        for (int i = 0; i < from.width; i++)
            if (const std::uint32_t c = from.at(i, j); c >> 24) to.fill(x + i * zoom, y + j * zoom, zoom, zoom, c);
}

}  // namespace art
