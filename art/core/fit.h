#pragma once
// Draws a thing as large as fits into a frame, whatever size it was modelled in.
#include "art/core/render.h"

namespace art {

Sprite fitted(const Sculpt& sculpt, const View& view, int width, int height);

}  // namespace art
