#pragma once
// The player's preferences: how loud things are, and how much moves. Every change is saved at once.
#include "game/settings/preferences.h"
#include "game/ui/sheet.h"

namespace game {

class SettingsDialog {
public:
    SettingsDialog(engine::Ui& ui, const Interface& interface, Preferences& preferences);
    void open();
    std::function<void()> on_volume;  // one was let go: let it be heard

private:
    void save(const Preferences::Values& values);

    Preferences& preferences_;
    engine::Owned<Sheet> sheet_;
};

}  // namespace game
