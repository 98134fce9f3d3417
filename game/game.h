#pragma once
// The game on any host: what lives as long as the program, and the first scene.
#include <string>

#include "game/boot/build.h"
#include "game/entry/entry_flow.h"
#include "game/net/session_memory.h"
#include "game/settings/settings.h"
#include "game/sound/sounds.h"
#include "game/ui/interface.h"

namespace game {

struct StartOptions {
    std::string server;  // "https://host:port"; empty: nobody to talk to
    Build build;
};

class Game {
public:
    static engine::Result<std::unique_ptr<Game>> start(engine::Services& services, StartOptions options);
    ~Game();

private:
    Game(engine::Services& services, StartOptions options, std::unique_ptr<Interface> interface);
    void fit_canvas();
    void show_opening(EntryFlow::Opening opening);
    engine::Task<> close();  // the player closes the window

    engine::Services& services_;
    const StartOptions options_;
    engine::Connection fitting_;
    Settings settings_;
    Sounds sounds_;
    const std::unique_ptr<Interface> interface_;
    SessionMemory session_memory_;
    EntryFlow entry_flow_;
    engine::Tasks tasks_;  // those that outlive their scene
};

}  // namespace game
