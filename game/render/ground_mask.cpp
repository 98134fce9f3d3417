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
constexpr int enough_neighbours = 4;                        // of the nine around a texel

// Only the side that faces the camera is known; what throws a shadow is taken to be this thick, in metres.
constexpr double thickness[] = {0, 0.05, 0.1, 0.15};

std::optional<Vec2> landing(Vec3 point, const ThrownLight& light) {
    Vec3 ray = light.direction;
    if (light.lamp) {
        ray = point - *light.lamp;
        if (ray.y > -0.05) return std::nullopt;  // above the lamp
    }
    const double along = point.y / -ray.y;
    const Vec2 thrown = Vec2{ray.x, ray.z} * along;
    if (thrown.length() > light.extent) return std::nullopt;
    return Vec2{point.x, point.z} + thrown;
}

// Closes the gaps between spots and drops lone ones.
GroundMask cleaned(const GroundMask& mask) {
    GroundMask out = mask;
    for (int y = 0; y < mask.height; ++y)
        for (int x = 0; x < mask.width; ++x) {
            int near = 0;
            for (int j = std::max(0, y - 1); j <= std::min(mask.height - 1, y + 1); ++j)
                for (int i = std::max(0, x - 1); i <= std::min(mask.width - 1, x + 1); ++i) near += mask.at(i, j);
            out.dark[static_cast<std::size_t>(y * mask.width + x)] = near >= enough_neighbours;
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
            for (const double behind : thickness) {
                const Vec3 point{right, up * upright + near * lean + lift, near * upright - up * lean - behind};
                if (point.y < 0) break;
                const auto spot = landing(point, light);
                if (!spot) continue;
                low = {std::min(low.x, spot->x), std::min(low.y, spot->y)};
                high = {std::max(high.x, spot->x), std::max(high.y, spot->y)};
                spots.push_back(*spot);
            }
        }
    if (spots.empty()) return {};

    constexpr double texels = GroundMask::texels;
    const double left = std::floor(low.x * texels) - 1, top = std::floor(low.y * texels) - 1;
    GroundMask mask{Vec2{left, top} / texels,
                    static_cast<int>(std::floor(high.x * texels) - left) + 2,
                    static_cast<int>(std::floor(high.y * texels) - top) + 2,
                    {}};
    mask.dark.resize(static_cast<std::size_t>(mask.width) * static_cast<std::size_t>(mask.height));
    for (const Vec2 spot : spots)
        mask.dark[static_cast<std::size_t>((static_cast<int>(spot.y * texels - top)) * mask.width +
                                           static_cast<int>(spot.x * texels - left))] = 1;
    return cleaned(mask);
}

}  // namespace game
