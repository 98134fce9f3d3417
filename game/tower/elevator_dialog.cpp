#include "game/tower/elevator_dialog.h"

#include "engine/ui/button.h"
#include "engine/ui/ui.h"

namespace game {

ElevatorDialog::ElevatorDialog(engine::Ui& ui, const Interface& interface, const std::vector<Floor>& floors,
                               std::function<void(const Floor&)> ride)
    : sheet_(ui.add<Sheet>(interface, SheetForm{.title = "TAMRIK · ELEVATOR", .width = 408})) {
    auto& rows = sheet_->body().add<engine::Column>(8);
    for (const Floor& floor : floors)
        rows.add<engine::Button>(floor.id + " · " + floor.name, [this, &floor, ride] {
            sheet_->hide();  // first: nobody travels while a dialog is open
            ride(floor);
        });
}

}  // namespace game
