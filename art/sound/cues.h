#pragma once
// Every short sound of the game, and the beds that loop under a place. Tuned ones use the notes of the music's theme
// (A D E F# B), so that they never quarrel with what is playing.
#include <string>
#include <vector>

#include "art/synth/signal.h"

namespace sound {

struct Cue {
    std::string name;  // as the game asks for it
    double loud;       // LUFS within its loudest 0.4 s
    int variants;
    Mono (*make)(int variant);
    // When voices run out, what has the higher priority stays. Steps go first, then swings, then what a blow did.
    int priority = 0;
    int interval = 0;  // milliseconds at least from one to the next
    double gain = 1;
};
std::vector<Cue> moves();  // steps, jumps, swings of the body
std::vector<Cue> fights();
std::vector<Cue> mobs();       // voices of slimes, the King and the Foreman; a warning lasts as long as it is shown
std::vector<Cue> things();     // items, doors, messages, rewards, the race
std::vector<Cue> interface();  // at most 0.65 s, which is 64 KiB
std::vector<Cue> beds();       // loops without a seam

// At its loudness, free of rumble and direct current, no peak above −3 dBFS.
Mono render(const Cue& cue, int variant, bool loops = false);

}  // namespace sound
