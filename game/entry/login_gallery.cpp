#include "game/entry/login_gallery.h"

#include <fmt/format.h>

#include <cstdio>

#include "engine/base/blend.h"
#include "engine/canvas/shipped_pictures.h"

namespace game {

using engine::Color;
using engine::Rect;

namespace {

constexpr double hold_seconds = 12, fade_seconds = 3;
constexpr Color ground = Color::rgb(0x050914);
constexpr double story_on_the_left = 0.15;  // of each picture; an upright phone shows little more than that

std::size_t index_of(std::string_view key) {
    const auto& keys = LoginGallery::scene_keys;
    const auto found = std::find(keys.begin(), keys.end(), key);
    return found == keys.end() ? 0 : std::size_t(found - keys.begin());
}

}  // namespace

LoginGallery::LoginGallery(const engine::Package& package, std::string art, std::string_view scene_key)
    : package_(package), art_(std::move(art)), scene_(index_of(scene_key)) {
    fill();
    picture_ = decode(scene_);
    if (!picture_) fmt::print(stderr, "Slice-of-life art unavailable: {}{}-v1.png.bin\n", art_, scene_keys[scene_]);
}

engine::TextureRef LoginGallery::decode(std::size_t scene) const {
    const auto read = engine::read_texture(package_, fmt::format("{}{}-v1.png.bin", art_, scene_keys[scene]));
    return read ? *read : nullptr;
}

void LoginGallery::fade_to(std::size_t scene) {
    next_ = decode(scene);  // what can't be decoded is tried again when the next hold is over
    next_scene_ = scene;
    held_ = fade_ = 0;
}

void LoginGallery::transition_to_scene(std::string_view key) {
    const std::size_t scene = index_of(key);
    if (scene != scene_ || next_) fade_to(scene);
}

void LoginGallery::update(double seconds) {
    if (!shown()) return;
    if (!next_) {
        held_ += seconds;
        if (held_ >= hold_seconds) fade_to((scene_ + 1) % scene_keys.size());
        return;
    }
    fade_ = std::min(fade_ + seconds, fade_seconds);
    redraw();
    if (fade_ < fade_seconds) return;
    picture_ = std::exchange(next_, nullptr);
    scene_ = next_scene_;
    held_ = fade_ = 0;
}

void LoginGallery::set_blend(double blend) {
    blend_ = std::clamp(blend, 0.0, 1.0);
    redraw();
}

void LoginGallery::draw(const engine::Painter& painter) const {
    engine::Painter pen = painter;
    const Rect view{0, 0, size().x, size().y};
    pen.rect(view, ground);
    if (!picture_) return;
    const double scale = std::max(view.width / picture_->width(), view.height / picture_->height());
    const double width = std::ceil(picture_->width() * scale), height = std::ceil(picture_->height() * scale);
    const double aside = view.width < view.height ? story_on_the_left : 0.5;
    const Rect target{std::round((view.width - width) * aside), (view.height - height) / 2, width, height};
    pen.picture(picture_, target);
    if (next_) pen.picture(next_, target, Color{}.faded(float(engine::smooth(fade_ / fade_seconds))));
    pen.rect(target, ground.faded(float(blend_ * 0.08)));
}

}  // namespace game
