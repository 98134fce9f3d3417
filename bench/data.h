#pragma once
// The game's data, for programs that measure it. Baked files lie where BRACKENFOLD_BAKED says, or in the release build.
#include <cstdio>
#include <cstdlib>

#include "engine/files/files.h"

namespace bench {

inline std::filesystem::path baked() {
    const char* const named = std::getenv("BRACKENFOLD_BAKED");
    return named ? named : "build/release/baked";
}

inline const engine::FolderPackage& package() {
    static const engine::FolderPackage files({baked(), "data"});
    return files;
}

// What has to be there, or there is nothing to measure.
template <class T>
T sound(engine::Result<T> loaded) {
    if (!loaded) std::fputs((loaded.error() + "\n").c_str(), stderr), std::exit(1);
    return *std::move(loaded);
}

}  // namespace bench
