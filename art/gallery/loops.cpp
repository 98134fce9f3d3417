#include "art/gallery/loops.h"

#include <algorithm>

namespace art::gallery {
namespace {

constexpr int cell = 6;  // pixels: what lies closer together moves in one box

// The last frame that differs from the first within a cell; 0: none does.
Grid<int> changes(const std::vector<Picture>& frames) {
    const Picture& rest = frames[0];
    Grid<int> out((rest.width + cell - 1) / cell, (rest.height + cell - 1) / cell);
    for (int frame = 1; frame < static_cast<int>(frames.size()); frame++)
        for (int y = 0; y < rest.height; y++)
            for (int x = 0; x < rest.width; x++)
                if (frames[static_cast<std::size_t>(frame)].at(x, y) != rest.at(x, y))
                    out.at(x / cell, y / cell) = frame;
    return out;
}

struct Box {
    int left, top, right, bottom, last;

    void take_in(const Box& b) {
        *this = {std::min(left, b.left), std::min(top, b.top), std::max(right, b.right), std::max(bottom, b.bottom),
                 std::max(last, b.last)};
    }
    bool meets(const Box& b) const { return left <= b.right && b.left <= right && top <= b.bottom && b.top <= bottom; }
};

// Takes a cell and all that touch it out of the grid.
void gather(Grid<int>& cells, int x, int y, Box& box) {
    const int last = cells.get(x, y);
    if (!last) return;
    cells.at(x, y) = 0;
    box.take_in({x, y, x, y, last});
    for (int j = -1; j <= 1; j++)
        for (int i = -1; i <= 1; i++) gather(cells, x + i, y + j, box);
}

}  // namespace

std::vector<Loop> loops(const std::vector<Picture>& frames) {
    Grid<int> cells = changes(frames);
    std::vector<Box> boxes;
    for (int y = 0; y < cells.height; y++)
        for (int x = 0; x < cells.width; x++) {
            if (!cells.at(x, y)) continue;
            Box box{x, y, x, y, 0};
            gather(cells, x, y, box);
            // Each goes at its own time, so none may paint over another.
            for (auto it = boxes.begin(); it != boxes.end();)
                if (box.meets(*it)) {
                    box.take_in(*it);
                    boxes.erase(it);
                    it = boxes.begin();  // it has grown
                } else {
                    ++it;
                }
            boxes.push_back(box);
        }
    std::vector<Loop> out;
    for (const Box& box : boxes) {
        const int left = box.left * cell, top = box.top * cell;
        out.push_back({left, top, std::min((box.right + 1) * cell, frames[0].width) - left,
                       std::min((box.bottom + 1) * cell, frames[0].height) - top,
                       box.last == 1 ? 2 : static_cast<int>(frames.size())});
    }
    return out;
}

Picture loop_sheet(const std::vector<Picture>& frames, const std::vector<Loop>& loops) {
    int width = 0, height = 0;
    for (const Loop& loop : loops) width = std::max(width, loop.width * loop.frames), height += loop.height;
    Picture sheet(width, height);
    int top = 0;
    for (const Loop& loop : loops) {
        for (int frame = 0; frame < loop.frames; frame++)
            for (int y = 0; y < loop.height; y++)
                for (int x = 0; x < loop.width; x++)
                    sheet.at(frame * loop.width + x, top + y) =
                        frames[static_cast<std::size_t>(frame)].at(loop.x + x, loop.y + y);
        top += loop.height;
    }
    return sheet;
}

}  // namespace art::gallery
