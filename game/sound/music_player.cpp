#include "game/sound/music_player.h"

#include <fmt/format.h>

#include "engine/base/output.h"
#include "game/sound/cue_file.h"

namespace game {
namespace {

constexpr char bus_name[] = "Dor119Music";
constexpr double faint_db = -60;  // where fades begin

}  // namespace

engine::Result<MusicCatalog> MusicCatalog::load(const engine::Package& package) {
    constexpr char file[] = "ports/music-store-v1/catalog-v1.json";
    return engine::read_document(package, file, [](const engine::JsonReader& json) {
        MusicCatalog catalog{.preference_file = json["preferencePath"].text(),
                             .fade_in = json["fadeInSeconds"].number(),
                             .fade_out = json["fadeOutSeconds"].number()};
        for (const engine::JsonReader& context : json["contexts"].members()) {
            Context& known = catalog.contexts[context.key()];
            known.gain_db = context["gainDb"].number();
            for (const std::string& name : context["tracks"].texts())
                known.tracks.push_back({json["tracks"][name]["local"].text(), json["tracks"][name]["sha256"].text()});
            if (known.tracks.empty()) context.refuse("needs a track");
        }
        return catalog;
    });
}

MusicPlayer::MusicPlayer(engine::Services& services, Preferences& preferences)
    : services_(services), preferences_(preferences), bus_(services.sound.bus(bus_name)) {
    for (auto& voice : voices_) {
        voice = std::make_unique<engine::Voice>(services.sound, bus_name);
        heard_.push_back(voice->finished.connect([this] { play_next(); }));
    }
    heard_.push_back(preferences.changed.connect([this](const auto&) { apply_level(); }));
    if (auto catalog = MusicCatalog::load(services.package))
        catalog_ = *std::move(catalog);
    else
        engine::print_line(fmt::format("There is no music: {}", catalog.error()));

    const auto file = services.user_files.read(catalog_.preference_file);
    const auto saved = file ? engine::parse_json(engine::text_view(*file)) : engine::Error{file.error()};
    const engine::Json* section = saved ? engine::find(*saved, "music") : nullptr;
    muted_ = section && engine::bool_or(*section, "muted", false);
    apply_level();
}

void MusicPlayer::apply_level() {
    const Preferences::Values& values = preferences_.values();
    bus_.set_volume(engine::to_db(values.master_volume * values.music_volume));
    bus_.set_muted(muted_ || values.muted);
}

void MusicPlayer::set_context(std::string_view name) {
    const auto context = catalog_.contexts.find(name);
    if (context == catalog_.contexts.end()) name = {};
    if (name == context_) return;
    if (!name.empty() && !services_.package.has(context->second.tracks.front().path))
        return;  // a browser gets it later
    context_ = name;
    track_ = 0;
    voices_[voice_]->stop(catalog_.fade_out);
    if (!name.empty()) play_next();
}

void MusicPlayer::play_next() {
    const auto context = catalog_.contexts.find(context_);
    if (context == catalog_.contexts.end()) return;
    const auto& [tracks, gain_db] = context->second;
    const MusicCatalog::Track& track = tracks[track_];
    track_ = (track_ + 1) % tracks.size();
    const auto clip = load_cue_file(services_.package, track.path, track.sha256);
    if (!clip) return engine::print_line(fmt::format("No music: {}", clip.error()));

    voice_ = 1 - voice_;
    engine::Voice& voice = *voices_[voice_];
    voice.set_volume(faint_db);
    voice.play(*clip, {.loop = tracks.size() == 1});
    voice.set_volume(gain_db, catalog_.fade_in);
}

void MusicPlayer::set_muted(bool muted) {
    muted_ = muted;
    apply_level();
    const std::string saved = engine::write_json({{"music", {{"muted", muted}}}});
    if (!services_.user_files.write(catalog_.preference_file, engine::as_bytes(saved)))
        engine::print_line("The mute of the music holds until the game is closed: it can't be saved.");
    mute_changed.emit(muted);
}

}  // namespace game
