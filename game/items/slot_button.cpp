#include "game/items/slot_button.h"

namespace game {

SlotButton::SlotButton(const Interface& interface, std::string slot, std::string label, std::function<void()> press)
    : Button({}, std::move(press)),
      id(std::move(slot)),
      theme_(interface.theme),
      label_(std::move(label)),
      picture_(interface.icon(id == "mount" ? "mount_saddle" : id)),
      words_{theme_.fonts().small, theme_.small_font()} {
    set_mark("generated_icon", "none");
    set_accessible_name(label_);
}

void SlotButton::show(std::string name, engine::Color color, std::string tooltip) {
    name_ = std::move(name);
    color_ = color;
    set_tooltip(std::move(tooltip));
    redraw();
}

double SlotButton::measure_width() const { return theme_.points(theme_.mobile() ? 104 : 140); }
double SlotButton::measure_height(double) const { return theme_.points(48); }

void SlotButton::draw(const engine::Painter& painter) const {
    const bool worn = !name_.empty();
    const Palette& colors = theme_.palette();
    engine::Painter pen = painter.faded(enabled() ? 1.0f : 0.5f);
    theme_.box(hovered() || held() ? colors.hover : colors.paper, worn ? color_ : colors.disabled)
        ->draw(pen, {0, 0, size().x, size().y});
    double x = 8;
    if (picture_) {
        const engine::Vec2 own = picture_->size;
        pen.faded(worn ? 1.0f : 0.4f)
            .region(picture_->texture, picture_->source, {x, std::round((size().y - own.y) / 2), own.x, own.y});
        x += own.x + 6;
    }
    const double line = words_.line_height(), room = size().x - x - 6, top = size().y / 2 - line;
    words_.draw(pen, words_.shorten(label_, room), {x, top}, colors.muted);
    std::string_view name = worn ? std::string_view(name_) : "Empty";
    if (words_.width(name) > room) name = name.substr(name.rfind(' ') + 1);  // its last word says what it is
    words_.draw(pen, words_.shorten(name, room), {x, top + line}, worn ? color_ : colors.disabled_text);
}

}  // namespace game
