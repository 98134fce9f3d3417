#pragma once
// Whether the player hears the shared radio or the music of the place. It is the place's until somebody tunes in, and
// again when the way to the world is lost.
#include "game/radio/radio.h"
#include "game/sound/map_playlist.h"

namespace game {

class RadioTuner {
public:
    RadioTuner(engine::Services& services, WorldConnection& connection, const Preferences& preferences,
               const RadioMeter::Tuning& tuning, MapPlaylist& place);

    // A station is heard everywhere, or only near somebody.
    struct Station {
        std::string name = "SANCTUARY RADIO";
        std::string actor = {};  // who carries it; empty: nobody
        double reach = 0;        // metres
    };
    bool choose(Station station);  // false: it makes no sense, and all stays as it is
    // How far somebody is from the own character, if they are here.
    std::function<std::optional<double>(std::string_view actor)> distance_to;

    bool tune_in();  // false: nothing can be heard here
    void tune_out();
    bool tuned() const { return radio_ != nullptr; }

    void update(double dt);
    const Station& station() const { return station_; }
    const RadioProgram* program() const { return radio_ ? radio_->program() : nullptr; }

private:
    double gain() const;  // 0: out of reach

    engine::Services& services_;
    WorldConnection& connection_;
    const Preferences& preferences_;
    const RadioMeter::Tuning tuning_;
    MapPlaylist& place_;
    Station station_;
    std::unique_ptr<Radio> radio_;
    engine::Guard<2> session_;  // it was tuned in
};

}  // namespace game
