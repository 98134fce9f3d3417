#pragma once
// What is heard as long as the program runs, whichever scene is shown.
#include "game/sound/game_sound.h"
#include "game/sound/ui_sound.h"

namespace game {

struct Sounds {
    Sounds(engine::Services& services, Preferences& preferences) : effects(services, preferences), controls(services) {}

    GameSound effects;
    UiSound controls;
};

}  // namespace game
