#pragma once
// The music of the screens before the world: "intro" and "login". One piece at a time, which loops, faded in and out.
// All ship with the game, and each is checked before it is heard. It keeps the bus of all music at the player's
// volumes.
#include "engine/app/services.h"
#include "game/settings/preferences.h"
#include "game/sound/saved_mute.h"

namespace game {

struct MusicCatalog {
    struct Context {
        std::string path, sha256;
        double gain_db = 0;
        bool loops = true;
        double loop_from = 0;  // seconds
    };
    std::map<std::string, Context, std::less<>> contexts;
    std::string preference_file;
    double fade_in = 0, fade_out = 0;  // seconds

    static engine::Result<MusicCatalog> load(const engine::Package& package);
};

class MusicPlayer {
public:
    static constexpr char bus[] = "Dor119Music";

    // Without a catalog there is no music, and one line tells why.
    MusicPlayer(engine::Services& services, Preferences& preferences);

    // One that nobody wrote music for is silence. Two with the same piece: it goes on.
    void set_context(std::string_view name);
    void leave() { set_context({}); }

    bool offered() const { return !catalog_.contexts.empty(); }
    SavedMute mute;  // the music goes on unheard

private:
    void apply_level();

    engine::Services& services_;
    Preferences& preferences_;
    MusicCatalog catalog_;
    engine::Bus &bus_, &own_bus_;                           // of all music, and of this alone
    std::array<std::unique_ptr<engine::Voice>, 2> voices_;  // one fades out while the other begins
    std::size_t voice_ = 0;
    std::string piece_;  // its file; empty: silence
    engine::Connections following_;
};

}  // namespace game
