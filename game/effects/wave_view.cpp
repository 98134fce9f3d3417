#include "game/effects/wave_view.h"

#include <cmath>

#include "engine/canvas/shipped_pictures.h"
#include "game/view/draw_order.h"

namespace game {

using engine::pi;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char policy_file[] = "ports/bankai-ranged-v1/effect-policy-v1.json";
constexpr char atlas_file[] = "ports/bankai-ranged-v1/assets/slash-atlas-v1.png";
constexpr double loop_ms = 90;

}  // namespace

engine::Result<WaveView::Parts> WaveView::Parts::load(const engine::Package& package) {
    auto parts = engine::read_document(package, policy_file, [](const engine::JsonReader& json) {
        const std::string ability = json["abilityId"].text();
        return Parts{.ability_id = ability,
                     .skill = ability + "-",
                     .max_flights = static_cast<std::size_t>(json["maxFlights"].integer()),
                     .max_impacts = static_cast<std::size_t>(json["maxImpacts"].integer()),
                     .impact_ms = json["impactMs"].number(),
                     .appearance_ms = json["appearanceMs"].number(),
                     .ahead_ms = json["visualExtrapolationMs"].number(),
                     .cell = json["cellPixels"].number()};
    });
    if (!parts) return parts;
    const auto atlas = engine::read_texture(package, atlas_file);
    if (!atlas) return engine::Error{atlas.error()};
    parts->atlas = *atlas;
    return parts;
}

void WaveView::read() {
    for (const CombatEvent& event : combat_.news())
        if (event.skill.starts_with(parts_.skill) && (event.kind == "hit" || event.kind == "pulse-block") &&
            rings_.size() < parts_.max_impacts)
            rings_.push_back({event.position, event.at});
}

void WaveView::draw(const engine::Painter& painter, const Moment& now) {
    std::size_t drawn = 0;
    for (const auto& [id, fighter] : combat_.fighters()) {
        if (fighter.state.flights.empty() || !live_.feet_of(id)) continue;  // on another floor, say
        for (const Flight& flight : fighter.state.flights)
            if (flight.ability_id == parts_.ability_id && now.world_ms >= flight.launched_at &&
                now.world_ms <= flight.expires_at && drawn++ < parts_.max_flights)
                draw_wave(painter.at(order::waves), flight, now);
    }

    std::erase_if(rings_, [&](const Ring& ring) { return now.world_ms - ring.at >= parts_.impact_ms; });
    art_.begin(painter.at(order::waves), now);
    constexpr int corners = 15;
    for (const Ring& ring : rings_) {
        if (!art_.shows(ring.position)) continue;
        const double t = std::clamp((now.world_ms - ring.at) / parts_.impact_ms, 0.0, 1.0),
                     radius = (4 + 20 * t) * art_.scale(ring.position);
        const Vec2 center = art_.at(ring.position);
        const auto corner = [&](int i) {
            return center + Vec2(std::cos(2 * pi * i / corners), std::sin(2 * pi * i / corners)) * radius;
        };
        for (int i = 0; i < corners; ++i)
            art_.line(corner(i), corner(i + 1), 1, engine::Color{0.6f, 1, 0.78f, static_cast<float>(1 - t)});
    }
    art_.end();
}

void WaveView::draw_wave(engine::Painter painter, const Flight& flight, const Moment& now) const {
    const Vec3 head = flight.origin + flight.direction * flight.distance(now.world_ms, parts_.ahead_ms);
    const double size = parts_.cell * now.screen.sprite_scale(now.place.local(head)),
                 age = now.world_ms - flight.launched_at;
    if (size <= 0) return;
    const int column = age < parts_.appearance_ms ? std::min(3, static_cast<int>(age / parts_.appearance_ms * 4))
                                                  : 3 + static_cast<int>(age / loop_ms) % 3;
    const double yaw = std::atan2(flight.direction.x, flight.direction.z) - now.view().view_angle();
    const int row = static_cast<int>(engine::positive_modulo(std::round(yaw / (pi / 4)), facing_count));
    const Vec2 at = now.pixel(head);
    painter.region(parts_.atlas, {column * parts_.cell, row * parts_.cell, parts_.cell, parts_.cell},
                   {at.x - size / 2, at.y - size / 2, size, size});
}

}  // namespace game
