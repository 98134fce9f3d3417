#pragma once
// Where the player gives the actions other keys: from a list, or by pressing the key after "Listen". Each change is
// saved at once.
#include "engine/ui/list.h"
#include "game/controls/key_bindings.h"
#include "game/ui/sheet.h"

namespace game {

class ControlsDialog {
public:
    // `open_skills` is empty where nobody has any.
    ControlsDialog(engine::Ui& ui, const Interface& interface, KeyBindings& keys, std::function<void()> open_skills);
    void open();

private:
    class Listen;
    struct Row {
        Action action;
        engine::DropDown* choices;
        Listen* listen;
    };

    void add_row(engine::Control& grid, const KeyBindings::Definition::Entry& entry);
    bool hears_keys() const;
    void refresh();
    void listen_for(Action action);
    void take(engine::Key key);
    void assign(Action action, engine::Key key);

    const Interface& interface_;
    KeyBindings& keys_;
    engine::Owned<Sheet> sheet_;
    std::vector<Row> rows_;
    Action listening_ = Action::nothing;
};

}  // namespace game
