#pragma once
// The live station that the device's audio plugin can listen to, while the server says that there is one.
#include "engine/app/services.h"
#include "engine/sound/audio_plugin.h"
#include "game/net/world_connection.h"
#include "game/radio/pcm_stream.h"

namespace game {

class LiveStation {
public:
    struct Announcement {
        bool active = false;
        std::string epoch;      // of one broadcast
        double expires_at = 0;  // server milliseconds
    };

    LiveStation(engine::Services& services, WorldConnection& connection, engine::AudioPlugin& plugin);
    ~LiveStation() { leave(); }

    // Each frame. `announced`: null while nothing fresh is known; `now`: server milliseconds.
    void update(const Announcement* announced, double now, bool audible);
    bool receiving() const { return receiving_; }

    static double expiry_of(std::string_view token);  // server milliseconds; 0: it doesn't tell

private:
    struct State {
        bool connected = false, suspended = false;
        std::string identity, error;
        std::int64_t generation = 0;
        double media_age = -1;  // milliseconds; below 0: none came
    };
    void look();
    void leave();
    void postpone(std::string_view reason);
    void hear(bool audible);
    engine::Task<> ask(std::string epoch);

    engine::Services& services_;
    WorldConnection& connection_;
    engine::AudioPlugin& plugin_;
    const double status_interval_;  // milliseconds
    engine::Voice voice_;
    PcmStream stream_;
    std::optional<State> state_;  // null: to be asked for
    double looked_at_ = 0;        // milliseconds of the own clock
    double retry_at_ = 0;
    std::string epoch_;  // that it listens to; empty: none
    double token_expires_ = 0;
    int revision_ = 0;
    bool receiving_ = false;
    std::string problem_;  // that was told last
    engine::Tasks asking_;
};

}  // namespace game
