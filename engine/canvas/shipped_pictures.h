#pragma once
// Pictures among the files that ship with the game. The error names the file.
#include "engine/canvas/still_texture.h"

namespace engine {

Result<Image> read_picture(const Package& package, const std::string& path, int channels = 4);
Result<PaletteImage> read_palette_picture(const Package& package, const std::string& path, int channels = 4);
Result<TextureRef> read_texture(const Package& package, const std::string& path);  // a still one

}  // namespace engine
