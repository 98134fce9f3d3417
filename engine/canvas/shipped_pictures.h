#pragma once
// Pictures among the files that ship with the game. The error names the file.
#include "engine/canvas/resources.h"
#include "engine/files/files.h"

namespace engine {

Result<Image> read_picture(const Package& package, const std::string& path, int channels = 4);
Result<TextureRef> read_texture(const Package& package, const std::string& path);

}  // namespace engine
