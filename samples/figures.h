#pragma once
// Characters as dialogs and the portrait show them.
#include "engine/files/files.h"
#include "samples/pages.h"

namespace samples {

std::vector<Page> figure_pages(const engine::Package& package);  // none where the baked files are missing

}  // namespace samples
