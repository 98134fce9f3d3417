#include "game/effects/attack_view.h"

#include <cmath>

#include "engine/base/blend.h"
#include "game/live/pose_clocks.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Color;
using engine::pi;
using engine::Vec2;
using engine::Vec3;

namespace {

// Under all that stands, and over it.
constexpr double below_faces = 0.25;  // metres from where a hit is told
constexpr double same_blow_ms = 100;  // as it was guessed, and as the world times it

constexpr Color light_sword[] = {Color::rgb(0x7a57bd), Color::rgb(0xae8ae2)};  // as the crescent of its blade

double yaw_in(Vec2 direction) { return std::atan2(direction.x, direction.y); }

using Crossed = ArtLayer::Manner::Crossed;

ArtLayer::Manner on_ground(const AfterimageVersion& version) {
    return {version.checks ? Crossed::dropped : Crossed::filled, version.cuts, version.from_floor};
}
ArtLayer::Manner above_it(const AfterimageVersion& version) {
    return {version.hulls ? Crossed::as_hull : Crossed::filled, true, version.from_floor};
}

}  // namespace

AttackView::AttackView(const CombatController& combat, const LiveController& live, Parts parts)
    : combat_(combat),
      live_(live),
      parts_(std::move(parts)),
      ground_(on_ground(parts_.afterimages.version)),
      lights_(above_it(parts_.afterimages.version)) {}

void AttackView::read() {
    for (const CombatEvent& event : combat_.news()) {
        if (event.kind != "hit" || impacts_.size() >= parts_.afterimages.max_impacts) continue;
        if (std::isfinite(event.position.x + event.position.y + event.position.z))
            impacts_.push_back({event.position - Vec3(0, below_faces, 0), combat_.world_ms(),
                                combat_.fighter(event.target_id) != nullptr});
    }
}

void AttackView::clear() {
    shapes_.clear();
    trails_.clear();
    impacts_.clear();
}

void AttackView::update(const Moment& moment) {
    const Place& place = moment.place;
    if (parts_.afterimages.version.from_floor ? place_ != place.id || floor_ != place.floor.id
                                              : origin_ != place.origin) {
        clear();
        place_ = place.id, floor_ = place.floor.id, origin_ = place.origin;
    }
    const double now = moment.world_ms;
    shapes_.clear();
    const OwnCharacter& own = live_.own();
    if (own.spawned()) {
        const Vec3 feet = own.position();
        const CombatAccess& access = combat_.access();
        const bool on_foot = own.avatar().loadout().mobility == Mobility::ground;
        add("",
            {.role = AttackRole::self,
             .state = combat_.own(),
             .position = {feet.x, own.airborne() ? live_.contact().support(feet) : feet.y, feet.z},
             .yaw = yaw_in(direction_of(own.rotation())),
             .preview = on_foot && combat_.mob_within(striking_distance)
                            ? combat_.rules().abilities().resolve(combat_.primary_verb(), access)
                            : nullptr,
             .airborne = own.airborne()},
            now);
    }
    // However many strike, what threatens the player is seen.
    const std::size_t most = parts_.model.policy().max_entities - combat_.threats().size();
    for (const auto& peer : live_.peers().list()) {
        if (shapes_.size() >= most) break;
        if (const CombatState* state = combat_.fighter(peer->actor_id))
            add(peer->actor_id,
                {.role = AttackRole::peer,
                 .state = *state,
                 .position = peer->position,
                 .yaw = yaw_in(direction_of(peer->track.step().rotation))},
                now);
    }
    for (const CombatMob* mob : combat_.threats())
        add(mob->id, {.role = AttackRole::mob, .state = mob->state, .position = mob->position, .yaw = mob->rotation},
            now);
    const auto over = [&](double born, double lifetime) { return now - born >= lifetime; };
    std::erase_if(trails_, [&](const Trail& t) { return over(t.ribbon.born, t.ribbon.lifetime); });
    std::erase_if(impacts_, [&](const Impact& i) { return over(i.at, parts_.afterimages.impact_ms); });
}

void AttackView::add(std::string_view actor_id, const AttackModel::Entity& entity, double now) {
    const auto shape = parts_.model.shape(entity, combat_.rules(), now, parts_.afterimages.version.weapons);
    if (!shape) return;
    shapes_.push_back(*shape);
    if (entity.state.acts(now)) add_trail(actor_id, *shape, *entity.state.action, now);
}

// It stays where the blow began, while the fighter goes on.
void AttackView::add_trail(std::string_view actor_id, const AttackShape& shape, const CombatAction& action,
                           double now) {
    auto ribbon = Ribbon::of(shape, action, now, parts_.afterimages, combat_.rules().abilities().kick_height());
    if (!ribbon) return;
    const auto known = std::find_if(trails_.begin(), trails_.end(), [&](const Trail& trail) {
        return trail.actor_id == actor_id && std::abs(trail.started_at - action.started_at) < same_blow_ms;
    });
    if (known != trails_.end()) {
        ribbon->shape.origin = known->ribbon.shape.origin;
        known->ribbon = *ribbon;
    } else if (now - ribbon->born < ribbon->lifetime && trails_.size() < parts_.afterimages.max_effects) {
        trails_.push_back({std::string(actor_id), action.started_at, *ribbon});
    }
}

void AttackView::draw(const engine::Painter& painter, const Moment& moment, bool hidden) {
    const double now = moment.world_ms;
    find_flights(now);
    ground_.begin(painter.at(order::on_ground), moment);
    for (const AttackShape& shape : shapes_) draw_ground(shape);
    for (const auto& [flight, ability] : flights_) draw_pool(*flight, now);
    ground_.end();

    lights_.begin(painter.at(order::blows), moment,
                  std::max(1, static_cast<int>(parts_.afterimages.pixel_step / ScreenMapping::art_pixel)));
    if (hidden)
        for (AttackShape shape : shapes_) {
            if (shape.role != AttackRole::mob) continue;
            draw_edge(lights_, shape);
            shape.range *= std::sqrt(shape.ripe);  // it strikes when the inner one has grown as large
            if (shape.form == AttackShape::Form::sector && shape.range > shape.minimum) draw_edge(lights_, shape);
        }
    for (const Trail& trail : trails_) draw_trail(trail.ribbon, now);
    for (const auto& [flight, ability] : flights_) draw_flight(*flight, *ability, now);
    for (const Impact& impact : impacts_) draw_impact(impact, now);
    lights_.end();
}

Color AttackView::color_of(const AttackShape& shape) const {
    const AttackModel::Policy& policy = parts_.model.policy();
    const AttackModel::Style& style = policy.styles[static_cast<std::size_t>(shape.role)];
    return shape.color.value_or(shape.phase == CombatPhase::active ? style.active : style.color)
        .faded(policy.phase_opacity[static_cast<std::size_t>(shape.phase)]);
}

void AttackView::draw_ground(const AttackShape& shape) {
    const Color fill = color_of(shape).faded(static_cast<float>(parts_.model.policy().fill_fraction));
    if (shape.form == AttackShape::Form::sector) {
        fill_sector(shape, shape.range, fill);
        if (shape.ripe > 0) fill_sector(shape, shape.range * std::sqrt(shape.ripe), fill);  // it strikes when full
    } else if (shape.form != AttackShape::Form::ray) {
        shape.outline(points_, parts_.model.policy().arc_segments);
        for (std::size_t i = 0, last = points_.size() - 1; i < last; ++i, --last)  // across, from one end to the other
            if (i + 1 < last) ground_.quad({points_[i], points_[i + 1], points_[last - 1], points_[last]}, fill);
    }
    draw_edge(ground_, shape);
}

void AttackView::draw_edge(ArtLayer& layer, const AttackShape& shape) {
    const AttackModel::Policy& policy = parts_.model.policy();
    const Color line = color_of(shape);
    const double width = policy.outline_pixels / ScreenMapping::art_pixel;
    shape.outline(points_, policy.arc_segments);
    if (shape.form != AttackShape::Form::sector || !shape.full_circle() || shape.minimum <= 0)
        return layer.edge(points_, width, line, points_.size() > 2);
    const std::size_t half = points_.size() / 2;  // two circles
    layer.edge(std::span(points_).first(half - 1), width, line, true);
    layer.edge(std::span(points_).subspan(half + 1), width, line, true);
}

void AttackView::fill_sector(const AttackShape& shape, double range, Color color) {
    const int cells = parts_.model.policy().arc_segments;
    band_.clear();
    for (int i = 0; i <= cells; ++i) {
        const double turn = shape.angle * (double(i) / cells - 0.5);
        band_.push_back(shape.radial(std::max(range, shape.minimum), turn));
        band_.push_back(shape.radial(shape.minimum, turn));
    }
    ground_.band(band_, color);
}

void AttackView::draw_trail(const Ribbon& ribbon, double now) {
    const AfterimagePolicy& policy = parts_.afterimages;
    constexpr double brightest = 0.94, fades_from = 0.35;  // of its opacity, and of its life
    const double age = now - ribbon.born,
                 alpha = brightest * (1 - engine::smooth((age / ribbon.lifetime - fades_from) / (1 - fades_from)));
    const bool mob = ribbon.shape.role == AttackRole::mob;
    const Color middle = ribbon.shape.form == AttackShape::Form::corridor ? policy.beam : policy.mint;
    const bool violet = ribbon.shape.light_sword;
    const std::pair<Color, double> layers[] = {{mob      ? policy.mob
                                                : violet ? light_sword[0]
                                                         : policy.violet,
                                                0.38},
                                               {mob      ? policy.mob
                                                : violet ? light_sword[1]
                                                         : middle,
                                                0.82},
                                               {policy.core, 1}};
    for (int layer = 0; layer < Ribbon::layers; ++layer) {
        ribbon.quads(points_, age, layer, policy, combat_.rules().book().frame_ms());
        const Color color = layers[layer].first.faded(static_cast<float>(alpha * layers[layer].second));
        for (std::size_t i = 0; i + 3 < points_.size(); i += 4)
            lights_.quad({points_[i], points_[i + 1], points_[i + 2], points_[i + 3]}, color);
    }
}

void AttackView::find_flights(double now) {
    flights_.clear();
    for (const auto& [id, fighter] : combat_.fighters()) {
        if (fighter.state.flights.empty() || !live_.feet_of(id)) continue;  // on another floor, say
        for (const Flight& flight : fighter.state.flights) {
            if (now < flight.launched_at || now > flight.expires_at) continue;
            const Ability* ability = combat_.rules().abilities().find(flight.ability_id);
            if (ability && ability->handler == "pulse" && flights_.size() < parts_.afterimages.max_flights)
                flights_.emplace_back(&flight, ability);
        }
    }
}

void AttackView::draw_pool(const Flight& flight, double now) {
    constexpr double height = 0.9;  // metres, at which it flies
    constexpr int corners = 16;
    const Vec3 head = flight.origin + flight.direction * flight.distance(now, parts_.afterimages.flight_ahead_ms);
    const AttackShape pool{.origin = head - Vec3(0, height, 0), .direction = {0, 1}, .angle = 2 * pi};
    for (const double radius : {0.55, 0.95}) {
        band_.clear();
        for (int i = 0; i <= corners; ++i) {
            band_.push_back(pool.radial(radius, 2 * pi * i / corners));
            band_.push_back(pool.origin);
        }
        ground_.band(band_, parts_.afterimages.mint.faded(0.16f));
    }
}

void AttackView::draw_flight(const Flight& flight, const Ability& ability, double now) {
    const AfterimagePolicy& policy = parts_.afterimages;
    const AbilityVariant& variant = ability.variant(flight.direction.y < -0.01);
    const double radius = (variant.projectile ? *variant.projectile : parts_.model.pulse()).radius;
    const double distance = flight.distance(now, policy.flight_ahead_ms);
    const Vec3 forward = flight.direction;
    Vec3 side(forward.z, 0, -forward.x);
    if (side.length() < 0.001) return;
    side = side * (1 / side.length());
    const auto point = [&](double along, double aside) { return flight.origin + forward * along + side * aside; };

    const double tail = std::max(0.0, distance - policy.trail_meters);
    for (int i = 0; i < 4; ++i) {  // brighter and wider towards the head
        const double a = engine::lerp(tail, distance, i / 4.0), b = engine::lerp(tail, distance, (i + 1) / 4.0);
        const double w = radius * (0.15 + 0.35 * (i + 1) / 4);
        lights_.quad({point(a, -w), point(b, -w), point(b, w), point(a, w)},
                     policy.mint.faded(0.12f + 0.15f * float(i)));
    }
    if (ability.id == "tamrik-bankai-wave") return;  // its head is a picture
    const double tip = std::min(0.18, std::max(0.0, flight.range - distance)), back = std::min(0.35, distance);
    for (const auto& [part, color] : {std::pair{1.0, policy.violet}, {0.7, policy.mint}, {0.35, policy.core}})
        lights_.quad({point(distance, radius * part), point(distance + tip * part, 0), point(distance, -radius * part),
                      point(distance - back * part, 0)},
                     color);
}

// A star flashes, thins out, and bursts into shards.
void AttackView::draw_impact(const Impact& impact, double now) {
    constexpr double flashes_ms = 50, shines_ms = 110;
    constexpr Color rim = Color::rgb(0x0b1325), white = Color::rgb(0xfff8ee), gold = Color::rgb(0xf7d271);
    const double since = now - impact.at;
    if (since < 0 || !lights_.shows(impact.position)) return;
    const Color hot = impact.hurts ? parts_.afterimages.mob : gold;
    const Vec2 at = lights_.at(impact.position), middle{std::round(at.x), std::round(at.y)};
    const double scale = lights_.scale(impact.position);  // as of whoever is struck
    const auto sized = [scale](double length) { return static_cast<int>(std::round(length * scale)); };
    if (since < flashes_ms) {
        draw_star(middle, sized(12), sized(4) | 1, rim, 1);
        return draw_star(middle, sized(12), sized(4) | 1, white);
    }
    const double part = (since - flashes_ms) / (parts_.afterimages.impact_ms - flashes_ms);
    const int far = sized(7 + 9 * part), side = sized(2) | 1;
    for (const int x : {-1, 1})
        for (const int y : {-1, 1}) {
            const Vec2 shard = middle + Vec2(x, y) * far, tail = shard - Vec2(x, y) * sized(2);
            lights_.box(shard.x - side / 2, shard.y - side / 2, side, side, hot);
            lights_.box(tail.x, tail.y, 1, 1, hot);
        }
    if (since >= shines_ms) return;
    draw_star(middle, sized(17), sized(2) | 1, hot);
    draw_star(middle, sized(11), 1, white);
}

// Four rays that end in a point. `wide`: in the middle, an odd number of pixels; `rim`: so many more around all of it.
void AttackView::draw_star(Vec2 middle, int arm, int wide, Color color, int rim) {
    for (int across = wide; across > 0; across -= 2) {
        const int far = arm * (wide + 2 - across) / (wide + 1) + rim, half = across / 2 + rim;
        lights_.box(middle.x - far, middle.y - half, 2 * far + 1, 2 * half + 1, color);
        lights_.box(middle.x - half, middle.y - far, 2 * half + 1, 2 * far + 1, color);
    }
}

}  // namespace game
