#pragma once
// Tunes in to the shared radio and out again, and shows what its disc jockey does.
#include "game/radio/radio_tuner.h"
#include "game/radio/turntable.h"
#include "game/ui/sheet.h"

namespace game {

class RadioDialog {
public:
    struct Data {
        RadioMeter::Tuning meter;
        TurntableArt turntables;

        static engine::Result<Data> load(const engine::Package& package);
    };
    // `place`: the music that rests meanwhile.
    RadioDialog(engine::Services& services, const Interface& interface, WorldConnection& connection,
                Preferences& preferences, MapPlaylist& place, Data data);

    void open();
    void update(double dt);
    RadioTuner& tuner() { return tuner_; }

private:
    enum class Air { silent, tuned, off, on };
    void toggle();
    void refresh(double dt);
    void show(Air air);

    engine::Services& services_;
    Preferences& preferences_;
    const WorldConnection& connection_;
    RadioTuner tuner_;
    const TurntableArt art_;
    engine::Owned<Sheet> sheet_;
    std::array<Turntable*, 2> decks_;
    engine::Button *tune_, *mixer_;
    std::optional<Air> shown_;
};

}  // namespace game
