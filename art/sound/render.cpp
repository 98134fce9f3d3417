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
        // A sound answers at once, however softly it swells; and silence at its end is only weight.
        const double loudest = peak(m);
        m.erase(m.begin(), std::find_if(m.begin(), m.end(), [&](float v) { return std::abs(v) > loudest * 0.03; }));
        while (m.size() > 480 && std::abs(m.back()) < loudest * 0.0025) m.pop_back();
        soften_ends(m, 0.002, 0.008);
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
