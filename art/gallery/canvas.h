#pragma once
// Flat art, drawn pixel by pixel: walls, floors, skies, and the towers far away.
#include <initializer_list>
#include <utility>

#include "art/core/picture.h"

namespace art::gallery {

struct Canvas : Grid<Paint> {
    Canvas(int w, int h, Paint fill_with = clear) : Grid(w, h, fill_with) {}

    Paint get(int x, int y) const { return holds(x, y) ? at(x, y) : clear; }
    Picture coloured() const;
    void disc(double x, double y, double radius_x, double radius_y, Paint p);
    // Letters name paints, a blank leaves what is there.
    void stamp(int x, int y, std::initializer_list<const char*> rows,
               std::initializer_list<std::pair<char, Paint>> ink);

    // Bands from the top down to `foot`, with dithered seams.
    void sky(int foot, std::initializer_list<Paint> bands);
    void stars(int count, int foot);
    void full_moon(int x, int y);
    struct Towers {
        int foot, height, seed;
        Paint shade, light, window;
        double lit;  // share of the windows
    };
    void skyline(const Towers& towers);
    // Courses of blocks with a light upper edge; some blocks are a tone darker, none is loud.
    void masonry(int block_width, int block_height, int seed);
};

// Over somebody's head.
Canvas bubble(char what);  // '!' or '.'

}  // namespace art::gallery
