/*
 * Draws an icon in the middle of its control, and a separator as a filled rectangle.
 */
#include "engine/ui/picture.h"

namespace engine {

void Picture::set_icon(std::optional<Icon> icon) {
    // Another size, or an icon where there was none, changes the measured size.
    const bool same_size = icon && icon_ && icon->size == icon_->size;
    icon_ = std::move(icon);
    same_size ? redraw() : remeasure();
}

void Picture::draw(const Painter& painter) const {
    if (!icon_) return;
    const Vec2 free = (size() - icon_->size) / 2;
    icon_->draw(painter, {std::floor(free.x), std::floor(free.y)});
}

void Separator::draw(const Painter& painter) const { look(&Look::fill).draw(painter, {0, 0, size().x, size().y}); }

}  // namespace engine
