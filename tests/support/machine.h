#pragma once
// What every part of the game needs from around it, in the hands of a test: time moves only when it says so, and it
// plays the other end of the network.
#include "engine/app/services.h"
#include "engine/net/scripted.h"

namespace test {

struct Machine {
    engine::ManualClock clock;
    engine::Random random{1};
    engine::Scheduler scheduler{clock};
    engine::FolderPackage package{{BAKED_DATA, "data"}};
    engine::MemoryUserFiles user_files;
    engine::ScriptedHttp http{scheduler};
    engine::ScriptedWebSockets sockets;
    engine::SilentSpeaker speaker;
};

}  // namespace test
