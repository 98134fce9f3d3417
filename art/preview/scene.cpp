#include "art/preview/scene.h"

namespace art::preview {
namespace {

std::uint32_t colour_text(const engine::Json& text) {
    return static_cast<std::uint32_t>(std::stoul(text.get<std::string>().substr(1), nullptr, 16));
}

Vec3 vector(const engine::Json& v) { return {v.at(0).get<double>(), v.at(1).get<double>(), v.at(2).get<double>()}; }

constexpr double full_light = 0.8 + 0.8 * 0.5735764;

}  // namespace

Rgb rgb(std::uint32_t hex) { return {(hex >> 16 & 255) / 255.0, (hex >> 8 & 255) / 255.0, (hex & 255) / 255.0}; }
std::uint32_t hex(Rgb c) {
    auto byte = [](double v) { return static_cast<std::uint32_t>(std::clamp(v, 0.0, 1.0) * 255 + 0.5); };
    return opaque(byte(c.r) << 16 | byte(c.g) << 8 | byte(c.b));
}
Rgb mix(Rgb a, Rgb b, double t) { return a * (1 - t) + b * t; }

Camera::Camera(Tray& tray, double x, double z, int turned)
    : view(View::read(tray.json(view_file))),
      focus_x(x),
      focus_z(z),
      quarter(turned),
      c_(cosine(90 * turned)),
      s_(sine(90 * turned)) {
    const engine::Json policy = tray.json("ports/pixel-horizon-camera-v1/policy-v1.json");
    focal = policy.at("focalMeters"), near = policy.at("nearMeters");
    fog_start = policy.at("fogStartMeters"), fog_end = policy.at("fogEndMeters");
    fog[0] = colour_text(policy.at("dayGround")), fog[1] = colour_text(policy.at("nightGround"));
    horizon = anchor_y - 2 * view.pixels_per_metre * focal * view.sin_pitch / view.cos_pitch;
}

Vec3 Camera::local(double x, double z) const {
    const double dx = x - focus_x, dz = z - focus_z;
    return {c_ * dx - s_ * dz, 0, s_ * dx + c_ * dz};
}

Spot Camera::project(double x, double height, double z) const {
    const Vec3 g = local(x, z);
    const double away = focal - view.cos_pitch * g.z - view.sin_pitch * height, flat = focal - view.cos_pitch * g.z;
    if (away < near || flat < near) return {};
    const double k = 2 * view.pixels_per_metre * focal / away;
    return {anchor_x + g.x * k, anchor_y + (view.sin_pitch * g.z - view.cos_pitch * height) * k, focal / flat};
}

Vec3 Camera::ground(double x, double y) const {
    const double ppm = 2 * view.pixels_per_metre, s = (y - anchor_y) / (ppm * view.sin_pitch);
    const double v = focal * s / (focal + view.cos_pitch * s),
                 u = (x - anchor_x) * (focal - view.cos_pitch * v) / (ppm * focal);
    return {focus_x + c_ * u + s_ * v, 0, focus_z - s_ * u + c_ * v};
}

Light::Light(Tray& tray, bool dark) : night(dark) {
    const engine::Json scene = tray.json("ports/pose-lighting-v1/scene-v2.json");
    const engine::Json &sun = scene.at("sun"), &ambient = scene.at("ambient"), &at_night = scene.at("night");
    ray = vector(sun.at("direction"));
    const double energy = night ? at_night.at("sunEnergy") : sun.at("energy");
    shade = sun.at("shadowOpacity").get<double>() * energy / sun.at("energy").get<double>();
    const Rgb around = night
                           ? rgb(colour_text(at_night.at("ambientColor"))) * at_night.at("ambientEnergy").get<double>()
                           : rgb(colour_text(ambient.at("color"))) * ambient.at("energy").get<double>();
    base_ = (around + rgb(colour_text(sun.at("color"))) * (energy * std::max(0.0, -ray.y))) * (1 / full_light);
    for (const engine::Json& p : scene.at("points"))
        lamps.push_back({vector(p.at("position")), rgb(colour_text(p.at("color"))) * p.at("energy").get<double>(),
                         p.at("rangeMeters")});
}

// Three flat rings. Where pools meet the stronger counts and not the sum, so that their outlines never cross.
Rgb Light::pool(Vec3 p) const {
    Rgb best;
    for (const Lamp& l : lamps) {
        const double dx = p.x - l.at.x, dz = p.z - l.at.z;
        const double d = std::sqrt(dx * dx + dz * dz) / l.range + 0.04 * noise(p.x * 5, p.z * 5, 77);
        const Rgb c = l.colour * (d < 0.2 ? 0.9 : d < 0.42 ? 0.55 : d < 0.68 ? 0.24 : 0);
        if (night && c.r > best.r) best = c;
    }
    return best * 3.2;
}

Rgb Light::ground(double x, double z) const {
    Rgb c = base_;
    for (const Lamp& l : lamps) {
        const double d = (l.at - Vec3{x, 0, z}).length(), left = std::max(0.0, 1 - d / l.range);
        c = c + l.colour * (l.at.y / std::max(0.01, d) * left * left / full_light);
    }
    return {std::min(c.r, 1.5), std::min(c.g, 1.5), std::min(c.b, 1.5)};
}

}  // namespace art::preview
