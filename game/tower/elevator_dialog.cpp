#include "game/tower/elevator_dialog.h"

#include <cmath>

#include "engine/canvas/shipped_pictures.h"
#include "engine/ui/button.h"
#include "engine/ui/ui.h"

namespace game {

namespace {

// Twice as large as it is drawn, in whole pixels of the screen.
std::optional<engine::Icon> view_of(const Floor& floor, const engine::Package& package, double screen_scale) {
    auto view = engine::read_picture(package, "ports/exterior-facade-v1/lift-view-" + floor.id + ".png");
    if (!view) return {};
    const engine::Vec2 size(view->width, view->height);
    const double pixel = std::max(1.0, std::round(2 * screen_scale)) / screen_scale;
    return engine::Icon{std::make_shared<engine::Texture>(std::move(*view)), {0, 0, size.x, size.y}, size * pixel};
}

}  // namespace

ElevatorDialog::ElevatorDialog(const engine::Services& services, const Interface& interface,
                               const std::vector<Floor>& floors, std::function<void(const Floor&)> ride)
    : sheet_(services.ui.add<Sheet>(interface, SheetForm{.title = "TAMRIK · ELEVATOR", .width = 408})) {
    auto& rows = sheet_->body().add<engine::Column>(8);
    for (const Floor& floor : floors) {
        auto& button = rows.add<engine::Button>("", [this, &floor, ride] {
            sheet_->hide();  // first: nobody travels while a dialog is open
            ride(floor);
        });
        button.set_icon(view_of(floor, services.package, services.display.scale()));
        button.set_text_align(engine::Align::start);
        buttons_.emplace_back(&floor, &button);
    }
}

void ElevatorDialog::open(std::string_view here) {
    for (const auto& [floor, button] : buttons_) {
        const std::string name = floor->id + " · " + floor->name;
        button->set_accessible_name(name);
        button->set_text(floor->id == here ? name + " · here" : name);
        button->set_on(floor->id == here);
    }
    sheet_->open();
}

}  // namespace game
