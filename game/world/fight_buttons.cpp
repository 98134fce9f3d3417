#include "game/world/fight_buttons.h"

namespace game {

FightButtons::FightButtons(engine::Ui& ui, const Interface& interface, const std::function<void(Action)>& press)
    : layer_(ui) {
    static constexpr struct {
        const char *name, *icon;
        Action action;
        int column, row;
    } all[] = {{"Strike", "strike", Action::slot_0, 1, 1},
               {"Kick", "kick", Action::slot_1, 0, 1},
               {"Pulse", "pulse", Action::slot_2, 1, 0},
               {"Bankai", "bankai", Action::slot_3, 0, 0},
               {"Dash", "dash", Action::dash, 2, 0}};
    for (const auto& each : all) {
        auto& button =
            layer_.canvas().add<GlassButton>(interface.theme, "", [press, action = each.action] { press(action); });
        if (const auto icon = interface.icons.texture(each.icon, 24))
            button.set_icon(icon);
        else
            button.set_text(each.name);
        button.set_accessible_name(each.name);
        places_.push_back({button, each.column, each.row});
    }
}

void FightButtons::lay_out(const HudSpace& space) {
    layer_.lay_out(space);
    for (const Place& place : places_) place.button.place(space.cell(place.column, place.row));
}

}  // namespace game
