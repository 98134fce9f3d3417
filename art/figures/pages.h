#pragma once
// All frames of one layer in one stance, packed onto a colour page and a depth page for each facing. Equal pictures
// share a fragment, and equal pages a file, which is named after its digest.
#include <array>

#include "art/core/atlas.h"
#include "art/core/bakery.h"
#include "art/core/depth.h"
#include "art/figures/drawing.h"
#include "art/figures/motion.h"

namespace art {

// What is left of a sprite without its empty edges; x, y: where that lies on the canvas.
struct Trimmed {
    Grid<Pixel> cell;
    int x = 0, y = 0;
};
Trimmed trimmed(const Sprite& sprite);

struct Shown {
    int fragment, x, y;  // x, y: where its upper left corner lies on the canvas
};

struct Pages {
    struct Fragment {
        int facing;
        Cell rect;
    };
    std::vector<Fragment> fragments;
    std::array<std::vector<Shown>, 8> frames;  // by facing, the frames of all clips one after the other
    std::array<Grid<Pixel>, 8> page;
};

Pages draw_pages(const std::vector<Wearable>& things, const Stance& stance, const View& view);

// Writes the pages once for each colour and returns, for each, {facing: [colour page, depth page]} with all that any
// reader of them wants.
std::vector<engine::Json> write_pages(Tray& tray, const Pages& pages, const std::vector<Colour>& colours,
                                      double distance, const View& view);

}  // namespace art
