#pragma once
// The world's songs, playlists and the music of its maps, as it tells them to game masters.
#include "engine/base/json.h"

namespace game {

struct MusicLibrary {
    struct Song {
        std::string id, title;
    };
    struct Playlist {
        std::string id, name;
        std::vector<std::string> songs;  // in their order; one may come again
        std::int64_t revision = 0;       // 0: never saved
    };
    struct Map {
        std::string id, name;
        std::string playlist;  // empty: silence
        double gain_db = 0;
        std::int64_t revision = 0;
    };
    static MusicLibrary read(const engine::Json& reply);

    const Song* song(std::string_view id) const;
    int place_of(std::string_view playlist) const;                    // -1: there is none
    std::vector<const Song*> matching(std::string_view words) const;  // whose title has them, whatever their case

    std::vector<Playlist> playlists;
    std::vector<Song> songs;
    std::vector<Map> maps;
};

}  // namespace game
