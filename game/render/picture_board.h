#pragma once
// One picture made of several, side by side in rows. It can be the lower part of a larger one, and tells places there.
#include <algorithm>

#include "engine/base/geometry.h"
#include "engine/canvas/image.h"

namespace game {

class PictureBoard {
public:
    explicit PictureBoard(int width, int top = 0) : width_(width), top_(top) {}

    engine::Vec2 place(const engine::Image& image) { return place(image, 0, 0, image.width, image.height); }
    engine::Vec2 place(const engine::Image& image, int x, int y, int width, int height) {
        if (x_ + width > width_) x_ = 0, y_ = bottom_;
        grow(y_ + height);
        for (int row = 0; row < height; ++row) std::copy_n(image.at(x, y + row), width * 4, &pixels_[at(x_, y_ + row)]);
        const engine::Vec2 corner(x_, top_ + y_);
        x_ += width;
        return corner;
    }

    engine::Image finish() {
        engine::Image image;
        image.width = width_, image.height = bottom_, image.pixels = std::move(pixels_);
        return image;
    }

private:
    std::size_t at(int x, int y) const { return (static_cast<std::size_t>(y) * width_ + x) * 4; }
    void grow(int bottom) {
        bottom_ = std::max(bottom_, bottom);
        pixels_.resize(at(0, bottom_));
    }

    int width_, top_, x_ = 0, y_ = 0, bottom_ = 0;
    engine::Bytes pixels_;
};

}  // namespace game
