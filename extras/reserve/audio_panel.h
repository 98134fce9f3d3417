#pragma once
// All that one hears, on one panel: what the radio plays and by which program, every volume, and a way to start it
// anew. The game has a dialog for the radio and one for the volumes in its place.
#include "game/radio/radio_tuner.h"
#include "game/ui/sheet.h"

namespace reserve {

class AudioPanel {
public:
    AudioPanel(engine::Services& services, const game::Interface& interface, game::WorldConnection& connection,
               game::Preferences& preferences, game::RadioTuner& tuner);

    void open();
    void update();  // each frame

    static std::string status_of(const game::RadioTuner& tuner);
    static std::string program_of(engine::AudioPlugin* plugin);  // that decodes; null: the game alone

private:
    void begin_anew();

    game::RadioTuner& tuner_;
    engine::Owned<game::Sheet> sheet_;
    engine::Label* status_;
};

}  // namespace reserve
