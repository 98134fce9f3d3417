#include "game/effects/aim_marker.h"

#include <cmath>

#include "game/view/draw_order.h"

namespace game {

using engine::Rect;
using engine::Vec2;

void draw_aim_marker(const engine::Painter& painter, const AimModel::Policy::Marker& marker, const Rect& body,
                     const Moment& now) {
    constexpr double beside = 4;  // the body, logical pixels
    if (body.empty()) return;
    // In the pixels of the figures: on an upright phone these are smaller than those of its height.
    const double pixel = std::max(1.0, std::round(now.screen.sprite_scale(now.self))),
                 scale = pixel / ScreenMapping::art_pixel;
    const auto half = [&](double length) {
        return pixel * std::round(std::max(marker.half_size * scale, length / 2 + beside * scale) / pixel);
    };
    const Vec2 middle{pixel * std::round(body.center().x / pixel), pixel * std::round(body.center().y / pixel)},
        corner{half(body.width), half(body.height)};
    const double arm = std::max(marker.corner * scale, pixel * std::round(std::min(corner.x, corner.y) / 4 / pixel));
    engine::Painter pen = painter.at(order::aim);
    for (const bool inner : {false, true})
        for (const int x : {-1, 1})
            for (const int y : {-1, 1}) {
                const double wide = inner ? pixel : 3 * pixel, rest = wide - pixel;  // a line in the middle of its rim
                const auto bar = [&](double across, double down) {
                    const Vec2 at = middle + Vec2(x * corner.x, y * corner.y);
                    pen.rect({at.x - (x > 0 ? across : 0) - rest / 2, at.y - (y > 0 ? down : 0) - rest / 2,
                              across + wide, down + wide},
                             inner ? marker.target : marker.outline);
                };
                bar(arm, 0);
                bar(0, arm);
            }
}

}  // namespace game
