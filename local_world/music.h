#pragma once
// The music of the places: which songs belong to an area, and their files, which games fetch when they want them.
#include <set>

#include "engine/files/files.h"
#include "local_world/requests.h"

namespace local_world {

class Music {
public:
    // Songs that weren't baked are left out: a place without any is silent.
    static engine::Result<Music> load(const engine::Package& package);

    // `fought`: enemies that are fought where the player is; some have music of their own.
    ApiReply playlist(const engine::Json& body, const std::set<std::string>& fought = {}) const;
    const engine::Json& songs(std::string_view playlist) const;
    const std::string* file(std::string_view path) const;  // "/audio/music/…"; null: no such song

private:
    struct Playlist {
        std::string id;
        double gain_db = 0;
        engine::Json tracks = engine::Json::array();
    };
    std::vector<Playlist> playlists_;
    std::map<std::string, std::string, std::less<>> areas_;   // the playlist of each; all runs of a dungeon are one
    std::map<std::string, std::string, std::less<>> fights_;  // the playlist of an enemy
    std::map<std::string, std::string, std::less<>> files_;
};

}  // namespace local_world
