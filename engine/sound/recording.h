#pragma once
// What a SilentSpeaker recorded, as a WAV file for people to listen to.
#include <filesystem>
#include <vector>

#include "engine/base/result.h"

namespace engine {

Result<void> save_recording(const std::vector<float>& stereo, const std::filesystem::path& file);

}  // namespace engine
