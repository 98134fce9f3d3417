#pragma once
// What stands where in the starting area. Metres on the map: x grows to the right, z toward the viewer; the designed
// part is 24 × 16 m, the meadow around it 64 × 64 m, and the tower closes its far side.
#include <string>
#include <vector>

namespace art::place {

struct Placement {
    std::string asset;
    int x = 0, z = 0;  // the cell; the thing stands in its middle
    int turn = 0;
};

inline constexpr int meadow_left = -20, meadow_far = -32, meadow_side = 64;
inline constexpr int wall_z = -28;                        // the tower's front
inline constexpr double server_x = -20012, server_z = 0;  // add to a point of the map for the server's metres

std::vector<Placement> designed();   // inside the map's 24 × 16 cells
std::vector<Placement> scattered();  // on the meadow around them

}  // namespace art::place
