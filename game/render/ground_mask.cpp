#include "game/render/ground_mask.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace game {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr double art_pixels = 48, depth_steps = 6144;       // a metre
constexpr double lean = 0.5, upright = 0.8660254037844386;  // sine and cosine of the pitch of all baked art

// Only the side that faces the camera is known; what throws a shadow is taken to be this thick, in metres.
constexpr double thickness = 0.15;

// How far over the ground the light carries the shade of a point, in metres; false: it doesn't.
bool carry(Vec3 point, const ThrownLight& light, Vec2& out) {
    const Vec3 ray = light.lamp ? point - *light.lamp : light.direction;
    if (ray.y > -0.05) return false;  // above the lamp
    const double along = point.y / -ray.y;
    out = {ray.x * along, ray.z * along};
    return out.x * out.x + out.y * out.y <= light.extent * light.extent;
}

// Closes the gaps between spots and drops lone ones.
GroundMask cleaned(const GroundMask& mask, double coverage) {
    GroundMask out = mask;
    for (int y = 0; y < mask.height; ++y)
        for (int x = 0; x < mask.width; ++x) {
            int near = 0;
            for (int j = std::max(0, y - 1); j <= std::min(mask.height - 1, y + 1); ++j)
                for (int i = std::max(0, x - 1); i <= std::min(mask.width - 1, x + 1); ++i) near += mask.at(i, j);
            out.dark[static_cast<std::size_t>(y * mask.width + x)] = near >= 9 * coverage;
        }
    return out;
}

}  // namespace

GroundMask throw_shadow(const SpriteDepth& sprite, const ThrownLight& light, double lift) {
    static thread_local std::vector<Vec2> spots;  // reused: this runs whenever a figure changes its picture
    spots.clear();
    const double none = std::numeric_limits<double>::max();
    Vec2 low{none, none}, high{-none, -none};
    for (int y = 0; y < sprite.height; ++y)
        for (int x = 0; x < sprite.width; ++x) {
            const std::uint16_t depth = sprite.first[y * sprite.stride + x];
            if (depth == 0 || depth == std::numeric_limits<std::uint16_t>::max()) continue;
            const double right = (x + 0.5 - sprite.pivot.x) / art_pixels, up = (sprite.pivot.y - y - 0.5) / art_pixels;
            const double near = sprite.pivot_depth - depth / depth_steps;
            const Vec3 point{right, up * upright + near * lean + lift, near * upright - up * lean};
            Vec2 way;
            if (point.y < 0 || !carry(point, light, way)) continue;
            const Vec2 spot{point.x + way.x, point.z + way.y};
            low = {std::min(low.x, spot.x), std::min(low.y, spot.y - thickness)};
            high = {std::max(high.x, spot.x), std::max(high.y, spot.y)};
            spots.push_back(spot);
        }
    if (spots.empty()) return {};

    constexpr double texels = GroundMask::texels;
    const double left = std::floor(low.x * texels) - 1, top = std::floor(low.y * texels) - 1;
    GroundMask mask{Vec2{left, top} / texels,
                    static_cast<int>(std::floor(high.x * texels) - left) + 2,
                    static_cast<int>(std::floor(high.y * texels) - top) + 2,
                    {}};
    mask.dark.resize(static_cast<std::size_t>(mask.width) * static_cast<std::size_t>(mask.height));
    constexpr int thick = static_cast<int>(thickness * texels + 0.5);
    for (const Vec2 spot : spots) {
        const int x = static_cast<int>(spot.x * texels - left), y = static_cast<int>(spot.y * texels - top);
        for (int behind = 0; behind <= std::min(thick, y); ++behind)
            mask.dark[static_cast<std::size_t>((y - behind) * mask.width + x)] = 1;
    }
    return cleaned(mask, light.coverage);
}

}  // namespace game
