#include "local_world/music.h"

#include "engine/base/digest.h"

namespace local_world {

using engine::Json;
using engine::JsonReader;

namespace {

// How games hear of a song. What the baker knows of its beat is for those who mix it.
Json track_of(const engine::Package& package, const std::string& song, engine::ByteView content) {
    const auto read = package.read_json(fmt::format("audio/music/{}.json", song));
    const Json known = read ? *read : Json::object();
    Json track = {{"id", song},
                  {"title", engine::text_or(known, "title", song)},
                  {"duration", engine::number_or(known, "seconds", 0)},
                  {"bpm", engine::number_or(known, "beatsPerMinute", 120)},
                  {"beats", engine::number_or(known, "beats", 0)}};
    track["codecs"]["vorbis"] = {{"url", fmt::format("/audio/music/{}.ogg", song)},
                                 {"sha256", engine::sha256_hex(content)},
                                 {"bytes", content.size()}};
    return track;
}

}  // namespace

engine::Result<Music> Music::load(const engine::Package& package) {
    engine::Documents documents(package);
    Music music = documents.read("local-world/playlists.json", [&](const JsonReader& json) {
        Music read;
        for (const JsonReader& playlist : json["playlists"].members()) {
            Playlist& made = read.playlists_.emplace_back(
                Playlist{.id = std::string(playlist.key()), .gain_db = playlist["gainDb"].number()});
            for (const std::string& song : playlist["songs"].texts()) {
                const std::string path = fmt::format("audio/music/{}.ogg", song);
                if (!package.has(path)) continue;
                const auto content = package.read(path);
                if (!content) continue;
                made.tracks.push_back(track_of(package, song, *content));
                read.files_["/" + path] = engine::text_view(*content);
            }
        }
        for (const auto& [key, playlists] : {std::pair("areas", &read.areas_), {"fights", &read.fights_}})
            for (const JsonReader& each : json[key].members()) {
                const std::string wanted = each.text();
                if (std::ranges::find(read.playlists_, wanted, &Playlist::id) == read.playlists_.end())
                    each.refuse("names no playlist");
                (*playlists)[std::string(each.key())] = wanted;
            }
        return read;
    });
    return documents.done(std::move(music));
}

ApiReply Music::playlist(const Json& body, const std::set<std::string>& fought) const {
    const std::string area = engine::text_or(body, "mapId");
    Json answer = {{"mapId", area}, {"binding", Json::object()}, {"playlist", nullptr}};
    auto wanted = areas_.find(std::string_view(area).substr(0, area.find(':')));
    for (const std::string& enemy : fought)
        if (const auto own = fights_.find(enemy); own != fights_.end()) wanted = own;
    if (wanted != areas_.end()) {
        const Playlist& playlist = *std::ranges::find(playlists_, wanted->second, &Playlist::id);
        answer["binding"] = {{"playlistId", playlist.id}, {"revision", 1}, {"gainDb", playlist.gain_db}};
        answer["playlist"] = {{"revision", 1}, {"tracks", playlist.tracks}};
    }
    return {200, std::move(answer), {}};
}

const Json& Music::songs(std::string_view playlist) const {
    static const Json none = Json::array();
    const auto found = std::ranges::find(playlists_, playlist, &Playlist::id);
    return found == playlists_.end() ? none : found->tracks;
}

const std::string* Music::file(std::string_view path) const {
    const auto found = files_.find(path);
    return found == files_.end() ? nullptr : &found->second;
}

}  // namespace local_world
