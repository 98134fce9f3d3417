#pragma once
// What is heard as long as the program runs, whichever scene is shown.
#include "game/sound/game_sound.h"
#include "game/sound/music_player.h"
#include "game/sound/song_marks.h"
#include "game/sound/ui_sound.h"

namespace game {

struct Sounds {
    Sounds(engine::Services& services, Preferences& preferences)
        : effects(services, preferences), controls(services), music(services, preferences) {
        services.sound.master().set_volume(master_db);
    }

    GameSound effects;
    UiSound controls;
    MusicPlayer music;
    SongMarks marks;

private:
    // As loud as other games, with the sliders in their usual places. Even in a fight of forty the mixer has to bend
    // less than one sample in a thousand.
    static constexpr double master_db = 6;
};

}  // namespace game
