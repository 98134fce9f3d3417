#pragma once
// Turns a Sculpt into pixels: one ray a pixel, straight along the view, into tone, part and depth.
// Then come the touches of a careful hand: calm, merge, ink.
#include "art/core/picture.h"
#include "art/core/solids.h"
#include "art/core/view.h"

namespace art {

// The one thing that throws its shadow on the rest of a figure: the big head. In the world's frame.
struct Shade {
    Vec3 at;
    double radius = 0;
};

// Draws into `out` where nothing nearer stands yet. One unit of the sculpt is one pixel. The parts of this sculpt are
// numbered from first_part.
void render(Sprite& out, const Sculpt& sculpt, const View& view, int first_part = 0, const Shade& shade = {});

// No lone pixel on an edge, no hole, no lone tone inside.
void calm(Sprite& sprite);

// Keeps the steps of depth inside a part below ink_step, so that a larger step always means another part: then ink can
// be found again from stored depth alone.
void level(Sprite& sprite);

// Both sprites have one size and one foot point; the nearer pixel wins.
void merge(Sprite& to, const Sprite& from);

// A line runs where the neighbour is this much nearer, in the units of Pixel::depth.
inline constexpr int ink_step = 40;

// Draws the outline and the lines between parts, from colour and depth alone, after everything worn is merged.
// Outside the figure a line takes the darkest tone of its nearest neighbour, one lighter on the sunny upper left.
// Inside, what the nearer part falls on gets two tones darker, skin one.
Sprite inked(const Sprite& sprite);

}  // namespace art
