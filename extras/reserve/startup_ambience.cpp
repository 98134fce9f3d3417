/*
 * Draws an animated start screen from a policy read out of a package. Loading turns a JSON
 * document into numbers and decoded pictures; the constructor then scatters petals, stars and
 * walkers from a fixed seed. Drawing is const and works out positions from the clock and stored
 * phases, so nothing is simulated from frame to frame. The sky's shader gets its clock in the
 * update, not while drawing.
 */
#include "extras/reserve/startup_ambience.h"

#include "engine/base/random.h"

namespace reserve {

using engine::Color;
using engine::lerp;
using engine::Painter;
using engine::pi;
using engine::positive_modulo;
using engine::Rect;
using engine::Vec2;

namespace {

// Another value would scatter the petals, stars and walkers anew.
constexpr std::uint64_t seed = 73067;

// Brighter towards the upper edge, in slow waves.
constexpr std::string_view sky_glow = R"(
uniform float glow_amplitude, glow_period, ambience_clock;
vec4 fragment(vec2 uv, vec4 color) {
    vec4 drawn = texture(source, uv) * color;
    float wave = 0.5 + 0.5 * sin(ambience_clock * 6.2832 / glow_period + uv.x * 4.0);
    return vec4(drawn.rgb + vec3(0.5, 0.42, 0.8) * glow_amplitude * wave * max(0.0, 1.0 - uv.y * 1.8), drawn.a);
}
)";

}  // namespace

engine::Result<StartupAmbience::Policy> StartupAmbience::Policy::load(const engine::Package& package,
                                                                      std::string_view path) {
    return read_document(package, path, [&](const engine::JsonReader& read) {
        const engine::JsonReader assets = read["assets"], stars = read["stars"], walkers = read["walkers"];
        // A file that cannot be read and one that cannot be decoded end in the same check: the
        // error is noted at the asset's own key, and a null picture lets the other fields still be
        // read.
        const auto picture = [&](const char* key) -> engine::TextureRef {
            const auto file = package.read(assets[key].text());
            auto image =
                file ? engine::decode_image(*file) : engine::Result<engine::Image>(engine::Error{file.error()});
            if (!image) assets[key].refuse(image.error());
            return image ? std::make_shared<engine::Texture>(std::move(*image)) : nullptr;
        };
        // Designated initializers must keep the order in which Policy declares its fields.
        Policy policy{.intro = picture("intro"),
                      .login = picture("login"),
                      .walkers = picture("walkAtlas"),
                      .star_count = int(stars["count"].integer()),
                      .walker_columns = int(walkers["columns"].integer()),
                      .walker_rows = int(walkers["rows"].integer()),
                      .walker_count = int(walkers["count"].integer()),
                      .star_opacity = stars["maxOpacity"].number(),
                      .walk_seconds = walkers["periodSeconds"].number(),
                      .walk_fps = walkers["fps"].number(),
                      .intro_path = walkers["introPathY"].number(),
                      .login_path = walkers["loginPathY"].number(),
                      .glow = read["glow"]["opacity"].number(),
                      .glow_seconds = read["glow"]["periodSeconds"].number(),
                      .longest_frame = read["maxFrameDeltaSeconds"].number(),
                      .parallax = read["parallaxPixels"].number(),
                      .petal = read["palette"]["petal"].color()};
        for (const engine::JsonReader& size : walkers["sizes"].items()) policy.walker_sizes.push_back(size.number());
        for (const engine::JsonReader& layer : read["petalLayers"].items())
            policy.petals.push_back({int(layer["count"].integer()), layer["speed"].number(), layer["size"].number(),
                                     layer["opacity"].number()});
        return policy;
    });
}

// The body has to read policy_, as the parameter has been moved from by then.
StartupAmbience::StartupAmbience(Policy policy)
    : policy_(std::move(policy)),
      sky_glow_(
          std::make_shared<engine::Material>(std::make_shared<engine::Shader>("sky glow", "", std::string(sky_glow)))) {
    // One stream of numbers serves petals, stars and walkers in turn, so one petal more also
    // shifts all stars and walkers.
    engine::Random random(seed);
    const auto phase = [&random] { return random.between(0, 2 * pi); };
    for (const Layer& layer : policy_.petals)
        for (int i = 0; i < layer.count; ++i) {
            // Separate declarators and the braces below fix the order of the draws: x, y, phase.
            const double x = random.unit(), y = random.unit();
            petals_.push_back({x, y, phase(), layer.speed, layer.size, layer.opacity});
        }
    for (int i = 0; i < policy_.star_count; ++i) {
        // Stars keep to the upper 58 hundredths of the screen.
        const double x = random.unit(), y = random.between(0, 0.58);
        stars_.push_back({x, y, phase()});
    }
    for (int i = 0; i < policy_.walker_count; ++i) walkers_.push_back(random.unit());
    // With a glow of 0.2 the amplitude is 0.1, so the shader adds at most 0.08 of blue at the
    // upper edge, and nothing below about 0.56 of the height.
    sky_glow_->set("glow_amplitude", float(policy_.glow * 0.5));
    sky_glow_->set("glow_period", float(policy_.glow_seconds));
}

void StartupAmbience::update(double dt) {
    // A long pause counts as one longest frame, so the scene does not leap. Wrapping at an hour
    // keeps the shader's float clock finer than a thousandth of a second.
    clock_ = positive_modulo(clock_ + std::min(dt, policy_.longest_frame), 3600);
    sky_glow_->set("ambience_clock", float(clock_));
}

void StartupAmbience::draw(Painter painter, Vec2 size) const {
    if (!policy_.intro) return;
    const Vec2 art(policy_.intro->width(), policy_.intro->height());
    // The larger scale fills both directions: art of 1600 by 900 on a screen of 1000 by 1000 is
    // scaled by 1.11 and hangs over by 389 pixels left and right.
    const double scale = std::max(size.x / art.x, size.y / art.y);
    const Vec2 drift = Vec2(std::sin(0.19 * clock_), std::cos(0.16 * clock_)) * policy_.parallax;
    const Vec2 corner = (size - art * scale) / 2 + drift;
    const Rect whole{corner.x, corner.y, art.x * scale, art.y * scale};
    painter = painter.clipped({0, 0, size.x, size.y});
    Painter sky = painter.with(sky_glow_);
    sky.faded(float(1 - blend)).picture(policy_.intro, whole);
    if (blend > 0 && policy_.login) sky.faded(float(blend)).picture(policy_.login, whole);
    for (const Star& star : stars_) {
        // Light swings between 0.3 and 1 in about seven seconds, each star at its own phase.
        const double light = 0.3 + 0.7 * (0.5 + 0.5 * std::sin(0.9 * clock_ + star.phase));
        painter.rect({std::floor(star.x * size.x), std::floor(star.y * size.y), 2, 2},
                     {0.81f, 0.89f, 1, float(light * policy_.star_opacity)});
    }
    draw_walkers(painter, size);
    draw_petals(painter, size);
}

void StartupAmbience::draw_walkers(const Painter& painter, Vec2 size) const {
    if (!policy_.walkers) return;
    const double cell = double(policy_.walkers->width()) / policy_.walker_columns,
                 row = double(policy_.walkers->height()) / policy_.walker_rows;
    // Paths are fractions of the screen's height, and the walkers slide from one to the other
    // along with the fade.
    const double path = lerp(policy_.intro_path, policy_.login_path, blend) * size.y;
    for (std::size_t i = 0; i < walkers_.size(); ++i) {
        const bool left = i % 2;
        // Odd walkers go left: their share of the way shrinks with time, and the modulo brings it
        // back into 0 to 1.
        const double progress = positive_modulo(walkers_[i] + clock_ / policy_.walk_seconds * (left ? -1 : 1), 1);
        // The starting place also shifts the step, so walkers are not all in stride. A walker at
        // 0.5 is two frames ahead: after 1 s at 8 frames a second it shows frame 10 modulo 6
        // columns, which is 4.
        const double frame =
            positive_modulo(std::floor(clock_ * policy_.walk_fps + 4 * walkers_[i]), policy_.walker_columns);
        const double height = policy_.walker_sizes[i % policy_.walker_sizes.size()], width = height * cell / row;
        // Progress 0 lies one width outside the left edge and progress 1 just past the right one,
        // so the jump back happens out of sight.
        Painter(painter).region(policy_.walkers, {frame * cell, left ? row : 0, cell, row},
                                {progress * (size.x + width) - width, path - height, width, height},
                                {0.76f, 0.83f, 0.98f, 0.75f}, left);
    }
}

void StartupAmbience::draw_petals(const Painter& painter, Vec2 size) const {
    Painter pen = painter;
    for (const Petal& petal : petals_) {
        // The range runs from -0.06 to 1.06, so petals wrap outside the screen: 0.9 at a speed of
        // 0.05 is 1.15 after 5 s, which becomes -0.03.
        const double y = positive_modulo(petal.y + clock_ * petal.speed, 1.12) - 0.06;
        const double sway = 0.018 * std::sin(0.5 * clock_ + petal.phase);
        const double x = positive_modulo(petal.x + clock_ * petal.speed * 0.23 + sway, 1.1) - 0.05;
        // The size breathes between 0.6 and 1 of the layer's.
        const double s = petal.size * (0.8 + 0.2 * std::sin(1.2 * clock_ + petal.phase));
        const Vec2 at(std::floor(x * size.x), std::floor(y * size.y));
        const Color color = policy_.petal.faded(float(petal.opacity));
        // Two overlapping blocks make a petal: for a size of 10, one of 10 by 4.8 and an upright
        // one of 4.5 by 7.5 that starts 3 higher.
        pen.rect({at.x, at.y, s, 0.48 * s}, color);
        pen.rect({at.x + 0.3 * s, at.y - 0.3 * s, 0.45 * s, 0.75 * s}, color);
    }
}

}  // namespace reserve
