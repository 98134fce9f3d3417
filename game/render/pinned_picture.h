#pragma once
// A baked picture whose pixels are those that its document names.
#include "engine/base/slices.h"
#include "engine/canvas/shipped_pictures.h"

namespace game {

// `pin`: the digest of its pixels.
engine::Task<engine::Result<engine::PaletteImage>> read_pinned(const engine::Package& package, std::string path,
                                                               std::string pin, engine::Slices& slices);

}  // namespace game
