#pragma once
// What the program shows when it starts, on every host.
#include <string>

#include "engine/app/scene.h"
#include "engine/app/services.h"
#include "engine/base/result.h"
#include "engine/ui/theme.h"

namespace game {

struct StartOptions {
    std::string server;  // "https://host:port"; empty: nobody to talk to
};

engine::Result<engine::ThemeRef> make_theme(const engine::Package& package);
std::unique_ptr<engine::Scene> make_first_scene(engine::Services& services, const StartOptions& options);

}  // namespace game
