#pragma once
// Faces are stamps of whole pixels, not geometry. Only their place follows the head, and both eyes share one row.
#include "art/core/render.h"
#include "art/figures/skeleton.h"

namespace art {

void stamp_face(Sprite& sprite, const Skeleton& skeleton, const View& view);

}  // namespace art
