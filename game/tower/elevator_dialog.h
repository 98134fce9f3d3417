#pragma once
// The elevator asks where to: one button for each floor, with a view of it.
#include "engine/app/services.h"
#include "game/places/place.h"
#include "game/ui/sheet.h"

namespace game {

class ElevatorDialog {
public:
    ElevatorDialog(const engine::Services& services, const Interface& interface, const std::vector<Floor>& floors,
                   std::function<void(const Floor&)> ride);  // the floors have to outlive it
    void open(std::string_view here);                        // the id of the floor that one is on
    void close() { sheet_->hide(); }

private:
    engine::Owned<Sheet> sheet_;
    std::vector<std::pair<const Floor*, engine::Button*>> buttons_;
};

}  // namespace game
