/*
 * Reads and writes PNG pictures and unpacks zlib and gzip streams, all by way of the stb libraries
 * compiled into this file. Sizes are held below a common limit before anything is allocated or
 * narrowed to int, and failures in reading come back as errors. The unpackers want the exact size
 * of the content; the gzip one without a size takes it from the end of the stream and passes it
 * on.
 */
#include "engine/canvas/image.h"

#include <fmt/format.h>

#include <cstdlib>
#include <cstring>

namespace {

// A small file can ask for gigabytes; no picture of ours needs a block as large as this.
constexpr std::size_t largest_block = 512u << 20;
// A null here makes the decoder give up as if memory had run out, and decode_image returns an
// error.
void* bounded_malloc(std::size_t size) { return size <= largest_block ? std::malloc(size) : nullptr; }
void* bounded_realloc(void* block, std::size_t size) {
    return size <= largest_block ? std::realloc(block, size) : nullptr;
}

}  // namespace

// These settings must stand before the library's header, which otherwise picks its own defaults.
#define STBI_MALLOC bounded_malloc
#define STBI_REALLOC bounded_realloc
#define STBI_FREE std::free
#define STBI_ONLY_PNG
#define STBI_NO_STDIO
#define STBI_MAX_DIMENSIONS 16384
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_WRITE_NO_STDIO
#define STB_IMAGE_WRITE_STATIC
#define STB_IMAGE_WRITE_IMPLEMENTATION
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace engine {

// The width is widened first, so that the product is not computed in int.
Image::Image(int wide, int high, int channel_count)
    : width(wide), height(high), channels(channel_count), pixels(std::size_t(wide) * high * channel_count) {}

Result<Image> decode_image(ByteView file, int channels) {
    check(channels == 4 || channels == 2, "a picture has four or two channels");
    int width = 0, height = 0, stored = 0;
    if (file.size() > largest_block) return Error{"the picture file is too large"};
    // Four channels are asked for whatever the file holds, so the copying below can count on four
    // bytes for each pixel.
    std::unique_ptr<stbi_uc, void (*)(void*)> read(
        stbi_load_from_memory(file.data(), int(file.size()), &width, &height, &stored, 4), stbi_image_free);
    if (!read) return Error{fmt::format("not a sound PNG picture ({})", stbi_failure_reason())};
    Image image(width, height, channels);
    // For two channels only red and green are kept: pixel 3 goes from bytes 12 and 13 to bytes 6
    // and 7.
    if (channels == 4)
        std::copy_n(read.get(), image.pixels.size(), image.pixels.begin());
    else
        for (std::size_t i = 0; i < std::size_t(width) * height; ++i)
            std::copy_n(read.get() + i * 4, 2, &image.pixels[i * 2]);
    return image;
}

Bytes encode_png(const Image& image) {
    // Two channels are kept as red and green: as grey with alpha they would come back changed.
    Image wide;
    const Image* source = &image;
    if (image.channels == 2) {
        wide = Image(image.width, image.height, 3);
        for (std::size_t i = 0; i < std::size_t(image.width) * image.height; ++i)
            std::copy_n(&image.pixels[i * 2], 2, &wide.pixels[i * 3]);
        source = &wide;
    }
    int size = 0;
    // The writer allocates with plain malloc, as nothing else is set for it above, so std::free is
    // its match.
    std::unique_ptr<unsigned char, void (*)(void*)> file(
        stbi_write_png_to_mem(source->pixels.data(), source->width * source->channels, source->width, source->height,
                              source->channels, &size),
        std::free);
    check(file != nullptr, "a picture can be written to memory");
    return Bytes(file.get(), file.get() + size);
}

Result<Bytes> inflate_zlib(ByteView stream, std::size_t size) {
    const Error broken{"not a sound zlib stream"};
    if (stream.size() > largest_block || size > largest_block) return broken;
    Bytes content(size);
    // The buffer cannot grow: longer content makes the decoder fail, and shorter content is caught
    // by the comparison below.
    const int got = stbi_zlib_decode_buffer(reinterpret_cast<char*>(content.data()), int(size),
                                            reinterpret_cast<const char*>(stream.data()), int(stream.size()));
    if (got < 0 || std::size_t(got) != size) return broken;
    return content;
}

Result<Bytes> inflate_gzip(ByteView stream, std::size_t size) {
    // Ten bytes of header, then what its flags announce; eight bytes of checks at the end.
    constexpr std::size_t header = 10, trailer = 8;
    constexpr std::uint8_t extra = 4, name = 8, comment = 16, header_check = 2;
    const Error broken{"not a sound gzip stream"};
    if (stream.size() < header + trailer || stream[0] != 0x1f || stream[1] != 0x8b || stream[2] != 8) return broken;
    const std::uint8_t flags = stream[3];
    std::size_t at = header;
    const auto skip_text = [&] {
        while (at < stream.size() && stream[at] != 0) ++at;
        // Steps over the closing zero. Without one, `at` ends beyond the stream, which the test
        // after the last field refuses.
        ++at;
    };
    // Two length bytes, the low one first: 5 and 1 mean 261 bytes, so `at` moves by 263. Both can
    // be read because the stream has at least 18 bytes. The fields must be skipped in this order,
    // which the format fixes.
    if (flags & extra) at += 2 + stream[at] + (std::size_t{stream[at + 1]} << 8);
    if (flags & name) skip_text();
    if (flags & comment) skip_text();
    if (flags & header_check) at += 2;
    if (at + trailer > stream.size() || size > largest_block) return broken;

    Bytes content(size + 1);  // one more, to notice a longer stream
    // The trailer goes along: the decoder reads ahead.
    const int got =
        stbi_zlib_decode_noheader_buffer(reinterpret_cast<char*>(content.data()), int(content.size()),
                                         reinterpret_cast<const char*>(stream.data() + at), int(stream.size() - at));
    // For a size of 100 the buffer holds 101: content of 101 bytes is noticed by its count, and
    // still longer content makes the decoder fail.
    if (got < 0 || std::size_t(got) != size) return broken;
    content.resize(size);
    return content;
}

Result<Bytes> inflate_gzip(ByteView stream) {
    constexpr std::size_t most_growth = 1032;  // of this packing
    std::uint32_t size = 0;                    // the last bytes, low ones first
    if (stream.size() >= sizeof size) std::memcpy(&size, &stream[stream.size() - sizeof size], sizeof size);
    // Refuses a size that the stream could not reach, before memory is taken for it: 1000 bytes
    // may announce at most 1,033,031. A stream under four bytes leaves the size at 0 and is
    // refused by the call below.
    if (size / most_growth > stream.size()) return Error{"not a sound gzip stream"};
    return inflate_gzip(stream, size);
}

}  // namespace engine
