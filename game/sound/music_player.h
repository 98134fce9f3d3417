#pragma once
// Background music for where the player is: "intro", "login", "meadow"… One piece at a time, faded in and out; a place
// with several plays them in turn. All pieces ship with the game, and each is checked before it is heard.
#include "engine/app/services.h"
#include "game/settings/preferences.h"

namespace game {

struct MusicCatalog {
    struct Track {
        std::string path, sha256;
    };
    struct Context {
        std::vector<Track> tracks;
        double gain_db = 0;
    };
    std::map<std::string, Context, std::less<>> contexts;
    std::string preference_file;
    double fade_in = 0, fade_out = 0;  // seconds

    static engine::Result<MusicCatalog> load(const engine::Package& package);
};

class MusicPlayer {
public:
    // Without a catalog there is no music, and one line tells why.
    MusicPlayer(engine::Services& services, Preferences& preferences);

    // May be told in each frame. One that nobody wrote music for is silence.
    void set_context(std::string_view name);
    void leave() { set_context({}); }

    bool offered() const { return !catalog_.contexts.empty(); }
    bool muted() const { return muted_; }
    void set_muted(bool muted);  // kept for the next start; the music goes on unheard
    engine::Signal<bool> mute_changed;

private:
    void apply_level();
    void play_next();

    engine::Services& services_;
    Preferences& preferences_;
    MusicCatalog catalog_;
    engine::Bus& bus_;
    std::array<std::unique_ptr<engine::Voice>, 2> voices_;  // one fades out while the other begins
    std::size_t voice_ = 0, track_ = 0;
    std::string context_;
    bool muted_ = false;
    engine::Connections heard_;
};

}  // namespace game
