#include "game/render/sky.h"

#include <algorithm>
#include <cmath>

#include "engine/base/blend.h"
#include "engine/canvas/shipped_pictures.h"
#include "game/render/belt.h"

namespace game {

using engine::Color;
using engine::Error;
using engine::Painter;
using engine::pi;
using engine::positive_modulo;
using engine::Rect;
using engine::Result;
using engine::TextureRef;
using engine::Vec2;

namespace {

constexpr char atlas_file[] = "ports/subtle-sky-v1/atlas-v1.png";
constexpr char city_file[] = "ports/cyber-city-sky-v1/city-atlas-v1.png";
constexpr char evening_file[] = "ports/cyber-city-sky-v1/evening-v1.png";
constexpr char woods_file[] = "ports/cyber-city-sky-v1/woods-v1.png";
constexpr char camera_file[] = "ports/pixel-horizon-camera-v1/policy-v1.json";

constexpr int band_colors_x = 128, band_count = 6;
constexpr Rect clouds{0, 80, 512, 48}, moon{0, 0, 64, 64}, far_clouds{64, 64, 64, 16};
constexpr double clouds_above_horizon = 54, cloud_speed = 0.6;  // texels, and a second
constexpr Color night_clouds{0.263f, 0.295f, 0.59f, 1}, evening_clouds = Color::rgb(0xe8828c),
                                                        evening_woods = Color::rgb(0xb894b4);
constexpr double evening_at_night = 0.45;                     // only its last light
constexpr double woods_row = 32, woods_feet[] = {8, 15, 25};  // texels: how high each row is, and below the horizon
constexpr int star_count = 128, bands_width = 512;
constexpr double star_side = 16;
constexpr Vec2 moon_place{-0.42, 0.1};  // radians: around, and above the horizon

// From radians around and above the horizon to whole texels of the screen. It turns with the city.
Vec2 place_in_sky(const ScreenMapping& screen, Vec2 place) {
    const Navigation& view = screen.navigation();
    const double texel = screen.ground_pixel(), around = positive_modulo(place.x + view.view_angle() + pi, 2 * pi) - pi,
                 up = place.y * view.camera().bake.pixels_per_meter * view.camera().focal;
    return {std::round(screen.anchor().x * screen.canvas_scale() / texel + around * quarter_texels / (pi / 2)) * texel,
            std::round(screen.horizon_y() / texel - up) * texel};
}

Result<TextureRef> read(const engine::Package& package, const char* path, int width, int height) {
    auto texture = engine::read_texture(package, path);
    if (texture && ((*texture)->width() != width || (*texture)->height() != height))
        return Error{std::string(path) + ": has another size"};
    return texture;
}

}  // namespace

Result<Sky> Sky::load(const engine::Package& package) {
    Sky sky;
    const auto atlas = engine::read_palette_picture(package, atlas_file);
    if (!atlas) return Error{atlas.error()};
    if (atlas->width() != 512 || atlas->height() != 128) return Error{std::string(atlas_file) + ": has another size"};
    sky.atlas_ = std::make_shared<engine::PaletteTexture>(*atlas);
    sky.shades_ = atlas->cut({band_colors_x, 0, band_count, 3});
    auto city = read(package, city_file, 2048, 256);
    if (!city) return Error{city.error()};
    auto evening = read(package, evening_file, 2048, 128);
    if (!evening) return Error{evening.error()};
    auto woods = read(package, woods_file, 2048, 2 * int(std::size(woods_feet) * woods_row));
    if (!woods) return Error{woods.error()};
    sky.city_ = *city, sky.evening_city_ = *evening, sky.woods_ = *woods;
    sky.bands_ = std::make_shared<engine::Texture>(engine::Image(1, 1));
    return engine::read_document(package, camera_file, [&](const engine::JsonReader& json) {
        sky.colors_[0] = {json["daySkyTop"].color(), json["daySkyHorizon"].color()};
        sky.colors_[1] = {json["nightSkyTop"].color(), json["nightSkyHorizon"].color()};
        sky.plain_bands_ = static_cast<int>(json["skyBands"].integer());
        if (sky.plain_bands_ < 2) json["skyBands"].refuse("has to be above 1");
        return std::move(sky);
    });
}

// Six colours with dithered seams.
void Sky::paint_bands(const BandsKey& key) {
    constexpr int bayer[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
    engine::Image image(bands_width, key.height);
    for (int y = 0; y < key.height; ++y) {
        const double place = (band_count - 0.4) * y / key.height, seam = (place - std::floor(place) - 0.6) * 2.5;
        for (int x = 0; x < bands_width; ++x) {
            const bool next = seam > (bayer[y & 3][x & 3] + 0.5) / 16;
            const int band = std::min(band_count - 1, static_cast<int>(place) + next);
            const std::uint8_t *usual = shades_.at(band, key.night), *evening = shades_.at(band, 2);
            for (int i = 0; i < 4; ++i)
                image.at(x, y)[i] =
                    static_cast<std::uint8_t>(std::lround(engine::lerp(usual[i], evening[i], key.evening)));
        }
    }
    bands_->replace(std::move(image));
    painted_ = key;
}

void Sky::draw(Painter painter, const ScreenMapping& screen, bool night, double evening, double seconds) {
    if (night) evening *= evening_at_night;
    const Rect& view = screen.viewport();
    const double horizon = std::round(std::min(screen.horizon_y(), view.height));
    painter = painter.moved(view.position());
    if (horizon <= 0) return;
    if (plain_) return draw_plain(painter, horizon, view.width, night);

    const double texel = screen.ground_pixel();
    const BandsKey key{static_cast<int>(std::ceil(horizon / texel)), night, evening};
    if (painted_ != key) paint_bands(key);
    const Rect bands{0, 0, bands_width, double(key.height)};
    draw_belt(painter, bands_, bands, 0, horizon - key.height * texel, texel, view.width);
    if (night) draw_stars(painter, screen, seconds);

    const double first = first_belt_column(screen);
    const double drift = std::floor(seconds * 8) / 8 * cloud_speed;
    const Color clouded = lerp(night ? night_clouds : Color{}, evening_clouds, evening);
    draw_belt(painter, atlas_, clouds, first + drift, horizon - (clouds_above_horizon + clouds.height - 18) * texel,
              texel, view.width, clouded);
    const Vec2 ahead = place_in_sky(screen, {}), far_size = far_clouds.size() * texel;
    painter.region(atlas_, far_clouds, {ahead.x - far_size.x / 2, horizon - far_size.y, far_size.x, far_size.y},
                   clouded);
    const double city_height = city_->height() / 2;
    const Rect city{0, night ? city_height : 0, double(city_->width()), city_height};
    draw_belt(painter, city_, city, first, horizon - city_height * texel, texel, view.width);
    if (evening > 0)
        draw_belt(painter, evening_city_, {0, 0, city.width, city.height}, first, horizon - city_height * texel, texel,
                  view.width, Color{}.faded(float(evening)));
}

// The nearer a row, the more it moves aside with whoever walks.
void Sky::draw_woods(Painter painter, const ScreenMapping& screen, bool night, double evening) const {
    if (plain_) return;
    const Rect& view = screen.viewport();
    const Navigation& navigation = screen.navigation();
    const double texel = screen.ground_pixel(), horizon = std::round(screen.horizon_y()),
                 aside = -navigation.local_ground({}).x * navigation.camera().bake.pixels_per_meter;
    painter = painter.moved(view.position());
    double row = night ? woods_->height() / 2 : 0;
    for (const double foot : woods_feet) {
        const double first = first_belt_column(screen) + std::round(aside * foot / navigation.horizon());
        draw_belt(painter, woods_, {0, row, double(woods_->width()), woods_row}, first,
                  horizon + (foot - woods_row) * texel, texel, view.width, lerp(Color{}, evening_woods, evening));
        row += woods_row;
    }
}

void Sky::draw_plain(Painter& painter, double horizon, double width, bool night) const {
    const auto& [top, low] = colors_[night];
    for (int band = 0; band < plain_bands_; ++band) {
        const double y = std::round(horizon * band / plain_bands_), part = band / (plain_bands_ - 1.0);
        painter.rect({0, y, width, horizon - y}, lerp(top, low, part));
    }
}

void Sky::draw_stars(Painter& painter, const ScreenMapping& screen, double seconds) const {
    const auto draw = [&](Vec2 place, const Rect& source, float brightness) {
        const Vec2 at = place_in_sky(screen, place),
                   size = source.size() * (screen.ground_pixel() / ScreenMapping::art_pixel);
        const Rect target{at.x - size.x / 2, at.y - size.y / 2, size.x, size.y};
        if (target.right() > 0 && target.x < screen.viewport().width && target.bottom() > 0)
            painter.region(atlas_, source, target, {1, 1, 1, brightness});
    };
    for (int i = 0; i < star_count; ++i) {
        const double turn = i * 0.61803398875 + 0.034, phase = (i * 73 + 19) % 127 / 127.0;
        const Vec2 place{2 * pi * (turn - std::floor(turn)), 0.035 + (i * 53 + 11) % 131 / 131.0 * 0.72};
        const double twinkle = 0.75 + 0.25 * std::sin(std::floor(seconds * 8) / 8 * (0.8 + phase) + 40 * phase);
        draw(place, {std::floor(phase * 3.99) * star_side, 64, star_side, star_side}, static_cast<float>(twinkle));
    }
    draw(moon_place, moon, 1);
}

}  // namespace game
