#include "art/core/atlas.h"

#include <algorithm>

namespace art {
namespace {

// Side by side until a row is full. The given order stays: frames that follow one another look alike, and lying side by
// side they pack better.
Layout shelves(const std::vector<Cell>& sizes, int width) {
    Layout out{width, 0, sizes};
    int x = 0, y = 0, row = 0, widest = 0;
    for (Cell& c : out.cells) {
        if (x > 0 && x + c.width > width) x = 0, y += row, row = 0;
        c.x = x, c.y = y;
        x += c.width;
        row = std::max(row, c.height);
        widest = std::max(widest, x);
    }
    out.width = widest;
    out.height = y + row;
    return out;
}

}  // namespace

Layout pack(const std::vector<Cell>& sizes, int max_side) {
    Layout best;
    for (int width = 64; width <= max_side; width += width / 4) {
        Layout l = shelves(sizes, width);
        auto fits = [&](const Layout& it) { return std::max(it.width, it.height) <= max_side; };
        auto cost = [](const Layout& it) { return static_cast<long>(it.width) * it.height; };
        const bool better =
            best.cells.empty() || fits(l) > fits(best) || (fits(l) == fits(best) && cost(l) < cost(best));
        if (better) best = std::move(l);
    }
    return best;
}

}  // namespace art
