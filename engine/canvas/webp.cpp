#include <webp/decode.h>

#include "engine/canvas/image.h"

namespace engine {

Result<Image> decode_webp(ByteView file, int channels) {
    constexpr int largest_side = 4096;  // of what figures are made of
    const Error broken{"not a sound WebP picture"};
    int width = 0, height = 0;
    if (!WebPGetInfo(file.data(), file.size(), &width, &height) || std::max(width, height) > largest_side)
        return broken;
    Image colors(width, height);
    if (!WebPDecodeRGBAInto(file.data(), file.size(), colors.pixels.data(), colors.pixels.size(), width * 4))
        return broken;
    if (channels == 4) return colors;
    Image depths(width, height, 2);
    for (std::size_t i = 0; i < depths.pixels.size(); ++i) depths.pixels[i] = colors.pixels[i / 2 * 4 + i % 2];
    return depths;
}

}  // namespace engine
