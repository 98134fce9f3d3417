/*
 * Mixes colour into pictures and turns things into flat standing ones. disc goes through blend
 * pixel by pixel and so is clipped at the edges with it; bake renders a model through any view,
 * such as one from low_view.
 */
#include "art/core/numbers.h"
#include "art/side/side.h"

namespace art::beside {

void blend(Picture& to, int x, int y, Colour colour, int percent) {
    if (!to.holds(x, y) || percent <= 0) return;
    const Colour below = to.at(x, y);
    // percent must not pass 100, or before can turn negative. On a clear pixel 45 percent gives
    // all = 11475, alpha (11475 + 50) / 100 = 115 and the colour unmixed.
    const int before = static_cast<int>(below >> 24) * (100 - percent), now = 255 * percent, all = before + now;
    Colour out = static_cast<Colour>((all + 50) / 100) << 24;
    for (const int shift : {16, 8, 0})
        out |= static_cast<Colour>((static_cast<int>(below >> shift & 255) * before +
                                    static_cast<int>(colour >> shift & 255) * now + all / 2) /
                                   all)
               << shift;
    to.at(x, y) = out;
}

void disc(Picture& to, double x, double y, double radius, Colour colour, int percent) {
    const double reach = (radius + 0.4) * (radius + 0.4);  // or it gets pimples at its four ends
    for (int j = whole(y - radius) - 1; j <= whole(y + radius) + 1; j++)
        for (int i = whole(x - radius) - 1; i <= whole(x + radius) + 1; i++)
            if ((i - x) * (i - x) + (j - y) * (j - y) < reach) blend(to, i, j, colour, percent);
}

View low_view(const View& view, double pixels_per_metre) {
    constexpr double pitch = 14;
    View low = view;
    // Taken out of the old view before the pitch changes, so that the sun keeps its place in the
    // world.
    const Vec3 sun = view.unseen(view.to_sun);
    low.pitch = pitch, low.sin_pitch = sine(pitch), low.cos_pitch = cosine(pitch);
    low.to_sun = low.seen(sun);
    low.pixels_per_metre = pixels_per_metre;
    return low;
}

Stand bake(const place::Thing& thing, const View& view) {
    place::Model model(0, view);
    thing.build(model);
    const Sprite s = place::bake(model, view);
    return {place::coloured(s, model.solids), s.foot_x, s.foot_y};
}

}  // namespace art::beside
