#pragma once
// What the player chose for this device and every scene goes by.
#include "game/settings/preferences.h"
#include "game/settings/render_quality.h"

namespace game {

struct Settings {
    Settings(engine::Display& display, engine::UserFiles& files) : preferences(files), quality(display, files) {}

    Preferences preferences;
    RenderQuality quality;
    bool runs = false;  // by the keys; until the player logs out or closes the game
};

}  // namespace game
