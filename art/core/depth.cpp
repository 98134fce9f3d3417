/*
 * Turns sprite depth into 16-bit nearness codes and paints them as a page.
 */
#include "art/core/depth.h"

namespace art {

int depth_code(int depth, double distance, const View& view) {
    // Each term is rounded alone; 32768 × 65534 still fits an int. At 48 pixels a metre, depth 16
    // takes off 128.
    return whole(distance / depth_range * 65534) - whole(depth * 65534 / (depth_range * 16 * view.pixels_per_metre));
}

Picture depths(const Grid<Pixel>& sprite, double distance, const View& view) {
    Picture out(sprite.width, sprite.height, opaque(0));
    for (std::size_t i = 0; i < out.cells.size(); i++)
        if (sprite.cells[i].solid())
            out.cells[i] = opaque(static_cast<std::uint32_t>(depth_code(sprite.cells[i].depth, distance, view)) << 8);
    return out;
}

}  // namespace art
