#include "game/ui/glass_button.h"

namespace game {

GlassButton::GlassButton(const DesignTheme& theme, std::string text, std::function<void()> press)
    : Button(std::move(text), std::move(press)), theme_(theme) {
    set_focusable(false);
    engine::Look& own = restyle();  // the ground is ours, the common rules leave it alone
    own.normal = own.hover = own.pressed = own.disabled =
        std::make_shared<engine::EmptyStyle>(engine::Insets{4, 4, 4, 4});
    own.least_width = own.least_height = 0;  // and its size is that of its place
}

void GlassButton::draw(const engine::Painter& painter) const {
    draw_glass(painter, {0, 0, size().x, size().y});
    Button::draw(painter);
}

void GlassButton::draw_glass(const engine::Painter& painter, const engine::Rect& area) const {
    const Palette& colors = theme_.palette();
    PixelFrame glass = theme_.glass(held() || on() ? colors.pressed : hovered() ? colors.hover : colors.paper);
    if (on()) glass.stroke = colors.green_ink;
    glass.draw(painter, area);
}

}  // namespace game
