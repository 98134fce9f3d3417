#pragma once
// The land as it is baked, for features that stand on it.
#include "game/render/landscape.h"

namespace game {

inline std::unique_ptr<Landscape> load_land(const engine::Package& package) {
    return *engine::at_once([&](engine::Scheduler& frames) { return Landscape::load(package, frames); });
}

}  // namespace game
