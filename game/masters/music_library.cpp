/*
 * Turns the world's JSON reply into plain lists of playlists, songs and maps, and answers lookups
 * in them. Playlists refer to songs by id and maps to playlists by id; reading doesn't check that
 * these exist, so a lookup may find nothing. Pointers and places that are handed out belong to the
 * present vectors and go stale when those are replaced.
 */
#include "game/masters/music_library.h"

#include <algorithm>

#include "engine/base/utf8.h"
#include "game/sound/world_songs.h"

namespace game {

using engine::Json;
using engine::text_or;

MusicLibrary MusicLibrary::read(const Json& reply) {
    MusicLibrary library;
    for (const Json& row : member(reply, "playlists")) {
        Playlist& playlist =
            library.playlists.emplace_back(Playlist{.id = text_or(row, "id"),
                                                    .name = text_or(row, "name"),
                                                    .revision = engine::integer_or(row, "revision", 0)});
        // Entries that aren't text are left out; the order and repeated songs stay.
        for (const Json& song : member(row, "trackIds"))
            if (const std::string* id = engine::as_text(song)) playlist.songs.push_back(*id);
    }
    // A song without a title goes by its id, so its row still says something.
    for (const Json& row : member(reply, "tracks"))
        library.songs.push_back({text_or(row, "id"), text_or(row, "title", text_or(row, "id"))});
    for (const Json& row : member(reply, "maps"))
        library.maps.push_back({.id = text_or(row, "id"),
                                .name = text_or(row, "name"),
                                .playlist = text_or(row, "playlistId"),
                                .gain_db = engine::number_or(row, "gainDb", 0),
                                .revision = engine::integer_or(row, "revision", 0)});
    return library;
}

const MusicLibrary::Song* MusicLibrary::song(std::string_view id) const {
    const auto found = std::ranges::find(songs, id, &Song::id);
    return found == songs.end() ? nullptr : &*found;
}

int MusicLibrary::place_of(std::string_view playlist) const {
    const auto found = std::ranges::find(playlists, playlist, &Playlist::id);
    return found == playlists.end() ? -1 : static_cast<int>(found - playlists.begin());
}

// Empty words are found at the start of each title, so they match every song. The result keeps the
// order of songs, which lets a row number stand for a song as long as the words and songs are the
// same.
std::vector<const MusicLibrary::Song*> MusicLibrary::matching(std::string_view words) const {
    const std::string wanted = engine::lower_case(words);
    std::vector<const Song*> found;
    for (const Song& song : songs)
        if (engine::lower_case(song.title).find(wanted) != std::string::npos) found.push_back(&song);
    return found;
}

}  // namespace game
