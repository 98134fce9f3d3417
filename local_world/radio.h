#pragma once
// The shared radio: songs on two decks, day and night, each faded into the next. What plays follows from the time and
// from what game masters did at the mixer, so everyone hears the same, also after a restart. Who plays it stands in the
// club and dances.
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
        engine::Json mixed;  // how the mixer was left; null while nobody has touched it

        static engine::Result<Data> load(const engine::Package& package);
    };

    Radio(World& world, Requests& requests, const Music& music, Data data, Music::Keep keep = {});

    engine::Json state(std::int64_t now);  // what games ask for
    ApiReply mix(const engine::Json& body);

private:
    struct Part {
        std::int64_t number = 0;  // of the song, since the beginning of time
        std::string song;
        double start = 0;  // beats
    };
    struct Deck {
        double low = 0, mid = 0, high = 0;  // dB
        double filter = 0, echo = 0;
    };
    struct Mixer {
        Part playing, next;  // the song that alone is heard, or that is fading out; the one on the other deck
        bool on_air = true;
        double volume = 0;
        std::array<Deck, 2> decks;
    };

    std::vector<engine::Json> program() const;  // the songs that are long enough to be faded
    void go_on(double beat);
    Part after(const Part& part) const;
    engine::Json deck(const Part& part, std::int64_t now) const;
    double length(const engine::Json& song) const;  // beats until the next begins
    engine::Result<void> turn(const engine::Json& body, Mixer& mixer) const;
    static engine::Json written(const Mixer& mixer);
    static Mixer read(const engine::Json& json);
    double beat_at(std::int64_t now) const { return static_cast<double>(now) * data_.beats_per_minute / 60'000; }
    double msec(double beat) const { return beat * 60'000 / data_.beats_per_minute; }
    void dance();

    World& world_;
    const Music& music_;
    const Data data_;
    const Music::Keep keep_;
    Mixer mixer_;
    engine::Connection dancing_;
};

}  // namespace local_world
