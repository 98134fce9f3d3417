/*
 * Builds a sheet that does not block the game, with a status label on top and preference controls
 * and two buttons below. The controls write through one shared `save`, which reports a refusal on
 * the sheet itself. Each update composes two lines afresh, one from the tuner and one from the
 * audio plugin, so no state of the radio is kept here.
 */
#include "extras/reserve/audio_panel.h"

#include "engine/sound/audio_plugin.h"
#include "game/settings/preference_controls.h"

namespace reserve {

using game::Preferences;
using game::RadioProgram;

// The label belongs to the sheet, so `sheet_` has to be initialised before `status_`. The
// callbacks hold `this`, so the panel must stay where it was built.
AudioPanel::AudioPanel(engine::Services& services, const game::Interface& interface, game::WorldConnection& connection,
                       Preferences& preferences, game::RadioTuner& tuner)
    : tuner_(tuner),
      sheet_(services.ui.add<game::Sheet>(interface, game::SheetForm{.title = "Audio", .width = 430, .modal = false})),
      status_(&sheet_->body().add<engine::Label>()) {
    status_->set_wrap(true);
    const auto save = [this, &preferences](const Preferences::Values& values) {
        if (const auto saved = preferences.set(values); !saved) sheet_->say(saved.error(), game::Tone::warning);
    };
    engine::Column& body = sheet_->body();
    body.add<game::PreferenceSwitch>(preferences, "Mute all audio", &Preferences::Values::muted, save);
    for (const auto& [label, value] : {std::pair("Master volume", &Preferences::Values::master_volume),
                                       {"Music / server radio", &Preferences::Values::music_volume},
                                       {"Effects volume", &Preferences::Values::effects_volume}})
        body.add<game::VolumeSlider>(preferences, label, value, save);
    body.add<engine::Button>("Retry audio", [this] { begin_anew(); });
    body.add<engine::Button>("DJ station",
                             [&services, &connection] { services.host.open_link(connection.origin() + "/dj/"); });
}

void AudioPanel::open() {
    update();
    sheet_->open();
}

void AudioPanel::update() {
    const std::string now = fmt::format("{}\n{}", status_of(tuner_), program_of(engine::device_audio_plugin()));
    // This runs each frame, so the label is touched only when its text differs.
    if (status_->text() != now) status_->set_text(now);
}

void AudioPanel::begin_anew() {
    // Without this check the button would tune in a radio that was not on.
    if (!tuner_.tuned()) return;
    tuner_.tune_out();
    tuner_.tune_in();
}

// Without a program the tuner tells loading from not connected. Otherwise the first playing deck
// with a known track counts, and only while the program is on air.
std::string AudioPanel::status_of(const game::RadioTuner& tuner) {
    const RadioProgram* program = tuner.program();
    if (!program) return tuner.tuned() ? "Loading · Server radio" : "Connect to hear map music and server radio.";
    for (const RadioProgram::Deck& deck : program->decks)
        if (const RadioProgram::Track* track = program->track(deck.track); track && deck.playing && program->on_air)
            return fmt::format("On air · {}", track->title.empty() ? "Server DJ" : track->title);
    return "Audio unavailable · Server DJ";
}

std::string AudioPanel::program_of(engine::AudioPlugin* plugin) {
    if (!plugin) return "Desktop engine: MP3 / Vorbis. Android adds AAC / Opus and LiveKit.";
    const std::set<std::string> decoded = game::formats_of(*plugin);
    // Names follow the order of this list, not of the set: "mp3" and "opus" give "OPUS / MP3".
    std::string names;
    for (const auto& [format, name] : {std::pair("opus", "OPUS"), {"aac", "AAC"}, {"mp3", "MP3"}, {"vorbis", "VORBIS"}})
        if (decoded.contains(format)) names += (names.empty() ? "" : " / ") + std::string(name);
    return fmt::format("Android codecs: {} · LiveKit listener", names);
}

}  // namespace reserve
