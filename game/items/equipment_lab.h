#pragma once
// Tries armour, weapons and ways to get about on the own figure: in the training room, and for game masters everywhere.
// What the player owns stays as it is.
#include "engine/ui/list.h"
#include "game/avatar/loadout.h"
#include "game/net/world_connection.h"
#include "game/ui/sheet.h"
#include "game/ui/state_line.h"

namespace game {

class EquipmentLab {
public:
    // `wear` changes the figure, or tells why not.
    using Wear = std::function<engine::Result<void>(const Loadout&)>;
    // `connection` is null without an account.
    EquipmentLab(engine::Ui& ui, const Interface& interface, const LoadoutResolver& resolver,
                 WorldConnection* connection, Wear wear, bool master = false);

    void open(const Loadout& worn);  // as the figure is
    void close() { sheet_->hide(); }
    bool is_open() const { return sheet_->visible(); }
    const Sheet& panel() const { return *sheet_; }

private:
    void sync();
    void choose();
    engine::Task<> wear_saved();
    bool change(const Loadout& loadout);

    const LoadoutResolver& resolver_;
    WorldConnection* const connection_;
    const Wear wear_;
    Loadout worn_;
    engine::Owned<Sheet> sheet_;
    engine::DropDown *armor_, *weapon_, *movement_;
    StateLine* line_;
    engine::Epoch changed_, asked_;  // move on with each change, and each question
    engine::Tasks tasks_;
};

}  // namespace game
