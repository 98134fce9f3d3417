#pragma once
// What bakers draw on: a grid of anything, a sprite of painted pixels with depth, and a plain picture of colours.
#include <cstddef>
#include <cstdint>
#include <vector>

#include "art/core/palette.h"

namespace art {

template <class T>
struct Grid {
    int width = 0, height = 0;
    std::vector<T> cells;

    Grid() = default;
    Grid(int w, int h, T fill = {}) : width(w), height(h), cells(static_cast<std::size_t>(w) * h, fill) {}

    bool holds(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }
    T& at(int x, int y) { return cells[static_cast<std::size_t>(y) * width + x]; }
    const T& at(int x, int y) const { return cells[static_cast<std::size_t>(y) * width + x]; }
    T get(int x, int y) const { return holds(x, y) ? at(x, y) : T{}; }  // beyond the edge lies the empty cell
    void set(int x, int y, T value) {
        if (holds(x, y)) at(x, y) = value;
    }
    void fill(int x, int y, int w, int h, T value) {
        for (int j = std::max(0, y); j < std::min(height, y + h); j++)
            for (int i = std::max(0, x); i < std::min(width, x + w); i++) at(i, j) = value;
    }
    friend bool operator==(const Grid&, const Grid&) = default;
};

struct Pixel {
    Paint paint = clear;
    std::uint8_t part = 0;        // ink may run between parts, never inside one
    std::int16_t depth = -32768;  // toward the viewer, in sixteenths of a pixel, 0 at the foot point

    bool solid() const { return paint != clear; }
    friend bool operator==(const Pixel&, const Pixel&) = default;
};

struct Sprite : Grid<Pixel> {
    int foot_x = 0, foot_y = 0;  // the pixel whose upper left corner is the point on the ground

    Sprite() = default;
    Sprite(int w, int h, int fx, int fy) : Grid(w, h), foot_x(fx), foot_y(fy) {}
};

// 0xaarrggbb; 0 is fully clear.
using Picture = Grid<std::uint32_t>;

inline std::uint32_t opaque(std::uint32_t rgb) { return 0xff000000u | rgb; }
std::uint32_t mixed(std::uint32_t a, std::uint32_t b, double t);  // opaque, whatever they are
Picture coloured(const Grid<Pixel>& sprite);
// Copies what is not clear, each pixel zoom × zoom large.
void stamp(Picture& to, const Picture& from, int x, int y, int zoom = 1);

}  // namespace art
