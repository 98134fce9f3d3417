#pragma once
// How the music that is heard now moves, for whoever dances to it. Measured on what is really played.
#include "engine/sound/sound.h"

namespace game {

struct Envelope {
    double energy = 0, bass = 0, pulse = 0;  // 0 to 1; the pulse is by how much the bass has just risen
    bool playing = false;
    int samples = 0;  // grows with each new measure
};

class MusicMeter {
public:
    explicit MusicMeter(engine::Bus& bus) : bus_(bus) {}
    ~MusicMeter() { rest(); }

    // Each frame while somebody dances. `gain_db`: how loud it is played there, which moves nobody more or less.
    const Envelope& update(double dt, bool playing, double gain_db = usual_db);
    void rest();  // until then it costs nothing

private:
    static constexpr double usual_db = -3;

    engine::Bus& bus_;
    int analyser_ = 0;  // none
    double since_ = 0;  // seconds
    Envelope envelope_;
};

}  // namespace game
