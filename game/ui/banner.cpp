#include "game/ui/banner.h"

namespace game {

using engine::Align;
using engine::Vec2;

namespace {
constexpr int badge_rows = 40;
constexpr double tail = 8;  // what hangs out below
}  // namespace

Banner::Banner(const Interface& interface) : interface_(interface), definition_(interface.frame.banner) {
    const DesignTheme& theme = interface.theme;
    const Palette& colors = theme.palette();
    const engine::Color shade{0.7f, 0.7f, 0.7f};
    tails_ = colors.pink * shade;
    const auto body = theme.box(colors.pink, colors.edge, true);
    body->inner = colors.pink_ink;
    body->accents.reset();
    body_ = body;
    title_ = &add<engine::Label>(definition_.title);
    title_->restyle().font = theme.fonts().title;
    subtitle_ = &add<engine::Label>(definition_.subtitle);
    subtitle_->restyle().font_size = definition_.subtitle_size;
    for (engine::Label* label : {title_, subtitle_}) {
        label->set_text_align(Align::center);
        label->restyle().outline_width = 2;  // words stand out from the pink by their rim
    }
    badge_ = &add<engine::Picture>();
    if (definition_.diamond) diamond_ = &add<Glyph>("diamond", colors.green_ink);
}

void Banner::arrange() {
    Control::arrange();
    const double width = size().x, height = size().y;
    constexpr double corner = 44;  // a slime sits in one, and a cross lies over the other
    const double title_size = std::min(definition_.title_size, std::max(22.0, std::floor((width - 2 * corner) / 10)));
    if (title_->own_look()->font_size != title_size) title_->restyle().font_size = title_size;
    const double name = title_->least_size().y, below = subtitle_->least_size().y,
                 top = std::max(4.0, std::floor((height - tail - name - below) / 2));
    give(*title_, {24, top, std::max(0.0, width - 48), name});
    give(*subtitle_, {12, top + name, std::max(0.0, width - 24), below});
    const double pixel = width < 480 ? 1 : 2;
    badge_->set_icon(interface_.icons.texture(definition_.badge, badge_rows, pixel, interface_.display.scale()));
    const Vec2 slime = badge_->least_size();
    give(*badge_, {pixel * 12, std::floor((height - tail - slime.y) / 2), slime.x, slime.y});
    if (diamond_) give(*diamond_, {width / 2 - 10, height - 12, 20, 20});
}

void Banner::draw(const engine::Painter& painter) const {
    const double width = size().x, height = size().y, y = height / 2;
    if (width < 32) return;
    engine::Painter pen = painter;
    for (const bool right : {false, true}) {  // two tails, cut like a swallow's
        std::array<Vec2, 5> tail{{{0, y - 14}, {26, y - 14}, {26, height}, {0, height}, {10, y + 28}}};
        if (right)
            for (Vec2& point : tail) point.x = width - point.x;
        pen.polygon(tail, tails_);
    }
    body_->draw(pen, {12, 0, width - 24, height - tail});
}

}  // namespace game
