// Plays the pieces into files: a loop for the start screen, which ships with the game, and songs with an end for the
// playlists of places, which the world serves.
#include "art/jobs.h"

#include <fmt/format.h>

#include "art/music/band.h"
#include "art/music/pieces.h"
#include "art/synth/vorbis.h"

namespace art {
namespace {

using engine::Json;

constexpr char store[] = "ports/music-store-v1", songs[] = "audio/music";
constexpr float quality = 0.1f;

void bake_piece(Tray& tray, const char* folder, const sound::Piece& score, bool loops) {
    for (const std::string& fault : sound::read(score, loops).faults) tray.fail(fault);
    const sound::Stereo played = sound::play(score, loops);
    tray.write(fmt::format("{}/{}.ogg", folder, score.name),
               sound::as_vorbis({&played.left, &played.right}, {.quality = quality, .loops = loops}));
    if (loops) return;
    tray.write_json(fmt::format("{}/{}.json", folder, score.name),
                    {{"title", score.title},
                     {"seconds", static_cast<double>(played.size()) / sound::rate},
                     {"beatsPerMinute", score.tempo},
                     {"beats", sound::read(score).bars * score.beats}});  // until the last chord
}

void bake_catalog(Tray& tray) {
    const std::string path = fmt::format("{}/intro.ogg", store);
    const Json intro = {{"sha256", tray.digest(path)},
                        {"bytes", tray.read(path).size()},
                        {"format", "ogg-vorbis"},
                        {"local", path}},
               goes_on = {{"track", "intro"}, {"gainDb", -4}};
    tray.write_json(fmt::format("{}/catalog-v1.json", store), {{"tracks", {{"intro", intro}}},
                                                               {"contexts", {{"intro", goes_on}, {"login", goes_on}}},
                                                               {"preferencePath", "music-preferences-v1.cfg"},
                                                               {"fadeInSeconds", 1.5},
                                                               {"fadeOutSeconds", 1}});
}

}  // namespace

void add_music_jobs(Bakery& files) {
    const auto add = [&files](const char* folder, std::initializer_list<sound::Piece (*)()> pieces, bool loops) {
        for (const auto piece : pieces)
            files.add(
                {"music/piece-" + piece().name, {}, [=](Tray& tray) { bake_piece(tray, folder, piece(), loops); }});
    };
    add(store, {sound::intro}, true);
    add(songs,
        {sound::meadow_day, sound::meadow_picnic, sound::meadow_brook, sound::meadow_shade, sound::meadow_night,
         sound::tower, sound::tower_roof, sound::club_petals, sound::club_undertow, sound::club_lanterns, sound::sluice,
         sound::dungeon_pipes, sound::boss, sound::race, sound::training},
        false);
    files.add({"music/catalog", {"music/piece-intro"}, bake_catalog});
}

}  // namespace art
