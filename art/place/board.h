#pragma once
// A surface that is painted in metres, from its lower left corner: walls, floors, fronts.
#include <functional>

#include "art/core/picture.h"
#include "art/place/marks.h"

namespace art::place {

using Colour = std::uint32_t;

constexpr Colour flat(Ramp ramp, int tone) { return marked(hex_of(paint(ramp, tone)), Mark::none); }
constexpr Colour lit(Ramp ramp, int tone) { return marked(hex_of(paint(ramp, tone)), Mark::glow); }
// See-through: light and shade that lie on something else.
constexpr Colour veil(Ramp ramp, int tone, int percent) {
    return static_cast<Colour>(percent * 255 / 100) << 24 | hex_of(paint(ramp, tone));
}

class Board {
public:
    Picture art;
    const double width, height;

    // density: texels a metre.
    Board(double width, double height, Colour ground = 0, int density = 24);

    void rect(double x, double y, double w, double h, Colour colour);
    void frame(double x, double y, double w, double h, double thick, Colour colour);
    void disc(double x, double y, double rx, double ry, Colour colour);
    // Asks for every texel, by the place of its middle.
    void each(const std::function<Colour(double x, double y, Colour before)>& colour);

    int column(double x) const { return px(x); }
    int row(double y) const { return art.height - px(y); }

private:
    int px(double metres) const;
    int density_;
};

}  // namespace art::place
