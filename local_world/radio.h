#pragma once
// The shared radio: songs on two decks, day and night, each faded into the next. What plays follows from the time
// alone, so everyone hears the same, also after a restart. Who plays it stands in the club and dances.
#include "local_world/music.h"
#include "local_world/world.h"

namespace local_world {

class Radio {
public:
    struct Data {
        std::string playlist;
        double beats_per_minute = 0;  // of the whole program: all songs are brought to it, so their beats meet
        double fade_beats = 0;
        double volume = 0;
        PlayerRow dj;

        static engine::Result<Data> load(const engine::Package& package);
    };

    Radio(World& world, Requests& requests, const Music& music, Data data);

    engine::Json state(std::int64_t now) const;  // what games ask for

private:
    struct Part {
        std::int64_t number;  // of the song, since the beginning of time
        double start;         // beats
    };
    Part part_at(double beat) const;  // the song that alone is heard, or that is fading out
    Part after(const Part& part) const;
    engine::Json deck(const Part& part, std::int64_t now) const;
    double length(std::int64_t number) const;  // beats until the next begins
    const engine::Json& song(std::int64_t number) const;
    double msec(double beat) const { return beat * 60'000 / data_.beats_per_minute; }
    void dance();

    World& world_;
    const Data data_;
    engine::Json songs_ = engine::Json::array();
    engine::Connection dancing_;
};

}  // namespace local_world
