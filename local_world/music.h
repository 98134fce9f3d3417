#pragma once
// Which songs there are, in which order playlists play them, and which playlist is heard where. What ships is a
// document; what game masters change lies over it. They change what they have seen: whoever is late is told so, and
// loses nothing.
#include <set>

#include "engine/files/files.h"
#include "game/places/places.h"
#include "local_world/requests.h"

namespace local_world {

class Music {
public:
    using Keep = std::function<engine::Result<void>(const engine::Json& changes)>;

    // Songs that weren't baked are left out: a place without any is silent. `changes`: what was kept last, or null.
    static engine::Result<Music> load(const engine::Package& package, const game::Places& places,
                                      const engine::Json& changes = nullptr);
    void keep_changes(Keep keep) { keep_ = std::move(keep); }  // what can't be kept isn't changed

    // `fought`: enemies that are fought where the player is; some have music of their own.
    ApiReply playlist(const engine::Json& body, const std::set<std::string>& fought = {}) const;
    const engine::Json* song(std::string_view id) const;
    engine::Json songs_of(std::string_view playlist) const;
    const std::string* file(std::string_view path) const;  // "/audio/music/…"; null: no such song

    // For game masters.
    ApiReply edit(const engine::Json& body);
    engine::Result<void> add(engine::Json song);
    std::int64_t added_bytes() const;

private:
    struct Playlist {
        std::string id, name;
        std::vector<std::string> songs;
        std::int64_t revision = 0;
    };
    struct Choice {
        std::string playlist;  // empty: silence
        double gain_db = 0;
    };
    struct Map {
        std::string id, name;
        Choice choice;
        std::int64_t revision = 0;
    };
    struct Contents {
        std::vector<engine::Json> songs;  // as games hear of them
        std::vector<Playlist> playlists;
        std::vector<Map> maps;  // all runs of a sluice are one
    };

    engine::Json everything() const;
    ApiReply save(const engine::Json& playlist);
    ApiReply assign(const engine::Json& map);
    static engine::Result<void> put_changes(const engine::Json& changes, Contents& into);
    static engine::Json changes_of(const Contents& contents);
    ApiReply change_to(Contents next);

    Contents contents_;
    std::map<std::string, Choice, std::less<>> fights_;  // the music of an enemy
    std::map<std::string, std::string, std::less<>> files_;
    Keep keep_;
};

}  // namespace local_world
