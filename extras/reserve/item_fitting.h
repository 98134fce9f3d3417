#pragma once
// Items are fitted to one body in one set of movements. Tells whether all that it was done with is as it was shipped;
// else the error says what has changed since.
#include "engine/files/files.h"

namespace reserve {

// `policy`: the file by which figures are about to be dressed.
engine::Result<void> verify_item_fitting(const engine::Package& package, std::string_view policy);

}  // namespace reserve
