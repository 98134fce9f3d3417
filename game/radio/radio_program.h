#pragma once
// What the radio's disc jockey does at the mixer, as the server tells it, and what follows from that for each moment.
// Moments are milliseconds of the server's clock; decks are counted 0 and 1.
#include "game/radio/live_station.h"
#include "game/sound/world_songs.h"

namespace game {

struct RadioProgram {
    struct Track {
        std::string id, title;
        double seconds = 0, bpm = 0;  // 0: unknown
        WorldSongs::Sources sources;
    };
    struct Loop {
        double start = 0, end = 0;  // seconds
    };
    struct Deck {
        std::string track;
        bool playing = false;
        double position = 0;       // seconds into the track …
        std::optional<double> at;  // … at this moment; it doesn't start before
        double rate = 1;
        std::optional<Loop> loop;
        bool key_lock = true;  // the pitch stays when the speed changes
        double volume = 0.8;
        double trim = 0, low = 0, mid = 0, high = 0;  // dB
        double filter = 0;                            // below 0 dull, above thin, -1 to 1
        double echo = 0;                              // 0 to 1

        double position_at(double now, double length) const;
    };
    struct Transition {  // from one deck to the other
        double from = 0, to = 0, start = 0, end = 0;
        int out = 0;

        double share(double now) const;
    };

    static std::optional<RadioProgram> read(const engine::Json& reply);  // null: it tells nothing

    const Track* track(std::string_view id) const;
    double gain(int deck, double now) const;  // by the crossfader
    double low(int deck, double now) const;   // dB; who fades out leaves the bass to the other

    std::int64_t revision = 0;
    std::optional<double> server_time;
    bool on_air = false;
    double master = 0.65, crossfader = 0;
    bool linear = false;
    std::optional<Transition> transition;
    std::vector<Deck> decks;  // two at most
    std::vector<Track> tracks;
    LiveStation::Announcement station;
};

}  // namespace game
