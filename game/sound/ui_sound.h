#pragma once
// Makes every control of the program heard, by itself: whoever builds a dialog does nothing for it. A control that
// wants another sound has a mark: "ui_sound_press" and "ui_sound_hover" name a cue, "ui_sound_silent" none.
#include "engine/app/services.h"
#include "engine/ui/control.h"
#include "game/sound/saved_mute.h"
#include "game/sound/ui_sound_policy.h"

namespace game {

class UiSound {
public:
    // Without a sound policy the interface is silent, and one line tells why.
    explicit UiSound(engine::Services& services);

    bool cue(std::string_view id);  // true: it is heard
    SavedMute mute;

private:
    void hover(const engine::Control& control);
    void press(const engine::Control& control);

    engine::Services& services_;
    UiSoundPolicy policy_;
    std::vector<std::unique_ptr<engine::Voice>> voices_;
    std::size_t next_voice_ = 0;
    std::map<std::string, double, std::less<>> last_;  // start of each cue, milliseconds
    double last_hover_ = -10000;
    engine::Connections heard_;
};

}  // namespace game
