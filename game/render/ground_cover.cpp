#include "game/render/ground_cover.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Rect;
using engine::Vec2;
using engine::Vec4f;

namespace {

constexpr int texels = GroundMask::texels;
constexpr std::uint8_t shade = 1, lighter_grass = 2, path_tone = 4;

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
        const double u = eased(x - i), v = eased(z - j);
        const float* const h = &heights_[static_cast<std::size_t>(j * side_ + i)];
        return engine::lerp(engine::lerp(h[0], h[1], u), engine::lerp(h[side_], h[side_ + 1], u), v);
    }

private:
    static double eased(double t) { return t * t * (3 - 2 * t); }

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
        cover.add_pool(lamp);
        co_await slices.rest();
    }
    co_return cover;
}

// Where pools meet the stronger counts and not the sum, so that their outlines never cross.
void GroundCover::add_pool(const PointLight& lamp) {
    std::array<std::uint8_t, std::size(lamp_rings)> pool{};
    for (std::size_t i = 0; i < pool.size(); ++i) {
        const Light light = pool_light(lamp, lamp_rings[i]);
        const Vec4f entry{float(light.r), float(light.g), float(light.b), 0};
        auto known = std::find(pools_.begin(), pools_.end(), entry);
        if (known == pools_.end()) {
            if (pools_.size() == most_pools) return;
            known = pools_.insert(known, entry);
        }
        pool[i] = static_cast<std::uint8_t>(known - pools_.begin());
    }

    const double reach = lamp.range * (std::end(lamp_rings)[-1].radius + 0.05);
    const Rect spot = Rect{lamp.position.x, lamp.position.z, 0, 0}.grown(reach).intersection(area_);
    if (spot.empty()) return;
    const int left = static_cast<int>((spot.x - area_.x) * texels), top = static_cast<int>((spot.y - area_.y) * texels);
    engine::Image part(static_cast<int>(spot.width * texels), static_cast<int>(spot.height * texels), 2);
    for (int y = 0; y < part.height; ++y)
        for (int x = 0; x < part.width; ++x) {
            std::copy_n(texture_->image().at(left + x, top + y), 2, part.at(x, y));
            const Vec2 at = area_.position() + Vec2(left + x + 0.5, top + y + 0.5) / texels;
            const double away = (at - lamp.ground()).length() / lamp.range;
            const auto ring =
                std::find_if(std::begin(lamp_rings), std::end(lamp_rings), [&](LampRing r) { return away < r.radius; });
            if (ring == std::end(lamp_rings)) continue;
            std::uint8_t& held = part.at(x, y)[1];
            const std::uint8_t mine = pool[static_cast<std::size_t>(ring - std::begin(lamp_rings))];
            if (pools_[mine][0] > pools_[held][0]) held = mine;
        }
    texture_->paint(left, top, part);
}

void GroundCover::lay_ways(const engine::Image& ways) {
    engine::Image image = texture_->image();
    if (ways.width != image.width || ways.height != image.height) return;
    for (std::size_t i = 0; i < image.pixels.size(); i += 2)
        image.pixels[i] = static_cast<std::uint8_t>(image.pixels[i] | ways.pixels[i] * path_tone);
    texture_->replace(std::move(image));
}

void GroundCover::clear_shade() {
    engine::Image image = texture_->image();
    for (std::size_t i = 0; i < image.pixels.size(); i += 2) image.pixels[i] &= static_cast<std::uint8_t>(~shade);
    texture_->replace(std::move(image));
}

void GroundCover::add_shade(Vec2 foot, const GroundMask& mask) {
    const Vec2 corner = (foot + mask.corner - area_.position()) * texels;
    const int left = static_cast<int>(std::round(corner.x)), top = static_cast<int>(std::round(corner.y));
    const int x0 = std::max(0, left), y0 = std::max(0, top);
    const int x1 = std::min(texture_->width(), left + mask.width), y1 = std::min(texture_->height(), top + mask.height);
    if (x0 >= x1 || y0 >= y1) return;
    engine::Image part(x1 - x0, y1 - y0, 2);
    for (int y = 0; y < part.height; ++y)
        for (int x = 0; x < part.width; ++x) {
            std::copy_n(texture_->image().at(x0 + x, y0 + y), 2, part.at(x, y));
            if (mask.at(x0 + x - left, y0 + y - top)) part.at(x, y)[0] |= shade;
        }
    texture_->paint(x0, y0, part);
}

}  // namespace game
