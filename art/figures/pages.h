#pragma once
// All frames of one layer in one stance, packed onto pages of colour and depth: for each facing a pair for standing,
// walking and jumping, which everybody needs at once, one for what people do in peace, and one for all else. Equal
// pictures share a fragment, and equal pages a file, which is named after its digest.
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
    enum Part { steps, deeds, rests, parts };
    struct Fragment {
        int facing;
        Part part;
        Cell rect;
    };
    std::vector<Fragment> fragments;
    std::array<std::vector<Shown>, 8> frames;            // by facing, the frames of all clips one after the other
    std::array<std::array<Grid<Pixel>, parts>, 8> page;  // empty where nothing is done, or all looks like steps
};

Pages draw_pages(const std::vector<Wearable>& things, const Stance& stance, const View& view);

// {facing: [colour page, depth page]} of one part, with all that any reader of them wants.
engine::Json write_pages(Tray& tray, const Pages& pages, Pages::Part part, double distance, const View& view);

}  // namespace art
