#pragma once
// Walls, floors and signs are painted on boards, in metres from the lower left corner.
#include <functional>
#include <string_view>

#include "art/core/picture.h"

namespace art {

using Colour = std::uint32_t;

inline constexpr Colour shining = 0xfe000000;  // the alpha of what shines by itself: no light and no dark changes it
constexpr Colour flat(Ramp ramp, int tone) { return 0xff000000 | hex_of(paint(ramp, tone)); }
constexpr Colour lit(Ramp ramp, int tone) { return shining | hex_of(paint(ramp, tone)); }
// See-through, for light and shade that lie on something.
constexpr Colour veil(Ramp ramp, int tone, int percent) {
    return static_cast<Colour>(percent * 255 / 100) << 24 | hex_of(paint(ramp, tone));
}
// What one sees where `above` lies on `below`. Light and shade leave alone what shines.
Colour laid(Colour below, Colour above);

class Board {
public:
    static constexpr int texels = 24;  // a metre, unless said otherwise
    static constexpr double texel = 1.0 / texels;

    Picture art;
    double width, height;

    Board(double w, double h, Colour ground = 0, int density = texels);

    void rect(double x, double y, double w, double h, Colour c);
    void frame(double x, double y, double w, double h, double wide, Colour c);
    void disc(double x, double y, double rx, double ry, Colour c);
    // Every texel, by its place.
    void each(const std::function<Colour(double x, double y, Colour before)>& colour);
    // Large pixel letters; a pixel of them is `zoom` texels.
    void write(double x, double y, std::string_view words, Colour c, int zoom = 1);

private:
    int px(double metres) const;
    int density_;
};

}  // namespace art
