#include "game/render/shadows.h"

#include <algorithm>
#include <cmath>

#include "game/render/decal.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr double forgotten_after = 0.15;  // seconds
constexpr double farthest_pixels = 1100;  // from the middle of the screen
constexpr double lamp_steps = 8;          // a metre: how finely a shadow follows its lamp
constexpr double mask_lifetime = 30;      // seconds without use
constexpr double lamp_mask_lifetime = 1;  // a stride comes again, its place below a lamp hardly
constexpr double sweep_pause = 1;         // seconds; a crowd that fights has thousands of masks
constexpr double target_scale = 0.5;

// From the world's axes into those of the camera at a quarter.
Vec2 turned(Vec2 v, int quarter) {
    switch (quarter & 3) {
        case 0:
            return v;
        case 1:
            return {-v.y, v.x};
        case 2:
            return {-v.x, -v.y};
        default:
            return {v.y, -v.x};
    }
}

Vec3 turned(Vec3 v, int quarter) {
    const Vec2 flat = turned(Vec2{v.x, v.z}, quarter);
    return {flat.x, v.y, flat.y};
}

engine::TextureRef textured(const GroundMask& mask) {
    engine::Image image(mask.width, mask.height);
    for (std::size_t i = 0; i < mask.dark.size(); ++i) image.pixels[i * 4 + 3] = mask.dark[i] ? 255 : 0;
    return std::make_shared<engine::Texture>(std::move(image));
}

}  // namespace

std::size_t Shadows::MaskHash::operator()(const MaskKey& key) const {
    std::size_t hash = std::hash<const void*>()(key.picture);
    for (const int part : {key.quarter, key.lift, key.lamp, key.lamp_x, key.lamp_z})
        hash = hash * 31 + static_cast<std::size_t>(part);
    return hash;
}

void Shadows::begin(engine::Painter painter, const ScreenMapping& screen, Vec2 character, double seconds) {
    const int width = std::max(1, static_cast<int>(screen.viewport().width * target_scale)),
              height = std::max(1, static_cast<int>(screen.viewport().height * target_scale));
    if (!target_ || target_->width() != width || target_->height() != height)
        target_ = std::make_shared<engine::Target>(width, height);
    const engine::Transform halved =
        engine::Transform::scaling(target_scale) * engine::Transform::translation(screen.viewport().position() * -1);
    frame_.emplace(Frame{painter.into(target_).transformed(halved), screen, character, seconds});
    std::erase_if(seen_, [&](const auto& caster) { return seconds - caster.second > forgotten_after; });
    if (seconds - swept_at_ > sweep_pause) sweep(seconds);
}

void Shadows::sweep(double seconds) {
    swept_at_ = seconds;
    double patience = 1;
    do {
        std::erase_if(masks_, [&](const auto& kept) {
            const double lifetime = kept.first.lamp < 0 ? mask_lifetime : lamp_mask_lifetime;
            return seconds - kept.second.used_at > patience * lifetime;
        });
        patience /= 2;
    } while (patience > 0.01 && holds_too_much());
}

bool Shadows::holds_too_much() const {
    constexpr std::size_t corners_of_texel = 4;
    std::size_t corners = 0;
    for (const auto& [key, mask] : masks_)
        if (mask.texture)
            corners += corners_of_texel * static_cast<std::size_t>(mask.texture->width() * mask.texture->height());
    const auto& limits = lighting_.scene().limits;
    return masks_.size() > limits.shapes || corners > limits.corners;
}

double Shadows::strength() const { return std::max(lighting_.sun_shade(), lighting_.lamp_shade()); }

bool Shadows::admitted(std::uint64_t caster, Vec2 ground) {
    const auto& limits = lighting_.scene().limits;
    const Vec2 foot = frame_->screen.screen_pixel(ground);
    if ((foot - frame_->screen.viewport().center()).length() > farthest_pixels ||
        (ground - frame_->character).length() > limits.interest) {
        seen_.erase(caster);
        return false;
    }
    const auto known = seen_.find(caster);
    if (known == seen_.end() && seen_.size() >= limits.casters) return false;
    seen_[caster] = frame_->seconds;
    return true;
}

const Shadows::Mask& Shadows::mask(const MaskKey& key, const FigurePicture& picture, const ThrownLight& light) {
    Mask& mask = masks_[key];
    mask.used_at = frame_->seconds;
    if (mask.picture) return mask;
    mask.picture = picture.texture;
    const int width = picture.texture->width();
    const GroundMask thrown = throw_shadow(
        {picture.depth.data(), width, picture.texture->height(), width, picture.pivot, picture.pivot_depth}, light,
        key.lift / 100.0);
    if (thrown.dark.empty()) return mask;
    const Vec2 size = thrown.size();
    mask.texture = textured(thrown);
    mask.area = {thrown.corner.x, thrown.corner.y, size.x, size.y};
    return mask;
}

void Shadows::cast(std::uint64_t caster, const FigurePicture& picture, Vec2 ground, double height) {
    if (!frame_ || !admitted(caster, ground)) return;
    const LightingScene& scene = lighting_.scene();
    const int quarter = frame_->screen.navigation().quarter, lift = static_cast<int>(std::lround(height * 100));
    const ThrownLight sun = scene.thrown(turned(scene.sun.direction, quarter));
    const double full = strength();
    draw(mask({picture.texture.get(), quarter, lift}, picture, sun), ground, order::sun_shadows,
         lighting_.sun_shade() / full);

    int number = -1;
    for (const PointLight& lamp : scene.throwing()) {
        ++number;
        const std::optional<Vec3> over = lamp.over(ground, height);
        if (!over) continue;
        const Vec3 seen = turned(*over, quarter);
        const MaskKey key{picture.texture.get(),
                          quarter,
                          lift,
                          number,
                          static_cast<int>(std::lround(seen.x * lamp_steps)),
                          static_cast<int>(std::lround(seen.z * lamp_steps))};
        const ThrownLight light = scene.thrown_from({key.lamp_x / lamp_steps, seen.y, key.lamp_z / lamp_steps});
        draw(mask(key, picture, light), ground, order::on_ground, lighting_.lamp_shade(lamp) / full);
    }
}

void Shadows::draw(const Mask& mask, Vec2 ground, int order, double opacity) {
    const Navigation& view = frame_->screen.navigation();
    if (!mask.texture || view.scale_at(ground) <= 0) return;
    const int back = 4 - view.quarter;
    const double size = view.picture_scale(ground) / view.scale_at(ground);  // figures near the camera swell less
    const Rect whole{0, 0, double(mask.texture->width()), double(mask.texture->height())};
    draw_decal(frame_->painter.at(order).faded(static_cast<float>(opacity)), frame_->screen, mask.texture,
               {whole, ground + turned(mask.area.position() * size, back),
                turned(Vec2{mask.area.width, 0} * size, back), turned(Vec2{0, mask.area.height} * size, back)});
}

}  // namespace game
