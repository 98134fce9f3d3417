#include "game/sound/world_songs.h"

namespace game {

using engine::ClipRef;
using engine::Error;
using engine::Json;
using engine::Result;

namespace {

constexpr std::int64_t largest_track = 32 << 20;

}  // namespace

const Json& member(const Json& object, std::string_view key) {
    static const Json nothing;
    const Json* found = engine::find(object, key);
    return found ? *found : nothing;
}

WorldSongs::Sources WorldSongs::read(const Json& codecs) {
    Sources sources;
    if (!codecs.is_object()) return sources;
    for (const auto& [format, source] : codecs.items())
        sources[format] = {.sha256 = engine::text_or(source, "sha256"),
                           .bytes = engine::integer_or(source, "bytes", 0),
                           .url = engine::text_or(source, "url")};
    return sources;
}

WorldSongs::WorldSongs(engine::Services& services, const WorldConnection& connection)
    : services_(services),
      connection_(connection),
      store_(services, {.root = "map-playlist-cache-v1", .most_tracks = 8, .most_bytes = 64 << 20}) {}

engine::Task<Result<ClipRef>> WorldSongs::fetch(const Sources& sources) {
    const auto found = sources.find("vorbis");
    if (found == sources.end()) co_return Error{"its format can't be played"};
    MusicTrack track = found->second;
    if (!track.valid(largest_track)) co_return Error{"Invalid track metadata"};
    if (track.url.starts_with('/')) track.url = connection_.origin() + track.url;
    if (!track.url.starts_with(connection_.origin() + "/")) co_return Error{"Unapproved audio origin"};
    VerifiedTrackStore::Headers headers;  // a browser sends its own
    if (!services_.host.page() && !connection_.cookie().empty()) headers = {{"Cookie", connection_.cookie()}};
    co_return co_await store_.acquire(std::move(track), std::move(headers));
}

}  // namespace game
