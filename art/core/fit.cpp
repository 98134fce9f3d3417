/*
 * Draws a sculpt at a trial size, measures the box of its solid pixels, and corrects position and
 * scale from that. Every look goes through the same render, calm and ink as the final picture, so
 * the outline is measured too.
 */
#include "art/core/fit.h"

namespace art {
namespace {

void move_and_scale(Sculpt& sculpt, Vec3 move, double by) {
    for (Part& part : sculpt.parts)
        for (Solid& solid : part.solids) {
            const double flatness = solid.size.z;
            // The move comes before the scaling, so it is in the sculpt's own units.
            solid.frame.at = (solid.frame.at + move) * by;
            solid.middle = (solid.middle + move) * by;
            solid.size = solid.size * by;
            solid.r1 *= by, solid.r2 *= by, solid.blend *= by, solid.reach *= by;
            // A cone's size.z is a ratio, not a length, and must not grow.
            if (solid.shape == Shape::cone) solid.size.z = flatness;
        }
}

Sprite drawn(Sculpt sculpt, Vec3 move, double scale, const View& view, int width, int height) {
    move_and_scale(sculpt, move, scale);
    Sprite sprite(width, height, width / 2, height / 2);
    render(sprite, sculpt, view);
    calm(sprite);
    return inked(sprite);
}

// Looks at the middles only, not at how far solids reach; without solids it gives zero.
Vec3 middle_of(const Sculpt& sculpt) {
    Vec3 low{1e9, 1e9, 1e9}, high = low * -1;
    for (const Part& part : sculpt.parts)
        for (const Solid& solid : part.solids) {
            const Vec3 m = solid.middle;
            low = {std::min(low.x, m.x), std::min(low.y, m.y), std::min(low.z, m.z)};
            high = {std::max(high.x, m.x), std::max(high.y, m.y), std::max(high.z, m.z)};
        }
    return (low + high) * 0.5;
}

}  // namespace

// Two looks find the size and the middle, the third fills the frame.
Sprite fitted(const Sculpt& sculpt, const View& view, int width, int height) {
    constexpr int trial = 96;
    Vec3 move = middle_of(sculpt) * -1;
    double scale = 1;
    for (int look = 0; look < 2; look++) {
        const Sprite sprite = drawn(sculpt, move, scale, view, trial, trial);
        int left = trial, right = 0, top = trial, bottom = 0;
        for (int y = 0; y < trial; y++)
            for (int x = 0; x < trial; x++)
                if (sprite.at(x, y).solid()) {
                    left = std::min(left, x), right = std::max(right, x + 1);
                    top = std::min(top, y), bottom = std::max(bottom, y + 1);
                }
        // Rows run downward but y runs up, hence the opposite signs. A box from 20 to 60 needs (96
        // − 80) / 2 = 8 pixels to the right.
        const Vec3 off{(trial - left - right) / 2.0, (top + bottom - trial) / 2.0, 0};
        move = move + view.unseen(off) * (1 / scale);
        // The outline's two pixels do not scale: a box 42 wide for a frame of 32 gives 30 / 40 =
        // 0.75.
        scale *= std::min((width - 2.0) / (right - left - 2.0), (height - 2.0) / (bottom - top - 2.0));
    }
    return drawn(sculpt, move, scale, view, width, height);
}

}  // namespace art
