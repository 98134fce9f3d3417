#include "game/items/slot_button.h"

#include <fmt/format.h>

namespace game {

SlotButton::SlotButton(const Interface& interface, std::string slot, std::string label, std::function<void()> press)
    : Button({}, std::move(press)), id(std::move(slot)), interface_(interface), label_(std::move(label)) {
    set_mark("generated_icon", "none");
    set_accessible_name(label_);
}

void SlotButton::show(std::string name, engine::Color color, std::string_view told) {
    name_ = std::move(name);
    color_ = color;
    set_tooltip(fmt::format("{}: {}", label_, told));
    redraw();
}

double SlotButton::measure_height(double) const { return interface_.theme.points(48); }

void SlotButton::draw(const engine::Painter& painter) const {
    const bool worn = !name_.empty();
    const DesignTheme& theme = interface_.theme;
    const Palette& colors = theme.palette();
    const engine::Lettering letters{theme.fonts().small, theme.small_font()};
    const std::optional<engine::Icon> picture = interface_.icon(id == "mount" ? "mount_saddle" : id);
    engine::Painter pen = painter.faded(enabled() ? 1.0f : 0.5f);
    theme.box(hovered() || held() ? colors.hover : colors.paper, worn ? color_ : colors.disabled)
        ->draw(pen, {0, 0, size().x, size().y});
    double x = 8;
    if (picture) {
        const engine::Vec2 own = picture->size;
        pen.faded(worn ? 1.0f : 0.4f)
            .region(picture->texture, picture->source, {x, std::round((size().y - own.y) / 2), own.x, own.y});
        x += own.x + 6;
    }
    const double line = letters.line_height(), room = size().x - x - 6, top = size().y / 2 - line;
    letters.draw(pen, letters.shorten(label_, room), {x, top}, colors.muted);
    std::string_view name = worn ? std::string_view(name_) : "Empty";
    if (letters.width(name) > room) name = name.substr(name.rfind(' ') + 1);  // its last word says what it is
    letters.draw(pen, letters.shorten(name, room), {x, top + line}, worn ? color_ : colors.disabled_text);
}

}  // namespace game
