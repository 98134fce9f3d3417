#include "game/settings/settings_dialog.h"

#include <fmt/format.h>

#include "engine/ui/ui.h"

namespace game {

SettingsDialog::SettingsDialog(engine::Ui& ui, const Interface& interface, Preferences& preferences)
    : preferences_(preferences),
      sheet_(ui.add<Sheet>(interface, SheetForm{.title = "Settings", .icon = "settings", .width = 420})) {
    add_volume("Master volume", &Values::master_volume);
    add_volume("Music volume", &Values::music_volume);
    add_volume("Effects volume", &Values::effects_volume);
    add_switch("Mute all sound", &Values::muted);
    add_switch("Reduce venue motion", &Values::reduced_motion);
    sheet_->add_button("Defaults", [this] { save({}); }).set_accessible_name("Restore defaults");
}

void SettingsDialog::add_volume(std::string label, double Values::*value) {
    auto& words = sheet_->body().add<engine::Row>(8);
    words.add<engine::Label>(label).expand({1, 0});
    auto& percent = words.add<engine::Label>();
    auto& slider = sheet_->body().add<engine::Slider>(0, 1, 0.01, 0, [this, value](double wish) {
        Values values = preferences_.values();
        values.*value = wish;
        save(values);
    });
    slider.on_release = [this] {
        if (on_volume) on_volume();
    };
    slider.set_accessible_name(std::move(label));
    volumes_.push_back({value, &slider, &percent});
}

void SettingsDialog::add_switch(std::string label, bool Values::*value) {
    auto& box = sheet_->body().add<engine::CheckBox>(std::move(label), false, [this, value](bool wish) {
        Values values = preferences_.values();
        values.*value = wish;
        save(values);
    });
    switches_.push_back({value, &box});
}

void SettingsDialog::open() {
    sheet_->say("Saved on this device. Applies immediately.", Tone::quiet);
    refresh();
    sheet_->open();
}

void SettingsDialog::save(const Values& values) {
    if (const auto saved = preferences_.set(values); !saved) sheet_->say(saved.error(), Tone::warning);
    refresh();
}

void SettingsDialog::refresh() {
    const Values& values = preferences_.values();
    for (const Volume& volume : volumes_) {
        volume.slider->set_value(values.*volume.value);
        volume.percent->set_text(fmt::format("{:.0f}%", values.*volume.value * 100));
    }
    for (const Switch& each : switches_) each.box->set_on(values.*each.value);
}

}  // namespace game
