#pragma once
// Asks for one setting out of a few. What the player picks holds at once, while the dialog is still open.
#include "engine/ui/list.h"
#include "game/ui/sheet.h"

namespace game {

class ChoiceDialog {
public:
    struct Content {
        std::string title, icon, question;
        std::vector<std::string> choices;
        std::string note, closer = "OK";
        Purpose closer_for = Purpose::confirm;
    };
    ChoiceDialog(engine::Ui& ui, const Interface& interface, Content content, std::function<void(int choice)> on_pick);
    void open(int selected);  // -1: none

private:
    engine::Owned<Sheet> sheet_;
    engine::DropDown* choices_;
};

}  // namespace game
