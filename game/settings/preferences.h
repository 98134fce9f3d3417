#pragma once
// The player's settings on this device: one set for the whole program, saved with every change.
#include "engine/base/signal.h"
#include "engine/files/files.h"

namespace game {

class Preferences {
public:
    struct Values {
        std::string resolution = "720";       // "auto", "720", "1080", "1440", "native"
        std::string render_mode = "palette";  // "palette", "ink", "toon"
        double master_volume = 0.8, music_volume = 0.6, effects_volume = 0.8;  // 0 to 1
        bool muted = false;
        bool reduced_motion = false;  // crowds and lights of the club keep still
        friend bool operator==(const Values&, const Values&) = default;
    };

    explicit Preferences(engine::UserFiles& files);

    const Values& values() const { return values_; }
    engine::Result<void> set(const Values& values);  // holds in this run even if it can't be saved
    engine::Signal<const Values&> changed;

private:
    engine::UserFiles& files_;
    Values values_;
};

}  // namespace game
