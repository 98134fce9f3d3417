#pragma once
// Finds the game's own sounds in a recording, by their very waves, and tells how far each stands out there.
#include <span>

#include "engine/files/files.h"

namespace listening {

struct Found {
    std::string cue;
    // For each time it sounds: its power beside that of all else that sounds meanwhile in its band, lowest first.
    std::vector<double> db;
};

// At 48 kHz. A cue that drowns altogether isn't found; one that the catalog doesn't know neither.
std::vector<Found> find_cues(std::span<const float> stereo, const engine::Package& package,
                             std::span<const std::string_view> cues);

}  // namespace listening
