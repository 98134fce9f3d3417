#include "game/sound/music_player.h"

#include <fmt/format.h>

#include "engine/base/output.h"
#include "game/sound/cue_file.h"

namespace game {
namespace {

constexpr char own_bus[] = "StartMusic";
constexpr double faint_db = -60;  // where fades begin

}  // namespace

engine::Result<MusicCatalog> MusicCatalog::load(const engine::Package& package) {
    constexpr char file[] = "ports/music-store-v1/catalog-v1.json";
    return engine::read_document(package, file, [](const engine::JsonReader& json) {
        MusicCatalog catalog{.preference_file = json["preferencePath"].text(),
                             .fade_in = json["fadeInSeconds"].number(),
                             .fade_out = json["fadeOutSeconds"].number()};
        for (const engine::JsonReader& context : json["contexts"].members()) {
            const engine::JsonReader track = json["tracks"][context["track"].text()];
            catalog.contexts[context.key()] = {
                .path = track["local"].text(),
                .sha256 = track["sha256"].text(),
                .gain_db = context["gainDb"].number(),
                .loops = !context.has("loop") || context["loop"].boolean(),
                .loop_from = context.has("loopOffsetSeconds") ? context["loopOffsetSeconds"].number() : 0};
        }
        return catalog;
    });
}

MusicPlayer::MusicPlayer(engine::Services& services, Preferences& preferences)
    : mute(services.user_files, "music"),
      services_(services),
      preferences_(preferences),
      bus_(services.sound.bus(bus)),
      own_bus_(services.sound.bus(own_bus)) {
    own_bus_.send_to(bus_);
    for (auto& voice : voices_) voice = std::make_unique<engine::Voice>(services.sound, own_bus);
    following_.push_back(preferences.changed.connect([this](const auto&) { apply_level(); }));
    following_.push_back(mute.changed.connect([this](bool) { apply_level(); }));
    if (auto catalog = MusicCatalog::load(services.package))
        catalog_ = *std::move(catalog);
    else
        engine::print_line(fmt::format("There is no music: {}", catalog.error()));
    mute.load(catalog_.preference_file);
    apply_level();
}

void MusicPlayer::apply_level() {
    const Preferences::Values& values = preferences_.values();
    bus_.set_volume(engine::to_db(values.master_volume * values.music_volume));
    bus_.set_muted(values.muted);
    own_bus_.set_muted(mute.on());
}

void MusicPlayer::set_context(std::string_view name) {
    const auto found = catalog_.contexts.find(name);
    const MusicCatalog::Context context = found == catalog_.contexts.end() ? MusicCatalog::Context() : found->second;
    if (context.path == piece_) return;
    if (!context.path.empty() && services_.host.page() && !services_.package.has(context.path))
        return;  // a browser gets it later
    piece_ = context.path;
    voices_[voice_]->stop(catalog_.fade_out);
    if (piece_.empty()) return;
    const auto clip = load_cue_file(services_.package, piece_, context.sha256);
    if (!clip) return engine::print_line(fmt::format("No music: {}", clip.error()));

    voice_ = 1 - voice_;
    engine::Voice& voice = *voices_[voice_];
    voice.set_volume(faint_db);
    voice.play(*clip, {.loop = context.loops, .loop_from = context.loop_from});
    voice.set_volume(context.gain_db, catalog_.fade_in);
}

}  // namespace game
