#pragma once
// Puts cells of any size onto one page and keeps the page small. Equal pictures share a cell.
#include <vector>

namespace art {

struct Cell {
    int x = 0, y = 0, width = 0, height = 0;
};

struct Layout {
    int width = 0, height = 0;
    std::vector<Cell> cells;  // in the order of the sizes given
};

// Only width and height of each cell are read. No side of the page is longer than max_side, unless a cell is.
Layout pack(const std::vector<Cell>& sizes, int max_side = 4096);
// The same with the equally high side by side, which wastes least of cells that differ much. A page too high for its
// width gets twice that.
Layout pack_by_height(const std::vector<Cell>& sizes, int max_side = 4096);

}  // namespace art
