#pragma once
// The two packed forms that baked files have. Players of the browser build wait for every byte of them.
#include <string>
#include <string_view>

#include "art/core/picture.h"

namespace art {

// Indexed with as few bits a pixel as the number of colours allows, or true colour above 256 of them.
std::string png(const Picture& picture);

std::string gzip(std::string_view bytes);

}  // namespace art
