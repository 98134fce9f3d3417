/*
 * Holds the songs, the playlists and which playlist belongs to which map or fight, and answers
 * games that ask what to play. load builds the shipped contents from the package and lays the kept
 * changes over them. An edit works on a copy of the contents; change_to hands its changes to keep_
 * and puts the copy in place only if that succeeds. Revisions guard the edits: a save or an
 * assignment based on an outdated one gets a 409, and a playlist or map above the shipped revision
 * is among the changes to keep.
 */
#include "local_world/music.h"

#include "engine/base/digest.h"
#include "engine/base/utf8.h"
#include "local_world/secrets.h"

namespace local_world {

using engine::Json;
using engine::JsonReader;
using engine::Result;

namespace {

constexpr std::int64_t shipped = 1;  // the revision of what nobody has changed
constexpr std::size_t most_playlists = 200, most_songs = 200, longest_name = 80;
constexpr double quietest_db = -40, loudest_db = 0;
constexpr std::string_view added_path = "/playlist-assets/";

// How games hear of a song. What the baker knows of its beat is for those who mix it.
Json track_of(const engine::Package& package, const std::string& song, engine::ByteView content) {
    const auto read = package.read_json(fmt::format("audio/music/{}.json", song));
    // Without a readable description the song still gets an entry: its id serves as the title, the
    // tempo is 120, and duration and beats are 0.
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

// Gives a pointer into the list itself, or null. It must not be used after the list has grown. A
// const list gives a const pointer, so lookups and edits share this.
template <class List>
auto* with_id(List& list, std::string_view id) {
    const auto found = std::ranges::find_if(list, [id](const auto& each) { return each.id == id; });
    return found == list.end() ? nullptr : &*found;
}

// All runs of a sluice are one.
std::string_view kind_of(std::string_view place) { return place.substr(0, place.find(':')); }

// Of a new playlist, as the editor makes it.
bool is_new_id(std::string_view id) {
    constexpr std::string_view start = "playlist-";
    return id.starts_with(start) && is_hexadecimal(id.substr(start.size()), 32);
}

// Sent by a game master, not shipped.
bool is_added(const Json& song) {
    // The path tells them apart: track_of gives shipped songs one under "/audio/music/".
    return song["codecs"]["vorbis"]["url"].get_ref<const std::string&>().starts_with(added_path);
}

}  // namespace

// The playlists are read first because known checks the choice of each map and fight against them.
// The kept changes come last, since they replace what is shipped.
Result<Music> Music::load(const engine::Package& package, const game::Places& places, const Json& changes) {
    engine::Documents documents(package);
    Music music = documents.read("local-world/playlists.json", [&](const JsonReader& json) {
        Music read;
        Contents& contents = read.contents_;
        for (const JsonReader& playlist : json["playlists"].members()) {
            Playlist& made = contents.playlists.emplace_back(
                Playlist{.id = playlist.key(), .name = playlist["name"].text(), .revision = shipped});
            for (const std::string& song : playlist["songs"].texts()) {
                const std::string path = fmt::format("audio/music/{}.ogg", song);
                const auto content = package.has(path) ? package.read(path) : engine::Error{"not baked"};
                // A song whose file is absent or can't be read is dropped from the playlist, so a
                // world without baked music still loads, with empty playlists.
                if (!content) continue;
                made.songs.push_back(song);
                // A song that an earlier playlist brought in is already among the files: it
                // belongs to this playlist too, but is listed only once among the songs.
                if (!read.files_.emplace("/" + path, engine::text_view(*content)).second) continue;
                contents.songs.push_back(track_of(package, song, *content));
            }
        }
        const auto known = [&](Choice choice) {
            if (!with_id(contents.playlists, choice.playlist)) json.refuse("has no playlist " + choice.playlist);
            return choice;
        };
        const auto choice = [&](const JsonReader& each) {
            return known({each["playlist"].text(), each["gainDb"].number()});
        };
        // Places that share the part before the colon become one map, with the title and music of
        // the first: "mine:1" and "mine:2" both lead to "mine".
        for (const game::Place& place : places.all())
            if (const std::string id(kind_of(place.id)); !with_id(contents.maps, id))
                contents.maps.push_back({id, place.title, known({place.music.playlist, place.music.gain_db}), shipped});
        for (const JsonReader& map : json["maps"].members())
            contents.maps.push_back({map.key(), map["name"].text(), choice(map), shipped});
        for (const JsonReader& mob : json["fights"].members()) read.fights_[mob.key()] = choice(mob);
        return read;
    });
    if (!changes.is_null())
        if (const auto put = put_changes(changes, music.contents_); !put) documents.refuse(put.error());
    return documents.done(std::move(music));
}

// A place that is no more is left out; the name of one that is belongs to the game.
Result<void> Music::put_changes(const Json& changes, Contents& into) {
    const JsonReader json(changes, "the changes of the music");
    for (const JsonReader& song : json["songs"].items()) into.songs.push_back(song.json());
    for (const JsonReader& changed : json["playlists"].members()) {
        Playlist playlist{.id = changed.key(),
                          .name = changed["name"].text(),
                          .songs = changed["songs"].texts(),
                          .revision = changed["revision"].integer()};
        // A changed playlist replaces the shipped one as a whole, revision included; one with an
        // unknown id joins the list.
        if (Playlist* known = with_id(into.playlists, playlist.id))
            *known = std::move(playlist);
        else
            into.playlists.push_back(std::move(playlist));
    }
    for (const JsonReader& changed : json["maps"].members())
        if (Map* map = with_id(into.maps, changed.key())) {
            map->choice = {changed["playlist"].text(), changed["gainDb"].number()};
            map->revision = changed["revision"].integer();
        }
    return json.done();
}

// The counterpart of put_changes, with the same keys. What still has the shipped revision is left
// out, so that later the package's own version of it applies.
Json Music::changes_of(const Contents& contents) {
    Json changes = {{"songs", Json::array()}, {"playlists", Json::object()}, {"maps", Json::object()}};
    for (const Json& song : contents.songs)
        if (is_added(song)) changes["songs"].push_back(song);
    for (const Playlist& each : contents.playlists)
        if (each.revision > shipped)
            changes["playlists"][each.id] = {{"name", each.name}, {"songs", each.songs}, {"revision", each.revision}};
    for (const Map& each : contents.maps)
        if (each.revision > shipped)
            changes["maps"][each.id] = {
                {"playlist", each.choice.playlist}, {"gainDb", each.choice.gain_db}, {"revision", each.revision}};
    return changes;
}

// The map's choice comes first, and a fought mob with a choice of its own overrides it. The set is
// sorted, so among several such mobs the last by name wins. Where no playlist is found the answer
// is still a 200, with an empty binding and a null playlist.
ApiReply Music::playlist(const Json& body, const std::set<std::string>& fought) const {
    const std::string area = engine::text_or(body, "mapId");
    Json answer = {{"mapId", area}, {"binding", Json::object()}, {"playlist", nullptr}};
    const Map* map = with_id(contents_.maps, kind_of(area));
    const Choice* choice = map ? &map->choice : nullptr;
    for (const std::string& mob : fought)
        if (const auto own = fights_.find(mob); own != fights_.end()) choice = &own->second;
    if (const Playlist* playlist = choice ? with_id(contents_.playlists, choice->playlist) : nullptr) {
        // Games begin the music anew when a revision moves: another volume is no reason for that.
        answer["binding"] = {{"playlistId", playlist->id}, {"revision", 1}, {"gainDb", choice->gain_db}};
        answer["playlist"] = {{"revision", playlist->revision}, {"tracks", songs_of(playlist->id)}};
    }
    return {200, std::move(answer), {}};
}

const Json* Music::song(std::string_view id) const {
    const auto found = std::ranges::find_if(contents_.songs, [id](const Json& song) { return song["id"] == id; });
    return found == contents_.songs.end() ? nullptr : &*found;
}

Json Music::songs_of(std::string_view playlist) const {
    Json songs = Json::array();
    // Ids without a song are passed over, so the result can be shorter than the playlist.
    if (const Playlist* found = with_id(contents_.playlists, playlist))
        for (const std::string& id : found->songs)
            if (const Json* song = this->song(id)) songs.push_back(*song);
    return songs;
}

// The paths begin with a slash, as load stores them: "/audio/music/" and then the song's file.
const std::string* Music::file(std::string_view path) const {
    const auto found = files_.find(path);
    return found == files_.end() ? nullptr : &found->second;
}

ApiReply Music::edit(const Json& body) {
    const std::string action = engine::text_or(body, "action");
    if (action == "read") return {200, everything(), {}};
    if (action == "save") return save(body);
    if (action == "assign") return assign(body);
    return refusal(400, "Unknown action");
}

Json Music::everything() const {
    Json all = {{"playlists", Json::array()}, {"tracks", Json::array()}, {"maps", Json::array()}};
    for (const Playlist& each : contents_.playlists)
        all["playlists"].push_back(
            {{"id", each.id}, {"name", each.name}, {"trackIds", each.songs}, {"revision", each.revision}});
    for (const Json& song : contents_.songs) all["tracks"].push_back({{"id", song["id"]}, {"title", song["title"]}});
    // Sorts by title without regard to case. The lambdas take unsigned char because tolower isn't
    // defined for the negative values that bytes above 127 can have as plain char.
    std::sort(all["tracks"].begin(), all["tracks"].end(), [](const Json& a, const Json& b) {
        return std::ranges::lexicographical_compare(
            a["title"].get_ref<const std::string&>(), b["title"].get_ref<const std::string&>(), {},
            [](unsigned char c) { return std::tolower(c); }, [](unsigned char c) { return std::tolower(c); });
    });
    for (const Map& each : contents_.maps) {
        // An empty id stands for no playlist and goes out as null.
        const Json playlist = each.choice.playlist.empty() ? Json() : Json(each.choice.playlist);
        all["maps"].push_back({{"id", each.id},
                               {"name", each.name},
                               {"playlistId", playlist},
                               {"gainDb", each.choice.gain_db},
                               {"revision", each.revision}});
    }
    return all;
}

ApiReply Music::save(const Json& asked) {
    const Json *id = engine::find(asked, "id"), *songs = engine::find(asked, "trackIds");
    const std::string text = engine::text_or(asked, "name");
    // An id that is missing or isn't a string becomes empty, which is_new_id refuses below.
    Playlist playlist{.id = id && id->is_string() ? id->get<std::string>() : "",
                      .name = std::string(engine::trimmed(text))};
    if (playlist.name.empty()) return refusal(400, "Give the playlist a name first.");
    // The name is compared with its own first 80 characters: a longer one differs from them.
    if (!songs || !songs->is_array() || engine::first_characters(playlist.name, longest_name) != playlist.name)
        return refusal(400, "Malformed playlist");
    if (songs->size() > most_songs) return refusal(400, "A playlist holds at most 200 songs.");

    Contents next = contents_;
    Playlist* known = with_id(next.playlists, playlist.id);
    // The limit holds for new playlists alone; with 200 of them, the known ones can still be
    // edited.
    if (!known && (!is_new_id(playlist.id) || next.playlists.size() >= most_playlists))
        return refusal(400, "Malformed playlist");
    for (const Json& song : *songs) {  // one that is no more may stay where it was
        const std::string* name = engine::as_text(song);
        if (!name || (!this->song(*name) && !(known && std::ranges::count(known->songs, *name))))
            return refusal(400, "Unknown song");
        playlist.songs.push_back(*name);
    }
    // Saved already: only the answer was lost.
    if (known && known->name == playlist.name && known->songs == playlist.songs) return {200, everything(), {}};
    // A playlist that isn't known yet counts as revision 0, and the request must expect just that.
    // A request without a number counts as -1 and is refused.
    const std::int64_t revision = known ? known->revision : 0;
    if (engine::integer_or(asked, "expectedRevision", -1) != revision)
        return refusal(409, "Someone else saved this first. Write down your changes, then reopen it.");
    // A new playlist goes from 0 to 2, a shipped one from 1 to 2, a later edit from 5 to 6. A new
    // one must skip 1, or changes_of would take it for shipped and leave it out.
    playlist.revision = std::max(revision, shipped) + 1;
    // known points into next, so this writes to the copy and not to the contents in use.
    if (known)
        *known = std::move(playlist);
    else
        next.playlists.push_back(std::move(playlist));
    return change_to(std::move(next));
}

ApiReply Music::assign(const Json& asked) {
    Contents next = contents_;
    Map* map = with_id(next.maps, engine::text_or(asked, "mapId"));
    // The volume is clamped first and then rounded to whole decibels: -52.3 becomes -40, -7.6
    // becomes -8, and 3 becomes 0.
    const Choice choice{
        .playlist = engine::text_or(asked, "playlistId"),
        .gain_db = std::round(std::clamp(engine::number_or(asked, "gainDb", 0), quietest_db, loudest_db))};
    // An empty playlist id is allowed: it leaves the map without music of its own.
    if (!map || (!choice.playlist.empty() && !with_id(next.playlists, choice.playlist)))
        return refusal(400, "Unknown map or playlist");
    // Compared before the revision, so that a request repeated after its answer was lost succeeds,
    // although the first one has already moved the revision on.
    if (map->choice.playlist == choice.playlist && map->choice.gain_db == choice.gain_db)
        return {200, everything(), {}};
    if (engine::integer_or(asked, "expectedRevision", -1) != map->revision)
        return refusal(409, "Someone else changed this map. Press Refresh.");
    map->choice = choice;
    ++map->revision;
    return change_to(std::move(next));
}

// The song needs an id, a title and a "vorbis" entry with url and bytes, as track_of makes them,
// because other methods read these without asking whether they exist. On an error the list stays
// as it was.
Result<void> Music::add(Json song) {
    Contents next = contents_;
    next.songs.push_back(std::move(song));
    const ApiReply reply = change_to(std::move(next));
    if (reply.status != 200) return engine::Error{engine::text_or(reply.body, "error")};
    return {};
}

// Adds up the sizes noted in the songs' entries, without looking at files. Shipped songs don't
// count.
std::int64_t Music::added_bytes() const {
    std::int64_t sum = 0;
    for (const Json& song : contents_.songs)
        if (is_added(song)) sum += song["codecs"]["vorbis"]["bytes"].get<std::int64_t>();
    return sum;
}

// Without keep_ a change lives in memory alone. Replacing contents_ ends the life of what song()
// has pointed to, so such pointers must not be held across an edit.
ApiReply Music::change_to(Contents next) {
    if (const auto kept = keep_ ? keep_(changes_of(next)) : Result<void>(); !kept) return broken(kept.error());
    contents_ = std::move(next);
    return {200, everything(), {}};
}

}  // namespace local_world
