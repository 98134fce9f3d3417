#include "game/view/screen_mapping.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Vec2;

Vec2 ScreenMapping::screen_point(Vec2 ground, double height) const {
    return anchor_ + navigation_.project_world({ground.x, height, ground.y}) * art_pixel;
}

Vec2 ScreenMapping::screen_pixel(Vec2 ground, double height) const {
    return projected_point(screen_point(ground, height)) * canvas_scale();
}

double ScreenMapping::sprite_scale(Vec2 ground) const {
    return art_pixel * canvas_scale() * zoom_ * navigation_.picture_scale(ground);
}

double ScreenMapping::horizon_y() const {
    return (anchor_.y - zoom_ * art_pixel * navigation_.horizon()) * canvas_scale();
}

Vec2 ScreenMapping::ground_at(Vec2 pixel) const {
    return navigation_.ground_inverse((pixel / canvas_scale() - anchor_) / (zoom_ * art_pixel));
}

Vec2 ScreenMapping::ground_corner() const {
    const double angle = navigation_.view_angle(), sine = std::sin(angle), cosine = std::cos(angle),
                 pixel = ground_pixel(), horizon = std::clamp(horizon_y(), 0.0, viewport_.height);
    const Vec2 focus = navigation_.focus;
    const BakeView& bake = navigation_.camera().bake;
    const Vec2 walked{cosine * focus.x - sine * focus.y, (sine * focus.x + cosine * focus.y) * std::sin(bake.pitch)};
    const Vec2 tiles = anchor_ * canvas_scale() - walked * (bake.pixels_per_meter * pixel);
    return {engine::positive_modulo(tiles.x, pixel) - pixel,
            horizon + engine::positive_modulo(tiles.y - horizon, pixel) - pixel};
}

}  // namespace game
