#pragma once
// The land as it is baked, for features that stand on it.
#include "game/places/places.h"
#include "game/render/landscape.h"

namespace game {

inline std::unique_ptr<Landscape> load_land(const engine::Package& package) {
    const Places places = *Places::load(package);
    return *engine::at_once(
        [&](engine::Scheduler& frames) { return Landscape::load(package, frames, places.outdoors()); });
}

}  // namespace game
