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

    const Envelope& update(double dt, bool playing);  // each frame while somebody dances
    void rest();                                      // until then it costs nothing

private:
    engine::Bus& bus_;
    int analyser_ = 0;  // none
    double since_ = 0;  // seconds
    Envelope envelope_;
};

}  // namespace game
