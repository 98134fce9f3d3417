#pragma once
// Baked pictures as the documents beside them pin them.
#include "engine/base/slices.h"
#include "engine/canvas/image.h"
#include "engine/files/files.h"

namespace game {

engine::Result<engine::Image> read_picture(const engine::Package& package, const std::string& path, int channels = 4);

// `pin`: the digest of its pixels.
engine::Task<engine::Result<engine::Image>> read_pinned(const engine::Package& package, std::string path,
                                                        std::string pin, engine::Slices& slices);

}  // namespace game
