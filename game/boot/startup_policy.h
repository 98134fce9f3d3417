#pragma once
// The documents that the start goes by, and the pinned way from them to the game scene.
#include "engine/files/files.h"

namespace game {

// In a window, whatever the build.
engine::Result<int> most_frames_per_second(const engine::Package& package);

struct StartupPolicy {
    double intro_seconds = 0, transition_seconds = 0, max_frame_delta = 0;
    std::string entry_policy;  // path
    std::string game_scene;    // what the default route must lead to

    static engine::Result<StartupPolicy> load(const engine::Package& package, const std::string& file);

    // Which of the two checks refused, since players in a browser are told.
    enum class RouteFault { none, manifest, route };
    RouteFault check_route(const engine::Package& package) const;
};

}  // namespace game
