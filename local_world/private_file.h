#pragma once
#include <fcntl.h>

#include <cstdio>
#include <filesystem>

namespace local_world {

// What only the owner may read: private from its first byte on, and whole or not there at all. write(std::FILE*) tells
// whether it could.
template <class Write>
bool write_private_file(const std::filesystem::path& path, Write write) {
    const std::filesystem::path unfinished = path.string() + ".new";
    const int descriptor = open(unfinished.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (descriptor < 0) return false;
    std::FILE* file = fdopen(descriptor, "w");
    bool written = write(file);
    written = std::fclose(file) == 0 && written;
    std::error_code error;
    if (written) std::filesystem::rename(unfinished, path, error);
    return written && !error;
}

}  // namespace local_world
