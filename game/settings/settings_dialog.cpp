#include "game/settings/settings_dialog.h"

#include "game/settings/preference_controls.h"

namespace game {

using Values = Preferences::Values;

namespace {
constexpr const char* saved_news = "Saved on this device. Applies immediately.";
}

SettingsDialog::SettingsDialog(engine::Ui& ui, const Interface& interface, Preferences& preferences)
    : preferences_(preferences),
      sheet_(ui.add<Sheet>(interface, SheetForm{.title = "SOUND", .icon = "sound", .width = 420})) {
    const auto save = [this](const Values& values) { this->save(values); };
    for (const auto& [label, value] : {std::pair("Master", &Values::master_volume),
                                       {"Music", &Values::music_volume},
                                       {"Effects", &Values::effects_volume}}) {
        auto& volume = sheet_->body().add<VolumeSlider>(preferences, label, value, save);
        volume.set_slider_name(std::string(label) + " volume");
        volume.on_release = [this] {
            if (on_volume) on_volume();
        };
    }
    set_picture(sheet_->body().add<PreferenceSwitch>(preferences, "Mute all sound", &Values::muted, save), "sound");
    sheet_->body().add<PreferenceSwitch>(preferences, "Reduce venue motion", &Values::reduced_motion, save);
    sheet_->add_button("Defaults", [this] { this->save({}); }).set_accessible_name("Restore defaults");
}

void SettingsDialog::open() {
    sheet_->say(saved_news, Tone::quiet);
    sheet_->open();
}

void SettingsDialog::save(const Values& values) {
    const auto saved = preferences_.set(values);
    saved ? sheet_->say(saved_news, Tone::quiet) : sheet_->say(saved.error(), Tone::warning);
}

}  // namespace game
