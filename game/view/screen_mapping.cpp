#include "game/view/screen_mapping.h"

namespace game {

using engine::Vec2;

Vec2 ScreenMapping::screen_point(Vec2 ground, double height) const {
    return anchor_ + navigation_.project_world({ground.x, height, ground.y}) * art_pixel;
}

Vec2 ScreenMapping::screen_pixel(Vec2 ground, double height) const {
    return projected_point(screen_point(ground, height)) * canvas_scale();
}

double ScreenMapping::sprite_scale(Vec2 ground) const {
    return art_pixel * canvas_scale() * zoom_ * navigation_.scale_at(ground);
}

double ScreenMapping::horizon_y() const {
    return (anchor_.y - zoom_ * art_pixel * navigation_.horizon()) * canvas_scale();
}

}  // namespace game
