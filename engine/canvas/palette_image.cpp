/*
 * Makes and edits pictures whose pixels are one-byte numbers into a table of 256 colours. Decoding
 * first tries a short way that takes the table and the numbers straight from a PNG; a file that
 * does not fit is decoded in full and its colours are gathered afterwards. That gathering is done
 * by `above`, which puts an ordinary image under an indexed one; starting afresh is the same with
 * nothing on top. Kept pixels do not change, so copies can share them while each has its own
 * colours.
 */
#include "engine/canvas/palette_image.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <unordered_map>

#include "engine/canvas/png_size.h"

namespace engine {
namespace {

// What a PNG file holds if it has a palette, a byte for each pixel, and rows that are stored as they are.
struct PlainPng {
    PngSize size;
    ByteView colors, opacities;
    Bytes pixels;

    static std::optional<PlainPng> read(ByteView file) {
        constexpr std::size_t first_chunk = 8, around_chunk = 12, header_size = 13;
        constexpr std::uint8_t whole_bytes = 8, with_palette = 3;
        const auto size = PngSize::read(file);
        if (!size) return {};
        PlainPng png{.size = *size, .colors = {}, .opacities = {}, .pixels = {}};
        Bytes stream;
        bool fits = false;
        // Twelve bytes surround a chunk's data: four of length, four of name and four of checksum,
        // which is passed over. The loop's condition keeps the subtraction below from going under
        // zero.
        for (std::size_t at = first_chunk; at + around_chunk <= file.size();) {
            const std::size_t length = PngSize::number(file, at);
            if (length > file.size() - at - around_chunk) return {};
            const std::string_view name = text_view(file.subspan(at + 4, 4));
            const ByteView data = file.subspan(at + 8, length);
            if (name == "IHDR" && length == header_size) {
                const bool interlaced = data[12] != 0;
                fits = data[8] == whole_bytes && data[9] == with_palette && !interlaced;
            }
            // These are views into the file, which therefore has to outlive them.
            if (name == "PLTE") png.colors = data;
            if (name == "tRNS") png.opacities = data;
            // The compressed stream may be split anywhere between chunks, so it is joined before
            // it is inflated.
            if (name == "IDAT") stream.insert(stream.end(), data.begin(), data.end());
            at += length + around_chunk;
        }
        if (!fits) return {};
        // Each row has one byte more than its pixels: 3 by 2 pixels take 8 bytes.
        auto rows = inflate_zlib(stream, std::size_t(size->width + 1) * size->height);
        if (!rows) return {};
        png.pixels = *std::move(rows);
        return png.take_rows() ? std::optional(std::move(png)) : std::nullopt;
    }

    // Before each row stands how it is stored.
    bool take_rows() {
        // Packs the rows in place, as writing stays behind reading. With a width of 3, bytes 1 to
        // 3 go to 0 to 2, then 5 to 7 go to 3 to 5, and the last two are dropped. The length must
        // be a whole number of rows, since the loop ends only exactly at the end.
        auto to = pixels.begin();
        for (auto from = pixels.begin(); from != pixels.end(); from += size.width + 1) {
            if (*from != 0) return false;
            to = std::copy_n(from + 1, size.width, to);
        }
        pixels.erase(to, pixels.end());
        return true;
    }
};

}  // namespace

Result<PaletteImage> PaletteImage::decode(ByteView file, int channels) {
    auto picture = decode_small(file, channels);
    if (!picture) return Error{picture.error()};
    auto* few = std::get_if<PaletteImage>(&*picture);
    return few ? Result<PaletteImage>(std::move(*few)) : Error{"the picture has more than 256 colours"};
}

std::optional<PaletteImage> PaletteImage::of_plain_png(ByteView file, int channels) {
    auto png = PlainPng::read(file);
    if (!png) return {};
    PaletteImage image(png->size.width, png->size.height, channels);
    for (std::size_t i = 0; i < most_colors; ++i) {
        std::uint8_t color[4] = {0, 0, 0, i < png->opacities.size() ? png->opacities[i] : std::uint8_t{255}};
        // Numbers beyond the file's palette stay black, and those without an opacity are opaque,
        // so every possible pixel byte finds a colour.
        if (i * 3 + 3 <= png->colors.size()) std::copy_n(&png->colors[i * 3], 3, color);
        std::copy_n(color, channels, &image.colors_[i * channels]);
    }
    image.keep(std::move(png->pixels));
    return image;
}

Result<SmallImage> decode_small(ByteView file, int channels) {
    if (auto plain = PaletteImage::of_plain_png(file, channels)) return SmallImage(*std::move(plain));
    auto image = decode_image(file, channels);
    if (!image) return Error{image.error()};
    // This only reads the image, which can still be moved out whole if it has too many colours.
    if (auto few = PaletteImage::of(*image)) return SmallImage(*std::move(few));
    return SmallImage(*std::move(image));
}

std::optional<PaletteImage> PaletteImage::of(const Image& image) {
    // `above` takes width and channels from this empty picture and reads its pixels through the
    // pointer, so even no pixels have to be kept.
    PaletteImage nothing(image.width, 0, image.channels);
    nothing.keep({});
    return nothing.above(image);
}

// The upper pixels keep their numbers. `lower` must have the same width and channels.
std::optional<PaletteImage> PaletteImage::above(const Image& lower) const {
    PaletteImage both(width_, height_ + lower.height, channels_);
    both.colors_ = colors_;
    Bytes pixels;
    pixels.reserve(std::size_t(both.width_) * both.height_);
    pixels.insert(pixels.end(), pixels_->begin(), pixels_->end());
    // Only numbers that a pixel uses count as taken; colours left over, say after a cut, may be
    // overwritten.
    std::array<bool, most_colors> taken{};
    for (const std::uint8_t number : pixels) taken[number] = true;
    std::unordered_map<std::uint32_t, std::uint8_t> known;
    const auto color_at = [&](const std::uint8_t* from) {
        // With fewer than four channels the other bytes stay zero, so equal colours give equal
        // keys.
        std::uint32_t color = 0;
        std::memcpy(&color, from, channels_);
        return color;
    };
    for (std::size_t i = 0; i < most_colors; ++i)
        if (taken[i]) known.try_emplace(color_at(&colors_[i * channels_]), std::uint8_t(i));

    std::uint32_t last = 0;
    std::optional<std::uint8_t> number;
    for (std::size_t i = 0; i < lower.pixels.size(); i += channels_) {
        const std::uint32_t color = color_at(&lower.pixels[i]);
        // A run of one colour skips the lookup. `number` is empty at first, so a first pixel of
        // colour 0 is not mistaken for a repeat.
        if (!number || color != last) {
            const auto [place, is_new] = known.try_emplace(color);
            if (is_new) {
                // Takes the lowest free number: with 0, 1 and 3 taken, a new colour becomes 2.
                const auto free = std::ranges::find(taken, false);
                if (free == taken.end()) return {};
                *free = true;
                place->second = std::uint8_t(free - taken.begin());
                std::copy_n(&lower.pixels[i], channels_, &both.colors_[std::size_t{place->second} * channels_]);
            }
            last = color, number = place->second;
        }
        pixels.push_back(*number);
    }
    both.keep(std::move(pixels));
    return both;
}

// Fractions are dropped, and the area must lie within the picture. The whole table is kept, so the
// pixel bytes need no renumbering.
PaletteImage PaletteImage::cut(const Rect& wanted) const {
    const int x = int(wanted.x), y = int(wanted.y), width = int(wanted.width), height = int(wanted.height);
    PaletteImage part(width, height, channels_);
    part.colors_ = colors_;
    Bytes pixels;
    pixels.reserve(std::size_t(width) * height);
    for (int row = 0; row < height; ++row) {
        const auto from = pixels_->begin() + std::ptrdiff_t(y + row) * width_ + x;
        pixels.insert(pixels.end(), from, from + width);
    }
    part.keep(std::move(pixels));
    return part;
}

PaletteImage PaletteImage::recolored(const std::function<void(std::uint8_t* color)>& change) const {
    // The copy shares the pixels; `change` sees all 256 entries, used or not.
    PaletteImage other = *this;
    for (std::size_t i = 0; i < most_colors; ++i) change(&other.colors_[i * channels_]);
    return other;
}

void PaletteImage::copy_row(int y, std::uint8_t* to) const {
    const std::uint8_t* pixel = pixels_->data() + std::size_t(y) * width_;
    for (int x = 0; x < width_; ++x, to += channels_)
        std::memcpy(to, &colors_[std::size_t{*pixel++} * channels_], channels_);
}

Image PaletteImage::spread() const {
    Image image(width_, height_, channels_);
    for (int y = 0; y < height_; ++y) copy_row(y, image.at(0, y));
    return image;
}

}  // namespace engine
