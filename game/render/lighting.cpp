#include "game/render/lighting.h"

#include <algorithm>
#include <cmath>

#include "engine/base/digest.h"

namespace game {

using engine::Color;
using engine::Error;
using engine::JsonReader;
using engine::Result;
using engine::Vec2;
using engine::Vec3;

namespace {

// What falls on flat ground from the light that the art was painted for.
constexpr double painted_light = 0.8 + 0.8 * 0.5735764;
constexpr double brightest = 1.5;
// Whoever stands in the dark must still be seen.
constexpr Light darkest_figure{0.74, 0.72, 0.90};

Light light(const JsonReader& color, const JsonReader& energy) { return Light::of(color.color(), energy.number()); }

PointLight read_lamp(const JsonReader& json, Vec3 position) {
    return {position, json["color"].color(), json["energy"].number(), json["rangeMeters"].number(),
            json["shadowOpacity"].number()};
}

// How shadows are cleaned of gaps and lone spots: by the nine texels around each.
Result<double> read_coverage(const engine::Package& package) {
    return engine::read_document(package, "ports/shadow-mask-cleanup-v1/policy-v1.json", [](const JsonReader& read) {
        if (read["kernel"].text() != "box3x3") read["kernel"].refuse("is unknown");
        if (read["kernelRadiusTargetTexels"].integer() != 1) read["kernelRadiusTargetTexels"].refuse("isn't 1");
        return read["threshold"].number();
    });
}

}  // namespace

Result<LightingScene> LightingScene::load(const engine::Package& package, const std::string& file) {
    const auto document = package.read_json(file);
    if (!document) return Error{document.error()};
    const JsonReader read(*document, file);
    const JsonReader sun = read["sun"], night = read["night"], limits = read["limits"];

    LightingScene scene;
    scene.sun = {sun["direction"].vec3(), sun["color"].color(), sun["energy"].number(), night["sunEnergy"].number(),
                 sun["shadowOpacity"].number()};
    scene.ambient = light(read["ambient"]["color"], read["ambient"]["energy"]);
    scene.night_ambient = light(night["ambientColor"], night["ambientEnergy"]);
    for (const JsonReader& point : read["points"].items())
        scene.points.push_back(read_lamp(point, point["position"].vec3()));
    if (read.has("lamps"))
        for (const JsonReader& lamp : read["lamps"].members())
            scene.lamps[lamp.key()] = read_lamp(lamp, {0, lamp["height"].number(), 0});
    scene.limits = {static_cast<std::size_t>(std::max<std::int64_t>(0, limits["maxPointLights"].integer())),
                    static_cast<std::size_t>(std::max<std::int64_t>(0, limits["maxCasters"].integer())),
                    limits["interestMeters"].number(), limits["maxShadowExtentMeters"].number()};
    scene.limits.shapes = static_cast<std::size_t>(std::max<std::int64_t>(1, limits["maxMeshShapes"].integer()));
    scene.limits.corners = static_cast<std::size_t>(std::max<std::int64_t>(1, limits["maxMeshVertices"].integer()));
    if (auto fine = read.done(); !fine) return Error{fine.error()};
    const auto coverage = read_coverage(package);
    if (!coverage) return Error{coverage.error()};
    scene.limits.shadow_coverage = *coverage;

    if (scene.sun.direction.y >= -0.2 || std::abs(scene.sun.direction.length() - 1) >= 0.001)
        sun["direction"].refuse("has to point down and be of length 1");
    if (const auto view = package.read(read["view"].text()); !view)
        return Error{view.error()};
    else if (engine::sha256_hex(*view) != read["viewSha256"].text())
        read["viewSha256"].refuse("the view is another");
    return read.done(std::move(scene));
}

std::optional<Vec3> PointLight::over(Vec2 foot, double height) const {
    constexpr double least = 0.2;  // metres
    const Vec3 way = position - Vec3{foot.x, 0, foot.y};
    return way.length() < range && way.y > height + least ? std::optional(way) : std::nullopt;
}

Light Lighting::ground_color(Vec2 ground) const {
    const auto& sun = scene_.sun;
    const double from_sun = (night_ ? sun.night_energy : sun.energy) * std::max(0.0, -sun.direction.y);
    Light sum = (night_ ? scene_.night_ambient : scene_.ambient) + Light::of(sun.color, from_sun);
    for (const PointLight& point : scene_.points) {
        const Vec3 way = point.position - Vec3{ground.x, 0, ground.y};
        const double squared = way.x * way.x + way.y * way.y + way.z * way.z;
        if (squared >= point.range * point.range) continue;  // most of them, for all that stands: no root is taken
        const double away = std::sqrt(squared);
        const double left = 1 - away / point.range, steepness = std::max(0.0, point.position.y / std::max(0.01, away));
        sum = sum + Light::of(point.color, point.energy * steepness * left * left);
    }
    const auto channel = [](double value) { return std::min(value / painted_light, brightest); };
    return {channel(sum.r), channel(sum.g), channel(sum.b)};
}

Light pool_light(const PointLight& lamp, const LampRing& ring) {
    constexpr double energy = 3.2;
    return Light::of(lamp.color, lamp.energy * ring.strength * energy);
}

engine::Rect lit_by(const PointLight& lamp) {
    constexpr double reach = std::end(lamp_rings)[-1].radius + 0.05;
    return engine::Rect{lamp.position.x, lamp.position.z, 0, 0}.grown(lamp.range * reach);
}

Light Lighting::evening_tint(Light full) const {
    const double day = 1 - evening_;
    return Light{day, day, day} + full * evening_;
}

// What stands in a pool of lamplight takes half of it. Where pools meet the stronger counts.
Light Lighting::standing(Vec2 ground) const {
    if (lamps() <= 0) return ground_color(ground);
    Light pool;
    for (const PointLight& lamp : scene_.points) {
        const Vec2 way = lamp.ground() - ground;
        if (way.x * way.x + way.y * way.y >= lamp.range * lamp.range) continue;
        const double away = way.length() / lamp.range;
        for (const LampRing& ring : lamp_rings) {
            if (away >= ring.radius) continue;
            if (const Light mine = pool_light(lamp, ring); mine.r > pool.r) pool = mine;
            break;
        }
    }
    return ground_color(ground) + pool * (0.5 * lamps());
}

Color Lighting::prop_light(Vec2 ground) const { return standing(ground).tint() * evening_tint(evening_things).tint(); }

Color Lighting::figure_light(Vec2 ground) const {
    const Light lit = standing(ground);
    return Light{std::max(lit.r, darkest_figure.r), std::max(lit.g, darkest_figure.g),
                 std::max(lit.b, darkest_figure.b)}
               .tint() *
           evening_tint(evening_figures).tint();
}

double Lighting::sun_shade() const {
    const auto& sun = scene_.sun;
    return night_ ? sun.shadow_opacity * sun.night_energy / sun.energy : sun.shadow_opacity;
}

// By day they would look like stains.
double Lighting::lamp_shade(const PointLight& lamp) const {
    constexpr double by_day = 1 / 6.0;
    return lamp.shadow_opacity * std::lerp(by_day, 1.0, lamps());
}

double Lighting::lamp_shade() const {
    double most = 0;
    for (const PointLight& lamp : scene_.throwing()) most = std::max(most, lamp_shade(lamp));
    return most;
}

}  // namespace game
