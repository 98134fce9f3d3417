#pragma once
// Controls for one of the player's preferences each. They save by `save`, and follow whatever else changes it.
#include "engine/ui/slider.h"
#include "engine/ui/ui.h"
#include "game/settings/preferences.h"

namespace game {

using SavePreferences = std::function<void(const Preferences::Values& values)>;

class VolumeSlider final : public engine::Column {
public:
    VolumeSlider(Preferences& preferences, const std::string& label, double Preferences::Values::*value,
                 SavePreferences save);
    // The slider by itself; else it is called like its label.
    void set_slider_name(std::string name) { slider_->set_accessible_name(std::move(name)); }
    std::function<void()> on_release;  // after a drag

private:
    engine::Slider* slider_;
    engine::Connection following_;
};

class PreferenceSwitch final : public engine::CheckBox {
public:
    PreferenceSwitch(Preferences& preferences, std::string label, bool Preferences::Values::*value,
                     SavePreferences save);

private:
    engine::Connection following_;
};

}  // namespace game
