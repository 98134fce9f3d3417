#pragma once
// What is heard as long as the program runs, whichever scene is shown.
#include "game/sound/game_sound.h"
#include "game/sound/music_player.h"
#include "game/sound/song_marks.h"
#include "game/sound/ui_sound.h"

namespace game {

struct Sounds {
    Sounds(engine::Services& services, Preferences& preferences)
        : effects(services, preferences), controls(services), music(services, preferences) {}

    GameSound effects;
    UiSound controls;
    MusicPlayer music;
    SongMarks marks;
};

}  // namespace game
