#pragma once
// All figures and what they wear, read once for all tests of a program.
#include "game/avatar/wardrobe.h"

namespace game {

inline const engine::FolderPackage& shipped() {
    static const engine::FolderPackage files({BAKED_DATA, "data"});
    return files;
}

inline std::shared_ptr<Wardrobe> wardrobe() {
    static const std::shared_ptr<Wardrobe> shared =
        *engine::at_once([](engine::Scheduler& frames) { return Wardrobe::load(shipped(), frames); });
    return shared;
}

}  // namespace game
