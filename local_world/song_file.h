#pragma once
// Songs that people send: read whatever they are, and written anew as every game can play them. Nothing of the file
// itself is passed on, so that a broken one harms nobody but its sender.
#include <atomic>
#include <filesystem>

#include "engine/base/result.h"

namespace local_world {

struct SongFile {
    double seconds = 0;
    std::int64_t bytes = 0;
    std::string sha256;
};

// Takes up to half a minute: for a thread of its own. The error is for whoever sent the file.
engine::Result<SongFile> write_song(const std::filesystem::path& sent, const std::filesystem::path& song,
                                    const std::atomic<bool>& stopping);

}  // namespace local_world
