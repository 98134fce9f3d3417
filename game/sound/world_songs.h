#pragma once
// The songs that the world serves: what it tells of them, and their files.
#include "game/net/world_connection.h"
#include "game/sound/track_store.h"

namespace game {

// Of what the world tells, where anything may be missing: then null.
const engine::Json& member(const engine::Json& object, std::string_view key);

class WorldSongs {
public:
    using Sources = std::map<std::string, MusicTrack, std::less<>>;  // by format: "vorbis", "opus", …
    static Sources read(const engine::Json& codecs);

    WorldSongs(engine::Services& services, const WorldConnection& connection);

    // The one that the game can play. It asks nobody but the world's own server.
    engine::Task<engine::Result<engine::ClipRef>> fetch(const Sources& sources);
    engine::Task<engine::Result<std::string>> fetch_file(MusicTrack track);  // for other programs: its name

private:
    engine::Result<MusicTrack> approve(MusicTrack track) const;
    VerifiedTrackStore::Headers headers() const;

    engine::Services& services_;
    const WorldConnection& connection_;
    VerifiedTrackStore store_;
};

}  // namespace game
