/*
 * Draws a button in two layers, first its glass and then its words and key, which a derived class
 * can also call one by one to put something of its own between or around them. The key's label
 * comes from the theme, and its width feeds both the measuring of the button and the drawing, so
 * the two agree.
 */
#include "game/ui/glass_button.h"

namespace game {
namespace {

constexpr double key_height = 20, around_key = 10;

}  // namespace

GlassButton::GlassButton(const DesignTheme& theme, std::string text, std::function<void()> press)
    : Button(std::move(text), std::move(press)), theme_(theme) {
    set_focusable(false);
    // The empty style paints nothing but keeps margins of 4, which `draw_face` reads back through
    // `ground()`.
    engine::Look& own = restyle();  // the ground is ours, the common rules leave it alone
    own.normal = own.hover = own.pressed = own.disabled =
        std::make_shared<engine::EmptyStyle>(engine::Insets{4, 4, 4, 4});
    own.least_width = own.least_height = 0;  // and its size is that of its place
}

void GlassButton::draw(const engine::Painter& painter) const {
    draw_glass(painter, {0, 0, size().x, size().y});
    draw_face(painter);
}

void GlassButton::set_key(std::string_view name) {
    std::string label = theme_.key_label(name);
    // An unchanged label costs no new layout, so this may be called again whenever the display
    // changes.
    if (label == key_) return;
    key_ = std::move(label);
    remeasure();
}

engine::Lettering GlassButton::key_letters() const {
    return {.font = theme_.fonts().small, .size = 14, .scale = global_scale()};
}

// Rounded up to an even number, with 4 on either side: letters 15 wide give 2 * 8 + 8 = 24, and
// letters 9 wide give 18, raised to 20.
double GlassButton::key_width() const { return std::max(key_height, 2 * std::ceil(key_letters().width(key_) / 2) + 8); }

double GlassButton::mark_width() const { return key_.empty() ? 0 : key_width() + 2 * around_key; }

void GlassButton::draw_face(const engine::Painter& painter) const {
    Button::draw(painter);
    if (key_.empty()) return;
    const Palette& colors = theme_.palette();
    const engine::Lettering letters = key_letters();
    const double width = key_width(), x = size().x - ground().margins.right - around_key - width,
                 y = std::round((size().y - key_height) / 2);
    engine::Painter pen = enabled() ? painter : painter.faded(0.5f);
    pen.rect({x, y, width, key_height}, colors.muted);
    // The inner face leaves 2 at the top and sides but 4 at the bottom, so the cap looks raised.
    pen.rect({x + 2, y + 2, width - 4, key_height - 6}, colors.edge);
    letters.draw(pen, key_, {x + std::round((width - letters.width(key_)) / 2), y + 3}, colors.ink);
}

void GlassButton::draw_glass(const engine::Painter& painter, const engine::Rect& area) const {
    const Palette& colors = theme_.palette();
    // Being held or switched on wins over hovering. The frame is a copy, so the stroke set below
    // changes this drawing alone.
    PixelFrame glass = theme_.glass(held() || on() ? colors.pressed : hovered() ? colors.hover : colors.paper);
    if (on()) glass.stroke = colors.green_ink;
    glass.draw(painter, area);
}

}  // namespace game
