// Plays each piece into a file of the package, and lists them for the music player.
#include "art/jobs.h"

#include <fmt/format.h>

#include "art/music/band.h"
#include "art/music/pieces.h"
#include "art/music/vorbis.h"

namespace art {
namespace {

using engine::Json;

constexpr char folder[] = "ports/music-store-v1";
constexpr float quality = 0.1f;

// Where it is heard. Several that share a place take turns, so each has an end; one alone is a loop.
struct Played {
    const char* context;
    std::vector<sound::Piece (*)()> pieces;
};
const std::vector<Played>& programme() {
    static const std::vector<Played> all = {
        {"intro", {sound::intro}},
        {"login", {sound::login}},
        {"meadow", {sound::meadow_day, sound::meadow_brook, sound::meadow_shade}},
        {"dungeon", {sound::dungeon}},
    };
    return all;
}

std::string path_of(const std::string& name) { return fmt::format("{}/{}.ogg", folder, name); }

void bake_catalog(Tray& tray) {
    Json tracks = Json::object(), contexts = Json::object();
    for (const Played& played : programme()) {
        Json names = Json::array();
        for (const auto piece : played.pieces) {
            const std::string name = piece().name, path = path_of(name);
            names.push_back(name);
            tracks[name] = {{"sha256", tray.digest(path)},
                            {"bytes", tray.read(path).size()},
                            {"format", "ogg-vorbis"},
                            {"local", path}};
        }
        contexts[played.context] = {{"tracks", names}, {"gainDb", -9}};
    }
    tray.write_json(fmt::format("{}/catalog-v1.json", folder), {{"tracks", tracks},
                                                                {"contexts", contexts},
                                                                {"preferencePath", "music-preferences-v1.cfg"},
                                                                {"fadeInSeconds", 1.5},
                                                                {"fadeOutSeconds", 1}});
}

}  // namespace

void add_music_jobs(Bakery& files) {
    for (const Played& played : programme())
        for (const auto piece : played.pieces)
            files.add({"music/piece-" + piece().name, {}, [piece, loops = played.pieces.size() == 1](Tray& tray) {
                           const sound::Piece score = piece();
                           for (const std::string& fault : sound::read(score, loops).faults) tray.fail(fault);
                           tray.write(path_of(score.name), sound::as_vorbis(sound::play(score, loops), quality));
                       }});
    files.add({"music/catalog", {"music/piece-*"}, bake_catalog});
}

}  // namespace art
