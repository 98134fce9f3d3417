#include "game/settings/preference_controls.h"

#include <fmt/format.h>

namespace game {

using Values = Preferences::Values;

VolumeSlider::VolumeSlider(Preferences& preferences, const std::string& label, double Values::*value,
                           SavePreferences save)
    : Column(0) {
    auto& words = add<engine::Row>(8);
    words.add<engine::Label>(label).expand({1, 0});
    auto& percent = words.add<engine::Label>();
    auto& slider = add<engine::Slider>(0, 1, 0.01, 0, [&preferences, value, save = std::move(save)](double wish) {
        Values values = preferences.values();
        values.*value = wish;
        save(values);
    });
    slider.on_release = [this] {
        if (on_release) on_release();
    };
    slider.set_accessible_name(label);
    slider_ = &slider;
    const auto show = [value, &slider, &percent](const Values& values) {
        slider.set_value(values.*value);
        percent.set_text(fmt::format("{:.0f}%", values.*value * 100));
    };
    show(preferences.values());
    following_ = preferences.changed.connect(show);
}

PreferenceSwitch::PreferenceSwitch(Preferences& preferences, std::string label, bool Values::*value,
                                   SavePreferences save)
    : CheckBox(std::move(label), preferences.values().*value,
               [&preferences, value, save = std::move(save)](bool wish) {
                   Values values = preferences.values();
                   values.*value = wish;
                   save(values);
               }),
      following_(preferences.changed.connect([this, value](const Values& values) { set_on(values.*value); })) {}

}  // namespace game
