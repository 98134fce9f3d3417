#pragma once
// Pictures in WebP without loss, to be read again. What shines through everywhere would lose its colour.
#include <webp/encode.h>

#include "engine/canvas/image.h"

namespace engine {

inline Bytes encode_webp(const Image& image) {
    std::uint8_t* file = nullptr;
    const std::size_t size =
        WebPEncodeLosslessRGBA(image.pixels.data(), image.width, image.height, image.width * 4, &file);
    const Bytes content(file, file + size);
    WebPFree(file);
    return content;
}

}  // namespace engine
