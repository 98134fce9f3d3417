#include "game/sound/map_playlist.h"

#include <fmt/format.h>

#include "engine/base/output.h"
#include "game/sound/music_player.h"

namespace game {

using engine::Json;
using engine::Task;

namespace {

constexpr double poll_time = 15, fade_out = 1.6, gain_time = 0.5;  // seconds
constexpr double next_round = 30;                                  // seconds, after no song could be had
constexpr double usual_gain_db = -12;
constexpr double faint_db = -50, back_in = 1.5;  // seconds: no song begins loudly in its midst
constexpr std::string_view song_paths[] = {"/api/dj/audio/", "/audio/music/", "/playlist-assets/"};

// On the game's own server, and nothing but a song.
bool is_song(const MusicTrack& track) {
    return track.url.find("..") == std::string::npos &&
           std::any_of(std::begin(song_paths), std::end(song_paths),
                       [&track](std::string_view start) { return track.url.starts_with(start); });
}

}  // namespace

MapPlaylist::MapPlaylist(engine::Services& services, WorldConnection& connection, SongMarks& marks)
    : services_(services),
      connection_(connection),
      marks_(marks),
      files_(services, connection),
      bus_(services.sound.bus(MusicPlayer::bus)),
      meter_(bus_),
      voices_{engine::Voice(services.sound, MusicPlayer::bus), engine::Voice(services.sound, MusicPlayer::bus)} {
    for (engine::Voice& voice : voices_) heard_.push_back(voice.finished.connect([this] { next_song(); }));
}

void MapPlaylist::update(double dt, std::string_view area, bool fight, double rest) {
    rest_ = fight ? 0 : rest;
    if (other_) area = {};
    if (area != area_) {
        retire();
        area_ = area;
    }
    if (area_.empty()) return;
    next_poll_ = std::exchange(fight_, fight) == fight ? next_poll_ - dt : 0;
    if (next_poll_ > 0 || !polls_.empty()) return;
    next_poll_ = poll_time;
    polls_.start(poll(area_));
}

Task<> MapPlaylist::poll(std::string area) {
    Json request = {{"mapId", area}};
    const ApiResult reply = co_await connection_.api("/api/map-playlist", std::move(request));
    if (!reply || engine::text_or(reply.data, "mapId") != area) co_return;  // the music goes on
    const Json &binding = member(reply.data, "binding"), &playlist = member(reply.data, "playlist");
    gain_db_ = engine::number_or(binding, "gainDb", usual_gain_db);
    voices_[voice_].set_volume(gain_db_, gain_time);
    std::string wanted = fmt::format("{} {} {}", engine::text_or(binding, "playlistId"),
                                     member(binding, "revision").dump(), member(playlist, "revision").dump());
    if (wanted == playlist_) co_return;
    set_mark();
    playlist_ = std::move(wanted);
    take(playlist);
}

void MapPlaylist::take(const Json& playlist) {
    fetches_.stop();
    voices_[voice_].stop(fade_out);
    songs_.clear();
    for (const Json& row : member(playlist, "tracks")) {
        Song song{.id = engine::text_or(row, "id"), .sources = WorldSongs::read(member(row, "codecs"))};
        std::erase_if(song.sources, [](const auto& source) { return !is_song(source.second); });
        if (!song.sources.empty()) songs_.push_back(std::move(song));
    }
    began_ = false;
    fetches_.start(play_from(marks_[playlist_]));
}

void MapPlaylist::set_mark() {
    const engine::Voice& voice = voices_[voice_];
    if (began_ && !playlist_.empty()) marks_[playlist_] = {song_, voice.playing() ? voice.position() : 0};
}

Task<> MapPlaylist::play_from(SongMark mark, double rest) {
    if (rest > 0) co_await services_.scheduler.seconds(rest);
    for (std::size_t i = 0; !songs_.empty(); ++i) {
        if (i > 0 && i % songs_.size() == 0) co_await services_.scheduler.seconds(next_round);
        const std::size_t song = (mark.song + i) % songs_.size();
        const auto clip = co_await files_.fetch(songs_[song].sources);
        if (!clip) {
            engine::print_line(fmt::format("The song \"{}\" is passed over: {}", songs_[song].id, clip.error()));
            continue;
        }
        song_ = song;
        began_ = true;
        voice_ = 1 - voice_;
        const double from = i == 0 ? mark.seconds : 0;
        voices_[voice_].set_volume(from > 0 ? faint_db : gain_db_);
        voices_[voice_].play(*clip, {.from = from});
        if (from > 0) voices_[voice_].set_volume(gain_db_, back_in);
        co_return;
    }
}

void MapPlaylist::next_song() {
    if (songs_.empty()) return;
    song_ = (song_ + 1) % songs_.size();
    fetches_.stop();
    fetches_.start(play_from({song_}, rest_));
}

const Envelope& MapPlaylist::listen(double dt) {
    return other_ ? *other_ : meter_.update(dt, voices_[voice_].playing() && !bus_.muted(), gain_db_);
}

void MapPlaylist::yield_to(const Envelope* other) {
    other_ = other;
    update(0, {});  // at once
}

void MapPlaylist::retire() {
    set_mark();
    polls_.stop();
    fetches_.stop();
    voices_[voice_].stop(fade_out);
    songs_.clear();
    playlist_.clear();
    next_poll_ = 0;
    meter_.rest();
}

}  // namespace game
