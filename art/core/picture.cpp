#include "art/core/picture.h"

namespace art {

Picture coloured(const Grid<Pixel>& sprite) {
    Picture out(sprite.width, sprite.height);
    for (std::size_t i = 0; i < out.cells.size(); i++)
        if (sprite.cells[i].solid()) out.cells[i] = opaque(hex_of(sprite.cells[i].paint));
    return out;
}

void stamp(Picture& to, const Picture& from, int x, int y, int zoom) {
    for (int j = 0; j < from.height; j++)
        for (int i = 0; i < from.width; i++)
            if (const std::uint32_t c = from.at(i, j); c >> 24) to.fill(x + i * zoom, y + j * zoom, zoom, zoom, c);
}

}  // namespace art
