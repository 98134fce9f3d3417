#pragma once
// The player's preferences: how loud things are, and how much moves. Every change is saved at once.
#include "engine/ui/slider.h"
#include "game/settings/preferences.h"
#include "game/ui/sheet.h"

namespace game {

class SettingsDialog {
public:
    SettingsDialog(engine::Ui& ui, const Interface& interface, Preferences& preferences);
    void open();
    std::function<void()> on_volume;  // one was let go: let it be heard

private:
    using Values = Preferences::Values;
    struct Volume {
        double Values::*value;
        engine::Slider* slider;
        engine::Label* percent;
    };
    struct Switch {
        bool Values::*value;
        engine::CheckBox* box;
    };
    void add_volume(std::string label, double Values::*value);
    void add_switch(std::string label, bool Values::*value);
    void save(const Values& values);
    void refresh();

    Preferences& preferences_;
    engine::Owned<Sheet> sheet_;
    std::vector<Volume> volumes_;
    std::vector<Switch> switches_;
};

}  // namespace game
