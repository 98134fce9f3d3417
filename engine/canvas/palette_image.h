#pragma once
// A picture of at most 256 colours, as baked ones are: one byte for each pixel, a quarter of an Image. It is only read;
// copies share their pixels.
#include <functional>
#include <memory>
#include <optional>
#include <variant>

#include "engine/base/geometry.h"
#include "engine/canvas/image.h"

namespace engine {

class PaletteImage {
public:
    static constexpr std::size_t most_colors = 256;

    PaletteImage() = default;
    static Result<PaletteImage> decode(ByteView file, int channels = 4);  // as decode_image
    static std::optional<PaletteImage> of(const Image& image);            // nothing: it has more colours
    // Without spreading it first; nothing: the file is of another kind.
    static std::optional<PaletteImage> of_plain_png(ByteView file, int channels);

    int width() const { return width_; }
    int height() const { return height_; }
    const std::uint8_t* at(int x, int y) const {  // of the colour there
        return &colors_[std::size_t{(*pixels_)[std::size_t(y) * width_ + x]} * channels_];
    }
    PaletteImage cut(const Rect& part) const;                     // whole pixels inside it
    std::optional<PaletteImage> above(const Image& lower) const;  // both in one, as wide; nothing: too many colours
    PaletteImage recolored(const std::function<void(std::uint8_t* color)>& change) const;
    void copy_row(int y, std::uint8_t* to) const;
    Image spread() const;

private:
    PaletteImage(int width, int height, int channels)
        : width_(width), height_(height), channels_(channels), colors_(most_colors * channels) {}
    void keep(Bytes pixels) { pixels_ = std::make_shared<const Bytes>(std::move(pixels)); }

    int width_ = 0, height_ = 0, channels_ = 4;
    Bytes colors_;
    std::shared_ptr<const Bytes> pixels_;  // each names its colour
};

using SmallImage = std::variant<PaletteImage, Image>;  // the latter has more colours
// As decode_image.
Result<SmallImage> decode_small(ByteView file, int channels = 4);

}  // namespace engine
