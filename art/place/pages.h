#pragma once
#include "art/core/bakery.h"
#include "art/core/picture.h"

namespace art::place {

// A baked picture, read back.
Picture read_page(Tray& tray, const std::string& path);

}  // namespace art::place
