#pragma once
// The music of the place where the player is. The server names its playlist and may change it at any time; the songs
// are fetched one by one when their turn comes, and what can't be played is passed over. Whoever comes back to a
// playlist hears it go on.
#include "game/sound/envelope.h"
#include "game/sound/song_marks.h"
#include "game/sound/world_songs.h"

namespace game {

class MapPlaylist {
public:
    MapPlaylist(engine::Services& services, WorldConnection& connection, SongMarks& marks);
    ~MapPlaylist() { set_mark(); }

    // `fight`: with a boss, who may have music of his own. `rest`: seconds without music after each song.
    void update(double dt, std::string_view area, bool fight = false, double rest = 0);

    // Something else is heard in its place, and moves like this. Null: no longer.
    void yield_to(const Envelope* other);

    // How what is heard now moves. Asked each frame while somebody dances to it, until the place changes.
    const Envelope& listen(double dt);

private:
    struct Song {
        std::string id;
        WorldSongs::Sources sources;
    };

    engine::Task<> poll(std::string area);
    engine::Task<> play_from(SongMark mark, double rest = 0);
    void set_mark();
    void next_song();
    void take(const engine::Json& playlist);
    void retire();

    engine::Services& services_;
    WorldConnection& connection_;
    SongMarks& marks_;
    WorldSongs files_;
    engine::Bus& bus_;
    MusicMeter meter_;
    std::array<engine::Voice, 2> voices_;  // the music of a place fades while that of the next begins
    std::size_t voice_ = 0;                // that plays now
    engine::Connections heard_;

    std::string area_;      // empty: nowhere
    std::string playlist_;  // which one, and its revisions
    std::vector<Song> songs_;
    std::size_t song_ = 0;
    bool began_ = false;  // to play that one
    double gain_db_ = 0, rest_ = 0;
    double next_poll_ = 0;  // seconds
    bool fight_ = false;
    const Envelope* other_ = nullptr;
    engine::Tasks polls_, fetches_;
};

}  // namespace game
