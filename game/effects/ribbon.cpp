#include "game/effects/ribbon.h"

#include <cmath>

#include "engine/base/blend.h"

namespace game {

using engine::lerp;
using engine::pi;
using engine::smooth;
using engine::Vec3;

engine::Result<AfterimagePolicy> AfterimagePolicy::load(const engine::Package& package) {
    return engine::read_document(
        package, "ports/weapon-afterimage-v11/policy-v1.json", [](const engine::JsonReader& json) {
            const auto count = [&](const char* key) { return static_cast<std::size_t>(json[key].integer()); };
            const engine::JsonReader palette = json["palette"];
            return AfterimagePolicy{.max_active_ms = json["maxActiveMs"].number(),
                                    .max_late_ms = json["maxLateMs"].number(),
                                    .trail_ms = json["trailMs"].number(),
                                    .punch_trail_ms = json["punchTrailMs"].number(),
                                    .melee_height = json["meleeHeightMeters"].number(),
                                    .punch_width = json["punchWidthFraction"].number(),
                                    .segments = static_cast<int>(json["segments"].integer()),
                                    .flight_ahead_ms = json["flightExtrapolationMs"].number(),
                                    .trail_meters = json["trailMeters"].number(),
                                    .impact_ms = json["impactMs"].number(),
                                    .max_flights = count("maxFlights"),
                                    .max_impacts = count("maxImpacts"),
                                    .max_effects = count("maxEffects"),
                                    .pixel_step = json["pixelStep"].number(),
                                    .violet = palette["violet"].color(),
                                    .mint = palette["mint"].color(),
                                    .core = palette["core"].color(),
                                    .mob = palette["enemy"].color(),
                                    .beam = palette["beam"].color()};
        });
}

std::optional<Ribbon> Ribbon::of(const AttackShape& shape, const CombatAction& action, double now,
                                 const AfterimagePolicy& policy, double kick_height) {
    const double active = action.active_end - action.active_at;
    if (shape.phase == CombatPhase::startup || shape.phase == CombatPhase::ready || now < action.active_at ||
        action.started_at > action.active_at || active < 0 ||
        (policy.version.only_short && active > policy.max_active_ms) || (action.hits_landing && !action.landing_at))
        return {};
    const double age = std::max(0.0, action.elapsed_ms(now) - (action.active_at - action.started_at));
    if (age > std::max(policy.max_late_ms, active)) return {};

    Ribbon ribbon{.shape = shape, .born = now - age, .lifetime = policy.trail_ms};
    if (shape.form == AttackShape::Form::corridor) ribbon.lifetime = std::max(policy.trail_ms, active + 180);
    if (shape.trace == AttackShape::Trace::thrust || shape.trace == AttackShape::Trace::limb)
        ribbon.lifetime = policy.punch_trail_ms;
    if (shape.trace != AttackShape::Trace::limb)
        ribbon.shape.origin.y += shape.form != AttackShape::Form::sector ? shape.height
                                 : shape.full_circle()                   ? 0
                                 : shape.by_foot                         ? kick_height
                                                                         : policy.melee_height;
    return ribbon;
}

void Ribbon::quads(std::vector<Vec3>& out, double age, int layer, const AfterimagePolicy& policy,
                   double frame_ms) const {
    out.clear();
    if (age < 0 || age >= lifetime) return;
    const double t = age / lifetime;
    const auto part = [&](double outer, double middle, double core) {
        return layer == 0 ? outer : layer == 1 ? middle : core;
    };
    if (shape.trace == AttackShape::Trace::limb) return limb(out, age, layer, frame_ms);
    if (shape.trace == AttackShape::Trace::thrust) return thrust(out, t, layer, policy.punch_width);
    if (shape.form == AttackShape::Form::sector) return arc(out, t, layer, policy.segments, policy.version.sharp);
    if (shape.form == AttackShape::Form::capsule) {  // the flash at the muzzle, in halves of its octagon
        const double r = std::clamp(shape.radius, 0.15, 0.7) * part(1, 0.65, 0.2);
        constexpr double arm = 0.6;  // metres: before the hand, not over the face
        const Vec3 hand(shape.direction.x * arm, 0, shape.direction.y * arm);
        for (const int first : {0, 4})
            for (const int corner : {0, 1, 3, 4}) out.push_back(hand + shape.radial(r, (first + corner) * pi / 4));
        return;
    }
    const double r = std::max(0.035, shape.form == AttackShape::Form::ray ? 0.075 : shape.radius) * part(1, 0.65, 0.18);
    out = {shape.ahead(0, -r), shape.ahead(shape.range, -r), shape.ahead(shape.range, r), shape.ahead(0, r)};
}

// Thickest in the middle. Where its ends aren't sharp each piece has one width, also around a full circle.
void Ribbon::arc(std::vector<Vec3>& out, double t, int layer, int segments, bool sharp) const {
    constexpr double widths[layers] = {0.23, 0.14, 0.045};
    const double progress = 0.16 + 0.84 * smooth(t / 0.46);
    const bool full = shape.full_circle();
    const double outer = shape.range * (full ? 0.78 + 0.22 * smooth(t / 0.22) : 1);
    double start = -pi, end = pi;
    if (!full && shape.trace == AttackShape::Trace::sweep) {
        end = lerp(shape.sweep_from, shape.sweep_to, progress);
        start = lerp(shape.sweep_from, end, 1 - progress);
    } else if (!full) {
        const double half = shape.angle / 2;
        end = lerp(-half, half, progress);
        start = std::max(-half, end - shape.angle * (0.35 + 0.65 * progress));
        if (shape.combo % 2) std::tie(start, end) = std::pair(-end, -start);
    }
    const double inner = std::max(shape.minimum, outer - shape.range * widths[layer] * (1 - 0.7 * t));
    const auto inside = [&](int i, double corner) {
        if (!sharp) return lerp(outer, inner, 0.3 + 0.7 * std::sin(pi * (i + 0.5) / segments));
        return lerp(outer, inner, full ? 1 : std::sin(pi * (i + corner) / segments));
    };
    for (int i = 0; i < segments; ++i) {
        const double a = lerp(start, end, double(i) / segments), b = lerp(start, end, (i + 1.0) / segments);
        out.insert(out.end(), {shape.radial(outer, a), shape.radial(outer, b), shape.radial(inside(i, 1), b),
                               shape.radial(inside(i, 0), a)});
    }
}

// Comes out ahead; blows in a row lean to alternate sides.
void Ribbon::thrust(std::vector<Vec3>& out, double t, int layer, double part) const {
    constexpr double slim[layers] = {1, 0.62, 0.22};
    const double reach = shape.range, tip = reach * (0.65 + 0.35 * smooth(t / 0.38));
    const double tail = std::max(shape.minimum, tip - 0.42 * reach);
    const double width = reach * part * slim[layer] * (1 - 0.55 * t), lean = (shape.combo % 2 ? 0.3 : -0.3) * width;
    const auto point = [&](double along, double aside) {
        const double far = std::hypot(along, aside), shorter = far > reach ? reach / far : 1;
        return shape.ahead(along * shorter, aside * shorter);
    };
    const Vec3 left = point(tip - width, lean + width), right = point(tip - width, lean - width);
    out = {point(tail, lean - 0.45 * width),
           right,
           left,
           point(tail, lean + 0.45 * width),
           right,
           point(tip, 0),
           left,
           left};
}

// Grows by a frame at a time and widens towards its newest end.
void Ribbon::limb(std::vector<Vec3>& out, double age, int layer, double frame_ms) const {
    constexpr double slim[layers] = {1, 0.6, 0.22};
    constexpr std::size_t most = 8;
    const double c = std::cos(shape.yaw), s = std::sin(shape.yaw);
    const auto world = [&](Vec3 p) { return shape.origin + Vec3(c * p.x + s * p.z, p.y, c * p.z - s * p.x); };
    const std::vector<Vec3>& path = shape.limb->points;
    const double progress = std::min(age / frame_ms + 1, double(path.size()) - 1);
    const std::size_t count = std::min(most, static_cast<std::size_t>(std::ceil(progress)));
    const double width = shape.limb->radius * slim[layer] * (1 - 0.55 * age / lifetime);
    for (std::size_t i = 0; i < count; ++i) {
        const double part = std::min(1.0, progress - double(i));
        const Vec3 a = world(path[i]), b = world(path[i] + (path[i + 1] - path[i]) * part), way = b - a;
        if (way.length() < 0.001) continue;
        Vec3 side(way.z, 0, -way.x);
        side = side.length() < 0.03 ? Vec3(c, 0, -s) : side * (1 / side.length());
        side = side * (width * (0.45 + 0.55 * double(i + 1) / std::max(1.0, std::ceil(progress))));
        out.insert(out.end(), {a - side, b - side, b + side, a + side});
    }
}

}  // namespace game
