#pragma once
// The games beside the world: the training room, seen from the side, and the race around the Glasswake. Both are drawn
// at 640 × 360 pixels and shown at twice that.
#include "art/core/bakery.h"
#include "art/interface/board.h"
#include "art/place/models.h"
#include "art/place/stands.h"

namespace art::beside {

using place::Stand;

// The city on the far shore: so many pixels for a whole turn, standing on its lower edge.
inline constexpr int shore_width = 2048;
enum class Hour { dusk, night };
Picture paint_shore(Hour hour);

// Lays a see-through colour on a picture that may itself be see-through.
void blend(Picture& to, int x, int y, Colour colour, int percent);
void disc(Picture& to, double x, double y, double radius, Colour colour, int percent = 100);

// The camera of these games looks from lower down than that of the world.
View low_view(const View& view, double pixels_per_metre);
Stand bake(const place::Thing& thing, const View& view);

void draw_sheet(Tray& tray);

}  // namespace art::beside
