#pragma once
// For what is drawn about a figure in the world: logical pixels around its feet, as large as the figure there.
#include <cmath>

#include "engine/canvas/painter.h"
#include "game/view/moment.h"

namespace game {

// `order`: before the figure above 0, behind it below.
inline engine::Painter at_feet(const engine::Painter& painter, const Moment& now, engine::Vec3 place, int order) {
    const engine::Vec2 ground = now.place.local(place), pixel = now.pixel(place);
    return painter.at(now.person_order(place) + order)
        .moved({std::round(pixel.x), std::round(pixel.y)})
        .transformed(engine::Transform::scaling(now.screen.sprite_scale(ground) / ScreenMapping::art_pixel));
}

// The nearest length there that is whole in pixels of the art.
inline double on_art(double length) { return ScreenMapping::art_pixel * std::round(length / ScreenMapping::art_pixel); }

}  // namespace game
