#include "game/racing/chase_camera.h"

namespace game {

using engine::Vec2;

ChaseCamera ChaseCamera::read(const engine::JsonReader& json) {
    return {.focal = json["focalPixels"].number(),
            .height = json["heightMeters"].number(),
            .horizon = json["horizonPixels"].number(),
            .near = json["nearMeters"].number(),
            .far = json["farMeters"].number(),
            .behind = json["followMeters"].number()};
}

void ChaseCamera::follow(Vec2 place, double heading) {
    yaw = heading;
    at = place - Vec2{std::sin(yaw), std::cos(yaw)} * behind;
}

ChaseCamera::Seen ChaseCamera::seen(Vec2 place) const {
    const Vec2 to = place - at, ahead{std::sin(yaw), std::cos(yaw)};
    return {dot(to, {ahead.y, -ahead.x}), dot(to, ahead)};
}

Vec2 ChaseCamera::project(Seen seen, double up) const {
    return {middle + seen.aside * focal / seen.depth, horizon + (height - up) * focal / seen.depth};
}

void ChasePen::fill(std::span<const Corner> shape, engine::Color color) {
    constexpr std::size_t most = 24;
    std::array<Vec2, most * 2> drawn;
    std::size_t count = 0;
    const auto add = [&](const Corner& c) { drawn[count++] = camera.project({c.aside, c.depth}, c.up); };
    for (std::size_t i = 0; i < std::min(shape.size(), most); ++i) {
        const Corner &a = shape[i], &b = shape[(i + 1) % shape.size()];
        if (a.depth >= camera.near) add(a);
        if ((a.depth >= camera.near) == (b.depth >= camera.near)) continue;
        const double part = (camera.near - a.depth) / (b.depth - a.depth);
        add({engine::lerp(a.aside, b.aside, part), camera.near, engine::lerp(a.up, b.up, part)});
    }
    if (count >= 3) pen.polygon(std::span(drawn.data(), count), color);
}

void ChasePen::board(const engine::TextureRef& texture, const engine::Rect& source, Vec2 a, Vec2 b, double low,
                     double top) {
    ChaseCamera::Seen from = camera.seen(a), to = camera.seen(b);
    if (std::max(from.depth, to.depth) <= camera.near) return;
    double left = source.x, right = source.right();
    const auto cut = [&](ChaseCamera::Seen& end, const ChaseCamera::Seen& other, double& edge, double far_edge) {
        if (end.depth >= camera.near) return;
        const double part = (camera.near - end.depth) / (other.depth - end.depth);
        end = {engine::lerp(end.aside, other.aside, part), camera.near};
        edge = engine::lerp(edge, far_edge, part);
    };
    cut(from, to, left, right);
    cut(to, from, right, left);
    const auto vertex = [&](const ChaseCamera::Seen& seen, double up, double u, double v) {
        const Vec2 at = camera.project(seen, up);
        return engine::Vertex{float(at.x), float(at.y),      float(u / texture->width()), float(v / texture->height()),
                              0xffffffff,  float(seen.depth)};
    };
    pen.polygon(texture, std::array{vertex(from, top, left, source.y), vertex(to, top, right, source.y),
                                    vertex(to, low, right, source.bottom()), vertex(from, low, left, source.bottom())});
}

}  // namespace game
