#include "game/world/world_hud.h"

namespace game {

WorldHud::WorldHud(engine::Ui& ui, const Interface& interface, TurnStrip::Gesture gesture, const Uses& uses)
    : layer_(ui, HudLayer::WhileEditing::shown),
      menu_(layer_.canvas().add<GlassButton>(interface.theme, "Menu", uses.menu)),
      turn_(layer_.canvas().add<TurnStrip>(interface.theme, interface.icons, gesture, uses.turn)) {
    menu_.set_icon(interface.icons.texture("menu"));
}

void WorldHud::lay_out(const HudSpace& space) {
    layer_.lay_out(space);
    menu_.place(space.menu_button());
    for (engine::Control* control : std::initializer_list<engine::Control*>{&menu_, &turn_})
        control->restyle().font_size = space.touch ? space.letters : 18;  // as all signs on the glass
    turn_.place(space.turn_strip());
    turn_.set_visible(!space.editing);
}

}  // namespace game
