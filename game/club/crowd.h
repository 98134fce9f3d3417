#pragma once
// Who dances in the club, and how: a beat of the music reaches each robot a moment later than its neighbour, and each
// hops as high and as long as is its way. Nobody moves without music.
#include <string>
#include <vector>

#include "engine/files/files.h"
#include "game/sound/envelope.h"

namespace game {

struct Dancer {
    std::string name;
    engine::Vec2 place;              // in the hall
    std::uint32_t number = 0;        // its own, which decides how high it hops
    double delay = 0, duration = 0;  // seconds: from the beat to the hop, and in the air
};

struct DanceRules {
    double least_energy = 0, bass_rise = 0, pulse_rise = 0;  // 0 to 1
    double pause = 0;                                        // between two beats, seconds
    double lowest = 0, highest = 0;                          // hops, metres

    static DanceRules read(const engine::JsonReader& motion);
};

class Crowd {
public:
    Crowd(DanceRules rules, std::vector<Dancer> dancers);

    void update(double dt, const Envelope& music, bool still);

    enum class Pose : std::uint8_t { rest, up, down };
    struct Step {
        Pose pose = Pose::rest;
        double lift = 0;  // metres
    };
    Step step(std::size_t dancer) const;
    const std::vector<Dancer>& dancers() const { return dancers_; }

private:
    struct Hop {
        enum class Phase : std::uint8_t { idle, queued, airborne } phase = Phase::idle;
        double start = 0, height = 0;  // seconds, metres
        std::uint32_t count = 0;       // so far
    };
    bool hears_beat(const Envelope& music);

    const DanceRules rules_;
    const std::vector<Dancer> dancers_;
    std::vector<Hop> hops_;
    double seconds_ = 0, last_beat_ = -1000;
    Envelope heard_{.samples = -1};
};

}  // namespace game
