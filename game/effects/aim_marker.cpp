#include "game/effects/aim_marker.h"

#include <cmath>

namespace game {

using engine::Vec2;
using engine::Vec3;

void draw_aim_marker(const engine::Painter& painter, const AimModel::Policy::Marker& marker, Vec3 target,
                     const Moment& now) {
    constexpr int order = 3900;
    constexpr double middle = 0.35, rim = 6, line = 2;  // metres above the feet, of a slime; logical pixels
    if (now.view().depth(now.place.local(target)) <= now.view().camera().near) return;
    const double scale = now.screen.canvas_scale(), step = marker.step * scale, half = marker.half_size * scale,
                 arm = marker.corner * scale;
    Vec2 center = now.pixel(target + Vec3(0, middle, 0));
    if (step > 0) center = Vec2(std::floor(center.x / step + 0.5), std::floor(center.y / step + 0.5)) * step;
    if (!now.screen.viewport().grown(-half).contains(center)) return;  // whole or not at all
    engine::Painter pen = painter.at(order);
    for (const double x : {-1.0, 1.0})
        for (const double y : {-1.0, 1.0}) {
            const Vec2 corner = center + Vec2(x, y) * half;
            const Vec2 bracket[] = {corner - Vec2(x * arm, 0), corner, corner - Vec2(0, y * arm)};
            pen.polyline(bracket, marker.outline, rim * scale);
            pen.polyline(bracket, marker.target, line * scale);
        }
}

}  // namespace game
