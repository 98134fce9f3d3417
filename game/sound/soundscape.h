#pragma once
// Which sound files stand behind each cue, and how cues share the voices.
#include <map>

#include "engine/files/files.h"

namespace game {

struct Soundscape {
    struct Variant {
        std::string path, sha256;
    };
    struct Cue {
        std::vector<Variant> variants;  // in the order of playing
        double gain = 1;
        int priority = 0;     // takes a voice from lower ones
        double interval = 0;  // milliseconds between two starts
    };
    std::map<std::string, Cue, std::less<>> cues;
    std::size_t voices = 0, cached = 0;  // cues that are kept ready
    double farthest = 0;                 // metres
    double gain = 1;                     // of all but the ambience

    static engine::Result<Soundscape> load(const engine::Package& package);
};

}  // namespace game
