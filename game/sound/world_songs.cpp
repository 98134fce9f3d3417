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
    auto found = sources.find("mp3");
    if (found == sources.end()) found = sources.find("vorbis");
    if (found == sources.end()) co_return Error{"its format can't be played"};
    auto track = approve(found->second);
    if (!track) co_return Error{track.error()};
    co_return co_await store_.acquire(*std::move(track), headers());
}

engine::Task<Result<std::string>> WorldSongs::fetch_file(MusicTrack wanted) {
    auto track = approve(std::move(wanted));
    if (!track) co_return Error{track.error()};
    co_return co_await store_.acquire_file(*std::move(track), headers());
}

Result<MusicTrack> WorldSongs::approve(MusicTrack track) const {
    if (!track.valid(largest_track)) return Error{"Invalid track metadata"};
    if (track.url.starts_with('/')) track.url = connection_.origin() + track.url;
    if (!track.url.starts_with(connection_.origin() + "/")) return Error{"Unapproved audio origin"};
    return track;
}

VerifiedTrackStore::Headers WorldSongs::headers() const {  // a browser sends its own
    if (services_.host.page() || connection_.cookie().empty()) return {};
    return {{"Cookie", connection_.cookie()}};
}

}  // namespace game
