#pragma once
// The packed forms that baked files have. Players of the browser build wait for every byte of them.
#include <string>
#include <string_view>

#include "art/core/picture.h"

namespace art {

// Indexed up to 256 colours, else true colour.
std::string png(const Picture& picture);

std::string gzip(std::string_view bytes);

// Of the colours themselves, as RGBA bytes: the same however they are packed.
std::string pixels_digest(const Picture& picture);

}  // namespace art
