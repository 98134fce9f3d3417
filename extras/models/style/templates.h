#pragma once
// The shaders that the looks are made of. Others are composed from them: see style_shaders.h for what that relies on.
#include <string>
#include <string_view>

namespace models::style {

const std::string& opaque_template();
const std::string& transparent_template();
extern const std::string_view ground_tiles;  // tiles of a picture, one a metre, in lighter and darker patches
extern const std::string_view depth_edges;   // of the canvas: inks where the picture's depth jumps

}  // namespace models::style
