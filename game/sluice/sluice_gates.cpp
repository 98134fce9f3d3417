#include "game/sluice/sluice_gates.h"

#include <cmath>
#include <limits>

#include "engine/base/blend.h"
#include "engine/canvas/shipped_pictures.h"

namespace game {

using engine::Color;
using engine::JsonReader;
using engine::Vec2;

namespace {

constexpr char gate_file[] = "ports/slime-dungeon-v1/gate-v1.json";
constexpr double shut = std::numeric_limits<double>::infinity(), long_open = -1e9;  // seconds
constexpr Color shine = Color::rgb(0x7cddb0), spent = Color::rgb(0x3a6b50);
constexpr double half_width = 13;  // metres
constexpr double seen_from = 40;   // metres from the camera: they shine through the mist a little

struct Strip {
    double half;  // metres
    float opacity;
};
constexpr Strip glow[] = {{1.9, 0.10f}, {1.1, 0.10f}, {0.5, 0.61f}}, groove = {0.25, 1};

}  // namespace

engine::Result<SluiceGates> SluiceGates::load(const engine::Package& package) {
    std::string page;
    auto gates = engine::read_document(package, gate_file, [&](const JsonReader& json) {
        SluiceGates read;
        page = json["texture"].text();
        const JsonReader clips = json["clips"];
        read.shut_ = MobClip::read(clips["shut"]);
        read.opening_ = MobClip::read(clips["opening"]);
        read.open_ = MobClip::read(clips["open"]);
        for (const JsonReader& bar : json["bars"].items()) read.bars_.push_back(bar.number());
        read.delay_ = json["delay"].number();
        return read;
    });
    if (!gates) return gates;
    const auto texture = engine::read_texture(package, page);
    if (!texture) return engine::Error{texture.error()};
    gates->texture_ = *texture;
    return gates;
}

void SluiceGates::arrive(std::size_t stage) {
    for (std::size_t i = 0; i < opened_at_.size(); ++i) opened_at_[i] = i < stage ? long_open : shut;
}

void SluiceGates::draw(const engine::Painter& painter, const Moment& now, const SluicePlan& plan,
                       const Clipper& clipper, std::size_t stage) {
    const HorizonCamera& camera = now.view().camera();
    for (std::size_t i = 0; i < opened_at_.size(); ++i) {
        if (i < stage && opened_at_[i] == shut) opened_at_[i] = now.seconds;
        if (i >= stage) opened_at_[i] = shut;
        const double z = plan.packs[i].gate_z, since = now.seconds - opened_at_[i],
                     mist = (now.view().depth({0, z}) - camera.fog_start) / (seen_from - camera.fog_start);
        const auto clear = static_cast<float>(1 - engine::smooth(mist));
        if (clear <= 0) continue;
        const engine::Painter pen = painter.faded(clear);
        const auto lay = [&](const Strip& strip, Color color) {
            const std::array<Vec2, 4> corners = {Vec2{-half_width, z - strip.half},
                                                 {half_width, z - strip.half},
                                                 {half_width, z + strip.half},
                                                 {-half_width, z + strip.half}};
            const Clipper::Polygon& seen = clipper.present(corners, now.screen);
            if (seen.size() >= 3) engine::Painter(pen).polygon(seen, color.faded(strip.opacity));
        };
        const auto left = static_cast<float>(std::clamp(1 - since / opening_.duration, 0.0, 1.0));  // of its light
        if (left < 1) lay(groove, spent);
        if (left > 0)
            for (const Strip& strip : glow) lay(strip, shine.faded(left));
        draw_bars(pen, now, z, since);
    }
}

void SluiceGates::draw_bars(const engine::Painter& painter, const Moment& now, double z, double since_opened) const {
    for (const double x : bars_) {
        const double since = since_opened - std::abs(x) * delay_, scale = now.screen.sprite_scale({x, z});
        const MobFrame& frame = since < 0                   ? shut_.at(now.seconds + std::abs(x))
                                : since < opening_.duration ? opening_.at(since)
                                                            : open_.at(now.seconds);
        if (scale <= 0) continue;
        const Vec2 corner = now.screen.screen_pixel({x, z}) - frame.pivot * scale;
        painter.at(now.view().depth_order({x, z}))
            .region(texture_, frame.rect,
                    {std::round(corner.x), std::round(corner.y), frame.rect.width * scale, frame.rect.height * scale});
    }
}

}  // namespace game
