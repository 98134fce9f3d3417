#pragma once
// A shipped sound that is what its catalog says, or why it is none.
#include <string>

#include "engine/files/files.h"
#include "engine/sound/clip.h"

namespace game {

engine::Result<engine::ClipRef> load_cue_file(const engine::Package& package, const std::string& path,
                                              const std::string& sha256);

}  // namespace game
