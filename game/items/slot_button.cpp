#include "game/items/slot_button.h"

#include <fmt/format.h>

#include "engine/base/utf8.h"
#include "engine/ui/ui.h"

namespace game {

SlotButton::SlotButton(const Interface& interface, const Thumbnails& thumbnails, std::string slot, std::string label,
                       std::function<void()> press)
    : Button({}, std::move(press)),
      id(std::move(slot)),
      interface_(interface),
      thumbnails_(thumbnails),
      label_(std::move(label)) {
    set_accessible_name(label_);
}

void SlotButton::show(std::optional<Worn> worn, std::string_view told) {
    worn_ = std::move(worn);
    set_tooltip(fmt::format("{}: {}", label_, told));
    redraw();
}

double SlotButton::measure_height(double) const { return interface_.theme.points(48); }

// What is worn there, else a sign for what could be.
double SlotButton::draw_picture(const engine::Painter& painter) const {
    constexpr double edge = 8, gap = 6;
    const std::optional<engine::Icon> sign = interface_.icon(id == "mount" ? "mount_saddle" : id);
    if (!sign) return edge;
    const engine::Rect place{edge, std::round((size().y - sign->size.y) / 2), sign->size.x, sign->size.y};
    engine::Painter pen = painter;
    const double screen = global_scale() * ui()->view().physical_per_logical;
    if (!worn_ || !thumbnails_.draw(pen, worn_->kind, place, screen))
        pen.faded(worn_ ? 1.0f : 0.4f).region(sign->texture, sign->source, place);
    return place.right() + gap;
}

void SlotButton::draw(const engine::Painter& painter) const {
    const DesignTheme& theme = interface_.theme;
    const Palette& colors = theme.palette();
    const engine::Lettering letters{theme.fonts().text, theme.small_font()};
    engine::Painter pen = painter.faded(enabled() ? 1.0f : 0.5f);
    theme.box(hovered() || held() ? colors.hover : colors.paper, worn_ ? worn_->color : colors.disabled)
        ->draw(pen, {0, 0, size().x, size().y});
    const double x = draw_picture(pen), room = size().x - x - 6, high = letters.line_height(),
                 line = std::min(high, std::floor(0.38 * size().y)), top = std::round((size().y - high - line) / 2);
    letters.draw(pen, letters.shorten(label_, room), {x, top}, colors.muted);
    std::string name = worn_ ? worn_->name : "Empty";
    if (letters.width(name) > room) {  // its last word says what it is
        name.erase(0, name.rfind(' ') + 1);
        name.replace(0, 1, engine::upper_case(name.substr(0, 1)));
    }
    letters.draw(pen, letters.shorten(name, room), {x, top + line}, worn_ ? worn_->color : colors.disabled_text);
}

}  // namespace game
