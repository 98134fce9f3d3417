#include "game/sound/soundscape.h"

namespace game {

engine::Result<Soundscape> Soundscape::load(const engine::Package& package) {
    constexpr char file[] = "ports/soundscape-v1/policy-v4.json";
    return engine::read_document(package, file, [](const engine::JsonReader& json) {
        const engine::JsonReader playback = json["playback"];
        Soundscape scape{.voices = static_cast<std::size_t>(playback["maxVoices"].integer()),
                         .cached = static_cast<std::size_t>(playback["cacheCues"].integer()),
                         .farthest = playback["maxDistance"].number(),
                         .gain = playback["masterGain"].number()};
        for (const engine::JsonReader& cue : json["cues"].members()) {
            Cue& known = scape.cues[cue.key()];
            known = {.gain = cue["gain"].number(),
                     .priority = static_cast<int>(cue["priority"].integer()),
                     .interval = cue["minIntervalMs"].number()};
            for (const engine::JsonReader& variant : cue["variants"].items())
                known.variants.push_back({variant["path"].text(), variant["sha256"].text()});
            if (known.variants.empty()) cue.refuse("needs a variant");
        }
        if (scape.voices < 1 || scape.voices > 32) playback["maxVoices"].refuse("has to lie within 1 and 32");
        if (scape.cached < 1) playback["cacheCues"].refuse("has to be above 0");
        return scape;
    });
}

}  // namespace game
