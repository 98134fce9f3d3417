#pragma once
// The sounds of the interface, and which of them belongs to what the player does. All are small and ready at once; one
// that is not what it should be refuses the whole policy.
#include <map>

#include "engine/files/files.h"
#include "engine/sound/clip.h"
#include "game/ui/purpose.h"

namespace game {

struct UiSoundPolicy {
    struct Cue {
        engine::ClipRef clip;
        double gain_db = 0, interval = 0;  // milliseconds between two starts
    };
    std::map<std::string, Cue, std::less<>> cues;
    std::string hover, press, toggle_on, toggle_off, menu_select, tab_select;  // cues
    std::map<Purpose, std::string> by_purpose;                                 // of a button: its own cue
    double hover_interval = 0;                                                 // milliseconds, for all together
    std::size_t voices = 0;
    std::string preference_file;

    static engine::Result<UiSoundPolicy> load(const engine::Package& package);
    static engine::Result<UiSoundPolicy> read(const engine::JsonReader& json, const engine::Package& package);
};

}  // namespace game
