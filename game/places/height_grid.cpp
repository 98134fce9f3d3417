/*
 * Gives the ground's height at a point by blending the corners of the triangle it falls in, after
 * drawing points beyond the grid to its edge.
 */
#include "game/places/height_grid.h"

#include <algorithm>

namespace game {

double HeightGrid::at(double x, double z) const {
    const double across = std::clamp((x - left) / step, 0.0, columns - 1.0),
                 down = std::clamp((z - top) / step, 0.0, rows - 1.0);
    // On the last edge the square before it is used: with 5 columns, across = 4 gives column 3 and
    // u = 1, so the right neighbour still exists.
    const int column = std::min(columns - 2, static_cast<int>(across)),
              row = std::min(rows - 2, static_cast<int>(down));
    const auto sample = [&](int right, int below) {
        return heights[static_cast<std::size_t>((row + below) * columns + column + right)];
    };
    const double u = across - column, v = down - row, b = sample(1, 0), c = sample(0, 1);
    if (u + v <= 1) {
        const double a = sample(0, 0);
        return a + (b - a) * u + (c - a) * v;
    }
    // On the diagonal, where u + v is 1, both formulas give the same height, so no step shows
    // there.
    const double d = sample(1, 1);
    return d + (c - d) * (1 - u) + (b - d) * (1 - v);
}

}  // namespace game
