#pragma once
// Gives a track only when it is, byte for byte, the one that its catalog names: from the package, from what was kept of
// earlier days, or from the server. What is fetched is checked before it is kept, so there is never half a file.
#include "engine/app/services.h"

namespace game {

struct MusicTrack {
    std::string sha256;  // also its name where it is kept
    std::int64_t bytes = 0;
    std::string local;  // in the package; empty: it doesn't ship
    std::string url;    // empty: nobody serves it

    bool valid(std::int64_t largest) const;
};

class VerifiedTrackStore {
public:
    // What wasn't heard for the longest time goes first.
    struct Cache {
        std::string root;  // among the player's files
        std::size_t most_tracks = 0;
        std::int64_t most_bytes = 0;
    };
    using Headers = std::vector<std::pair<std::string, std::string>>;

    // A browser keeps what it has fetched by itself; the player's files have no room for music there.
    VerifiedTrackStore(engine::Services& services, Cache cache);

    engine::Task<engine::Result<engine::ClipRef>> acquire(MusicTrack track, Headers headers = {});
    engine::Task<engine::Result<std::string>> acquire_file(MusicTrack track,
                                                           Headers headers);  // its name
    engine::Result<engine::ClipRef> find(const MusicTrack& track);            // without asking the server

private:
    engine::Task<engine::Result<engine::Bytes>> fetch(MusicTrack track, Headers headers);
    engine::Result<engine::Bytes> read(const MusicTrack& track);
    std::string file_of(std::string_view sha256) const;
    std::vector<std::string> kept() const;  // digests, the last heard last
    bool make_room(std::int64_t bytes);
    void keep(const MusicTrack& track, engine::ByteView file);
    void touch(const std::string& sha256);

    engine::Services& services_;
    const Cache cache_;
    const bool keeps_;
};

}  // namespace game
