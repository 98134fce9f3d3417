#pragma once
// Pixels in memory, and the readers and writers of picture files. Files are untrusted: a damaged one is refused.
#include "engine/base/bytes.h"
#include "engine/base/result.h"

namespace engine {

struct Image {
    int width = 0, height = 0;
    int channels = 4;  // 4: red, green, blue, alpha (not premultiplied); 2: the two halves of a 16-bit depth
    Bytes pixels;      // rows from the top, without gaps

    Image() = default;
    Image(int width, int height, int channels = 4);
    const std::uint8_t* at(int x, int y) const { return &pixels[(std::size_t(y) * width + x) * channels]; }
    std::uint8_t* at(int x, int y) { return &pixels[(std::size_t(y) * width + x) * channels]; }
};

// PNG. `channels` picks what is kept: 4, or the first 2.
Result<Image> decode_image(ByteView file, int channels = 4);
// WebP, for files whose digest was checked: browsers get an old decoder, which a forged picture can lead astray.
Result<Image> decode_webp(ByteView file, int channels = 4);
Bytes encode_png(const Image& image);

// The content of a compressed stream, which must have exactly this size.
Result<Bytes> inflate_zlib(ByteView stream, std::size_t size);
Result<Bytes> inflate_gzip(ByteView stream, std::size_t size);
Result<Bytes> inflate_gzip(ByteView stream);  // of the size that the stream tells

}  // namespace engine
