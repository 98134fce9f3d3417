#pragma once
// Ground as heights on a grid. Each of its squares is two triangles, split from its upper right to its lower left
// corner; beyond the edges it goes on as there.
#include <vector>

namespace game {

struct HeightGrid {
    double left = 0, top = 0, step = 1;  // metres in the world
    int columns = 0, rows = 0;
    std::vector<double> heights;  // row by row

    double at(double x, double z) const;
};

}  // namespace game
