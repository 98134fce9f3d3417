#pragma once
// Figures and places in three dimensions.
#include "engine/files/files.h"
#include "samples/pages.h"

namespace samples {

std::vector<Page> model_pages(const engine::Package& package);  // none where the baked files are missing

}  // namespace samples
