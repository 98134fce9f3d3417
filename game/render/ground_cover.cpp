#include "game/render/ground_cover.h"

#include <algorithm>
#include <cmath>

#include "engine/base/blend.h"

namespace game {

using engine::Rect;
using engine::Vec2;
using engine::Vec4f;

namespace {

constexpr int texels = GroundMask::texels;
constexpr std::uint8_t lighter_grass = 2, path_tone = 8;  // between the bits of Shade

// Random hills of height 0 to 1.
class Hills {
public:
    Hills(double metres, double steps_a_metre, std::uint32_t seed)
        : steps_(steps_a_metre), side_(static_cast<int>(metres * steps_a_metre) + 3) {
        for (int i = 0; i < side_ * side_; ++i) {
            std::uint32_t h = (static_cast<std::uint32_t>(i) + seed) * 0x9E3779B1u;
            h = (h ^ h >> 15) * 0x2C1B3C6Du;
            h = (h ^ h >> 12) * 0x297A2D39u;
            heights_.push_back(static_cast<float>(h >> 8) / 16777216.0f);
        }
    }
    double at(double x, double z) const {
        x *= steps_, z *= steps_;
        const int i = static_cast<int>(x), j = static_cast<int>(z);
        const double u = engine::smooth(x - i), v = engine::smooth(z - j);
        const float* const h = &heights_[static_cast<std::size_t>(j * side_ + i)];
        return engine::lerp(engine::lerp(h[0], h[1], u), engine::lerp(h[side_], h[side_ + 1], u), v);
    }

private:
    double steps_;
    int side_;
    std::vector<float> heights_;
};

}  // namespace

GroundCover::GroundCover(Rect area, engine::Image image)
    : area_(area), texture_(std::make_shared<engine::Texture>(std::move(image))) {}

engine::Task<GroundCover> GroundCover::make(Rect area, const LightingScene& scene, engine::Slices& slices) {
    engine::Image image(static_cast<int>(area.width) * texels, static_cast<int>(area.height) * texels, 2);
    const double side = std::max(area.width, area.height);
    const Hills wide(side, 0.27, 3), ragged(side, 1.9, 4);
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            const double u = (x + 0.5) / texels, v = (y + 0.5) / texels;
            if (wide.at(u, v) + 0.12 * ragged.at(u, v) > 0.61) *image.at(x, y) = lighter_grass;
        }
        if (y % 16 == 0) co_await slices.rest();
    }
    GroundCover cover(area, std::move(image));
    for (const PointLight& lamp : scene.points) {
        cover.add_light(lamp);
        co_await slices.rest();
    }
    co_return cover;
}

// Calls change(x, y, texel) for each texel of a part, by its place in the texture.
template <class Change>
void GroundCover::change(const Rect& part, const Change& change) {
    const Vec2 corner = (part.position() - area_.position()) * texels;
    const int left = std::max(0, static_cast<int>(std::floor(corner.x))),
              top = std::max(0, static_cast<int>(std::floor(corner.y))),
              right = std::min(texture_->width(), static_cast<int>(std::ceil(corner.x + part.width * texels))),
              bottom = std::min(texture_->height(), static_cast<int>(std::ceil(corner.y + part.height * texels)));
    if (left >= right || top >= bottom) return;
    engine::Image changed(right - left, bottom - top, 2);
    for (int y = top; y < bottom; ++y) {
        std::copy_n(texture_->image().at(left, y), 2 * changed.width, changed.at(0, y - top));
        for (int x = left; x < right; ++x) change(x, y, changed.at(x - left, y - top));
    }
    texture_->paint(left, top, changed);
}

// The place of a light among those that lamps add; a new one as long as there is room.
std::uint8_t GroundCover::pool(const Light& light) {
    const Vec4f entry{float(light.r), float(light.g), float(light.b), 0};
    auto known = std::find(pools_.begin(), pools_.end(), entry);
    if (known == pools_.end()) {
        if (pools_.size() == most_pools) return 0;
        known = pools_.insert(known, entry);
    }
    return static_cast<std::uint8_t>(known - pools_.begin());
}

// Where pools meet the stronger counts and not the sum, so that their outlines never cross.
void GroundCover::add_light(const PointLight& lamp) {
    std::array<std::uint8_t, std::size(lamp_rings)> rings{};
    for (std::size_t i = 0; i < rings.size(); ++i) rings[i] = pool(pool_light(lamp, lamp_rings[i]));
    change(lit_by(lamp), [&](int x, int y, std::uint8_t* texel) {
        const Vec2 at = area_.position() + Vec2(x + 0.5, y + 0.5) / texels;
        const double away = (at - lamp.ground()).length() / lamp.range;
        const auto ring =
            std::find_if(std::begin(lamp_rings), std::end(lamp_rings), [&](LampRing r) { return away < r.radius; });
        if (ring == std::end(lamp_rings)) return;
        const std::uint8_t mine = rings[static_cast<std::size_t>(ring - std::begin(lamp_rings))];
        if (pools_[mine][0] > pools_[texel[1]][0]) texel[1] = mine;
    });
}

void GroundCover::clear_light(const Rect& part) {
    change(part, [](int, int, std::uint8_t* texel) { texel[1] = 0; });
}

void GroundCover::lay_ways(const engine::PaletteImage& ways, const Rect& part) {
    if (ways.width() != texture_->width() || ways.height() != texture_->height()) return;
    change(part, [&](int x, int y, std::uint8_t* texel) {
        texel[0] = static_cast<std::uint8_t>(texel[0] % path_tone + *ways.at(x, y) * path_tone);
    });
}

void GroundCover::clear_ways(const Rect& part) {
    change(part, [](int, int, std::uint8_t* texel) { texel[0] %= path_tone; });
}

void GroundCover::clear_shade(const Rect& part, Shade shade) {
    const auto rest = static_cast<std::uint8_t>(~static_cast<std::uint8_t>(shade));
    change(part, [rest](int, int, std::uint8_t* texel) { texel[0] &= rest; });
}

void GroundCover::add_shade(Vec2 foot, const GroundMask& mask, Shade shade) {
    const Vec2 corner = (foot + mask.corner - area_.position()) * texels;
    const int left = static_cast<int>(std::round(corner.x)), top = static_cast<int>(std::round(corner.y));
    const Rect part{area_.x + left / double(texels), area_.y + top / double(texels), mask.size().x, mask.size().y};
    change(part, [&](int x, int y, std::uint8_t* texel) {
        x -= left, y -= top;
        if (x >= 0 && y >= 0 && x < mask.width && y < mask.height && mask.at(x, y))
            texel[0] |= static_cast<std::uint8_t>(shade);
    });
}

}  // namespace game
