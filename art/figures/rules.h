#pragma once
// What the game relies on without looking. A broken rule fails the bake and says which.
#include <string>
#include <vector>

#include "art/figures/motion.h"

namespace art {

// Every clip the game may ask for is there, times rise within a clip, and no foot slips while it stands.
std::vector<std::string> broken_rules(const Stance& stance, const View& view);

}  // namespace art
