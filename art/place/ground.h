#pragma once
// The ground of the starting area, painted as one picture: a square with the flower ring, a path to the tower, a slope
// of flowers, and meadow around them. It is cut into tiles of a square metre; equal tiles become one.
#include <functional>
#include <string>
#include <vector>

#include "art/core/picture.h"

namespace art::place {

inline constexpr int map_width = 24, map_depth = 16;  // metres, and tiles
inline constexpr int tile_texels = 48;                // a side; half of them at each further level

// The middle of the flower in the square. The tower's door stands on the same axis.
inline constexpr double axis_x = 12, flower_z = 6.8;

struct GroundTile {
    std::string id, label;
    Picture levels[3];  // seen from near, from farther away, from afar: painted anew, or joints would break up
    std::uint32_t average = 0;
};

struct Spot {
    double x, z;   // metres
    double texel;  // metres a texel is wide
};
// The square metre at x, z. `colour` is asked for the middle of each texel.
GroundTile paint_tile(int x, int z, const std::function<std::uint32_t(const Spot&)>& colour);

struct Ground {
    std::vector<GroundTile> tiles;  // the first four are plain grass, path, paving and wild meadow, on their own
    std::vector<int> cells;         // a tile for each square metre, row by row from the far side
};
Ground paint_ground();

bool is_paved(double x, double z);  // the square or the path: nothing grows there
double path_middle(double z);       // where the path runs before and behind the square

}  // namespace art::place
