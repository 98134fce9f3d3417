#pragma once
// The land as it is baked, for features that stand on it.
#include "game/render/landscape.h"

namespace game {

inline std::unique_ptr<Landscape> load_land(const engine::Package& package, engine::Scheduler& scheduler) {
    std::unique_ptr<Landscape> land;
    engine::Tasks tasks;
    tasks.start([](const auto& files, auto& frames, auto& out) -> engine::Task<> {
        out = *co_await Landscape::load(files, frames);
    }(package, scheduler, land));
    while (!tasks.empty()) scheduler.run();
    return land;
}

}  // namespace game
