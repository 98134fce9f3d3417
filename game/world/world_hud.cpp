#include "game/world/world_hud.h"

namespace game {
namespace {

constexpr engine::Vec2 menu_size{156, 46};
constexpr double edge = 24, below_map = 216;

}  // namespace

WorldHud::WorldHud(engine::Ui& ui, const Interface& interface, TurnStrip::Gesture gesture, const Uses& uses)
    : layer_(ui),
      menu_(layer_.canvas().add<GlassButton>(interface.theme, "Menu", uses.menu)),
      turn_(layer_.canvas().add<TurnStrip>(interface.theme, interface.icons, gesture, uses.turn)) {
    menu_.set_icon(interface.icons.texture("menu"));
}

void WorldHud::lay_out(const HudSpace& space) {
    layer_.lay_out(space);
    const double height = std::max(menu_size.y, space.finger);
    menu_.place({space.size.x - space.safe_area.right - edge - menu_size.x, space.safe_area.top + below_map,
                 menu_size.x, height});
    for (engine::Control* control : std::initializer_list<engine::Control*>{&menu_, &turn_})
        control->restyle().font_size = space.letters;
    turn_.place(space.turn_strip());
}

}  // namespace game
