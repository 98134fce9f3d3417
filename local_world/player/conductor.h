#pragma once
// Leads the time of a world: it only goes on with the frames of a game in the same process. However busy the machine
// is, the same happens, and long games are played in a fraction of their time.
#include <thread>

#include "local_world/server.h"
#include "local_world/world.h"

namespace local_world {

class Conductor {
public:
    // The world gets this clock, and doesn't beat by itself.
    const engine::Clock& clock() const { return clock_; }

    void frame(Server& server) {  // of all games: before each
        server.inside([this](const auto&) { clock_.advance(1.0 / frames_a_second); });
        if (++frames_ % frames_a_beat == 0) server.beat();
        std::this_thread::sleep_for(travels);
    }

private:
    static constexpr int frames_a_second = 60, frames_a_beat = beat_msec * frames_a_second / 1000;
    static constexpr std::chrono::milliseconds travels{3};  // of real time in each frame: answers come by a real line

    engine::ManualClock clock_;
    int frames_ = 0;
};

}  // namespace local_world
