#include <algorithm>

#include "art/sound/cues.h"
#include "art/sound/parts.h"

namespace sound {

Mono render(const Cue& cue, int variant, bool loops) {
    Mono m = cue.make(variant);
    if (loops) {
        ring_filter(m, Filter::high, 35);
    } else {
        filter(m, Filter::high, 35);
        soften_ends(m, 0.001, 0.01);
        // Silence at the end is only weight.
        const float quiet = static_cast<float>(peak(m) * 0.0025);
        while (m.size() > 480 && std::abs(m.back()) < quiet) m.pop_back();
        soften_ends(m, 0, 0.008);
    }
    Stereo s;
    s.left = s.right = m;
    for (int round = 0; round < 3; ++round) {
        const double gain = from_decibel(cue.loud - (loops ? loudness(s).whole : loudness(s).loudest));
        scale(s.left, gain);
        s.right = s.left;
        if (peak(s) > from_decibel(-3)) limit(s, from_decibel(-3));
    }
    return s.left;
}

}  // namespace sound
