/*
 * Lays cells out in rows at many page widths and keeps the smallest page that fits, with a variant
 * that sorts by height first and then returns the places in the caller's order.
 */
#include "art/core/atlas.h"

#include <algorithm>
#include <numeric>

namespace art {
namespace {

// Side by side until a row is full. The given order stays: frames that follow one another look alike, and lying side by
// side they pack better.
Layout shelves(const std::vector<Cell>& sizes, int width) {
    Layout out{width, 0, sizes};
    int x = 0, y = 0, row = 0, widest = 0;
    for (Cell& c : out.cells) {
        // Asking for x > 0 keeps a cell wider than the page from leaving an empty row before it.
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
        // A page that fits beats one that does not; between equals the smaller area wins, and a
        // tie keeps the earlier, narrower try.
        const bool better =
            best.cells.empty() || fits(l) > fits(best) || (fits(l) == fits(best) && cost(l) < cost(best));
        if (better) best = std::move(l);
    }
    return best;
}

Layout pack_by_height(const std::vector<Cell>& sizes, int max_side) {
    std::vector<std::size_t> order(sizes.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(),
                     [&](std::size_t a, std::size_t b) { return sizes[a].height > sizes[b].height; });
    std::vector<Cell> sorted;
    for (const std::size_t i : order) sorted.push_back(sizes[i]);
    Layout layout = pack(sorted, max_side);
    if (layout.height > max_side) layout = pack(sorted, 2 * max_side);
    // order[i] is where the cell packed as number i stood at first: heights 10, 30, 20 give the
    // order 1, 2, 0, so the first packed cell returns to place 1.
    for (std::size_t i = 0; i < order.size(); i++) sorted[order[i]] = layout.cells[i];
    layout.cells = std::move(sorted);
    return layout;
}

}  // namespace art
