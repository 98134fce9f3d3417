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
// On a sprite of its own, just large enough to leave room for ink.
Sprite rendered(const Sculpt& sculpt, const View& view, const Shade& shade = {});

// Which of its material's tones a surface shows. Normal and sun are seen by the camera.
int tone_of(const Material& material, double light, Vec3 normal, Vec3 to_sun);
inline constexpr double crease_shade = 0.45;  // the light that a crease takes away

// No lone pixel on an edge, no hole, no lone tone inside.
void calm(Sprite& sprite);

// Readies a layer for storing. Depth is kept in coarse steps, which pack well; where two layers lie on the same step,
// the higher rank (0 to 15) is outside. Inside a part a step is never followed by a larger one, so that any larger one
// means another part, and ink can be found again from the stored depth alone.
void settle(Sprite& layer, int rank);
inline constexpr int depth_step = 48;  // in the units of Pixel::depth: three pixels

// Lays one sprite over another, foot point on foot point; the nearer pixel wins.
void merge(Sprite& to, const Sprite& from);

// A line runs where the neighbour is nearer by more than this: by two steps, whatever the ranks.
inline constexpr int ink_step = depth_step + 16;

// Draws the outline and the lines between parts, from colour and depth alone, after everything worn is merged.
// Outside the figure a line takes the darkest tone of its nearest neighbour, one lighter on the sunny upper left.
// Inside, what the nearer part falls on gets two tones darker, skin one.
Sprite inked(const Sprite& sprite);

}  // namespace art
