#pragma once
// Asks the controls themselves whether a player sees, reads and reaches all that is shown.
#include "engine/app/display.h"
#include "engine/ui/ui.h"

namespace test {

struct LayoutFault {
    std::string control, problem;  // the latter is the same on each screen
    std::string measured;          // on this one
};

// Each control that leaves its window or the screen, has no room for its words, lies over another one, or is too small
// for a finger. What a modal window covers doesn't count.
std::vector<LayoutFault> layout_faults(engine::Ui& ui, const engine::Display& display);

}  // namespace test
