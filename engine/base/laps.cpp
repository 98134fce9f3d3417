/*
 * Charges the time since the previous mark to a named part and then moves the mark, so consecutive
 * notes leave no gap between them.
 */
#include "engine/base/laps.h"

#include <algorithm>

namespace engine {

void Laps::begin() {
    running_ = true;
    last_ = std::chrono::steady_clock::now();
}

void Laps::note(std::string_view name) {
    const auto now = std::chrono::steady_clock::now();
    auto part = std::ranges::find(parts_, name, &Part::name);
    if (part == parts_.end()) part = parts_.insert(parts_.end(), {name});
    part->msec += std::chrono::duration<double, std::milli>(now - last_).count();
    last_ = now;
}

}  // namespace engine
