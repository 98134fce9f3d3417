#include "game/ui/banner.h"

namespace game {

using engine::Align;
using engine::Vec2;

Banner::Banner(const DesignTheme& theme, const FrameDefinition& definition) : definition_(definition.banner) {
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
    badge_ = &add<Glyph>(definition_.badge, colors.green_ink);
    if (definition_.diamond) diamond_ = &add<Glyph>("diamond", colors.green_ink);
}

void Banner::arrange() {
    Control::arrange();
    const double width = size().x, height = size().y;
    const bool compact = height < 90;
    const double title_size = std::min(definition_.title_size, std::max(22.0, std::floor((width - 48) / 10)));
    if (title_->own_look()->font_size != title_size) title_->restyle().font_size = title_size;
    give(*title_, {24, compact ? 6.0 : 18.0, std::max(0.0, width - 48), compact ? 36.0 : 48.0});
    give(*subtitle_, {12, compact ? 40.0 : 66.0, std::max(0.0, width - 24), 24});
    const bool narrow = width < 480;  // then it sits beside the lower line
    give(*badge_, narrow ? engine::Rect{26, 64, 40, 24} : engine::Rect{32, std::floor((height - 52) / 2), 60, 44});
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
    body_->draw(pen, {12, 0, width - 24, height - 8});
}

}  // namespace game
