#include "game/entry/login_gallery.h"

#include <fmt/format.h>

#include <cmath>
#include <cstdio>

#include "engine/base/blend.h"
#include "engine/canvas/shipped_pictures.h"
#include "engine/files/pack.h"

namespace game {

using engine::Color;
using engine::Rect;

namespace {

constexpr double hold_seconds = 12, fade_seconds = 3;
constexpr Color ground = Color::rgb(0x050914);
constexpr double beat = 0.18;       // seconds: of a frame of what moves
constexpr double eyes_open = 2.4;   // seconds, at least
constexpr double moving_up = 0.12;  // seconds
constexpr double story = 0.242;     // where its middle is in each picture; an upright phone shows little more

std::size_t index_of(std::string_view key) {
    const auto& keys = LoginGallery::scene_keys;
    const auto found = std::find(keys.begin(), keys.end(), key);
    return found == keys.end() ? 0 : std::size_t(found - keys.begin());
}

}  // namespace

LoginGallery::LoginGallery(const engine::Package& package, std::string art, std::string_view scene_key)
    : package_(package), art_(std::move(art)), scene_(index_of(scene_key)) {
    fill();
    show_first();
}

std::string LoginGallery::name_of(std::size_t scene) const { return fmt::format("{}{}", art_, scene_keys[scene]); }

void LoginGallery::show_first() {
    const std::string file = name_of(scene_) + "-v1.png.bin";
    awaited_ = engine::still_elsewhere(package_, file);
    now_ = decode(scene_);
    if (!now_.picture && !awaited_) fmt::print(stderr, "Slice-of-life art unavailable: {}\n", file);
    redraw();
}

LoginGallery::Scene LoginGallery::decode(std::size_t scene) const {
    const std::string name = name_of(scene);
    auto picture = engine::read_picture(package_, name + "-v1.png.bin");
    if (!picture) return {};
    return {std::make_shared<engine::Texture>(*std::move(picture)), read_loops(name + "-loops-v1")};
}

// Without them the picture stands still.
std::vector<LoginGallery::Loop> LoginGallery::read_loops(const std::string& file) const {
    const auto sheet = engine::read_picture(package_, file + ".png.bin");
    const auto places = engine::read_document(package_, file + ".json", [](const engine::JsonReader& json) {
        std::vector<std::pair<Rect, int>> all;
        for (const engine::JsonReader& loop : json["loops"].items())
            all.emplace_back(loop["place"].rect(), int(loop["frames"].integer()));
        return all;
    });
    std::vector<Loop> loops;
    if (!sheet || !places) return loops;
    int top = 0;
    for (const auto& [place, count] : *places) {
        const int width = int(place.width), height = int(place.height);
        if (width <= 0 || height <= 0 || count < 2) return {};
        if (width * count > sheet->width || top + height > sheet->height) return {};
        Loop loop{int(place.x), int(place.y), {}, count > 2 ? beat : eyes_open + 0.7 * double(loops.size() % 3)};
        for (int frame = 0; frame < count; ++frame) {
            engine::Image& part = loop.frames.emplace_back(width, height);
            for (int y = 0; y < height; ++y)
                std::copy_n(sheet->at(frame * width, top + y), std::size_t(4 * width), part.at(0, y));
        }
        loops.push_back(std::move(loop));
        top += height;
    }
    return loops;
}

void LoginGallery::move(double seconds) {
    moved_ += seconds;
    double own = moved_;  // each is a beat ahead of the last: nobody breathes in step
    for (Loop& loop : now_.loops) {
        own += beat;
        const double since = std::fmod(own, loop.rest + beat * double(loop.frames.size() - 1)) - loop.rest;
        const std::size_t frame = since < 0 ? 0 : std::min(1 + std::size_t(since / beat), loop.frames.size() - 1);
        if (std::exchange(loop.shown, frame) == frame) continue;
        now_.picture->paint(loop.x, loop.y, loop.frames[frame]);
        redraw();
    }
}

void LoginGallery::fade_to(std::size_t scene) {
    next_ = decode(scene);  // what can't be decoded is tried again when the next hold is over
    next_scene_ = scene;
    held_ = fade_ = 0;
}

void LoginGallery::transition_to_scene(std::string_view key) {
    const std::size_t scene = index_of(key);
    if (scene != scene_ || next_.picture) fade_to(scene);
}

void LoginGallery::leave_free(double foot) { wanted_foot_ = foot; }

void LoginGallery::update(double seconds) {
    if (!shown()) return;
    if (awaited_ && !engine::still_elsewhere(package_, name_of(scene_) + "-v1.png.bin")) show_first();
    move(seconds);
    if (foot_ != wanted_foot_) {
        const double left = (foot_ - wanted_foot_) * std::exp(-seconds / moving_up);
        foot_ = wanted_foot_ + (std::abs(left) < 1 ? 0 : left);
        redraw();
    }
    if (!next_.picture) {
        held_ += seconds;
        if (held_ >= hold_seconds) fade_to((scene_ + 1) % scene_keys.size());
        return;
    }
    fade_ = std::min(fade_ + seconds, fade_seconds);
    redraw();
    if (fade_ < fade_seconds) return;
    now_ = std::exchange(next_, {});
    scene_ = next_scene_;
    awaited_ = false;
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
    if (!now_.picture) return;
    const engine::Texture& picture = *now_.picture;
    const double room = view.height - foot_, scale = std::max(view.width / picture.width(), room / picture.height());
    const double width = std::ceil(picture.width() * scale), height = std::ceil(picture.height() * scale);
    const double middle = width * (view.width < view.height ? story : 0.5);
    const Rect target{std::round(std::clamp(view.width / 2 - middle, view.width - width, 0.0)), (room - height) / 2,
                      width, height};
    pen.picture(now_.picture, target);
    if (next_.picture) pen.picture(next_.picture, target, Color{}.faded(float(engine::smooth(fade_ / fade_seconds))));
    pen.rect(target, ground.faded(float(blend_ * 0.08)));
}

}  // namespace game
