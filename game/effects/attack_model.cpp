#include "game/effects/attack_model.h"

#include <cmath>

namespace game {

using engine::pi;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr char policy_file[] = "ports/attack-indicator-v1/policy-v3.json";
constexpr char pulse_file[] = "ports/attack-indicator-v1/pulse-source-v1.json";
constexpr char limbs_file[] = "ports/combat-flow-v1/body-hitpaths-v3.json";
constexpr double muzzle_height = 0.7, muzzle_forward = 0.45;  // metres

AttackShape::Form form_named(const engine::JsonReader& json) {
    const std::string shape = json.text();
    if (shape == "annular-sector") return AttackShape::Form::sector;
    if (shape == "rectangular-corridor") return AttackShape::Form::corridor;
    if (shape == "capsule-corridor") return AttackShape::Form::capsule;
    if (shape != "aim-ray") json.refuse("is no shape");
    return AttackShape::Form::ray;
}

AttackModel::Policy read_policy(const engine::JsonReader& json) {
    AttackModel::Policy policy{.fill_fraction = json["fillFraction"].number(),
                               .outline_pixels = json["outlinePixels"].number(),
                               .max_range = json["maxRangeMeters"].number(),
                               .max_entities = static_cast<std::size_t>(json["maxEntities"].integer()),
                               .arc_segments = static_cast<int>(json["arcSegments"].integer())};
    const engine::JsonReader bindings = json["geometryBindings"], beam = bindings["beam"];
    for (const auto& binding : bindings.members()) policy.forms[binding.key()] = form_named(binding["shape"]);
    policy.beam_side_padding = beam["contactLateralPaddingMeters"].number();
    policy.beam_end_padding = beam["contactEndPaddingMeters"].number();
    constexpr std::array<const char*, 3> roles = {"self", "peer", "enemy"};
    for (std::size_t i = 0; i < roles.size(); ++i) {
        const engine::JsonReader style = json["styles"][roles[i]];
        policy.styles[i] = {style["color"].color(), style["activeColor"].color()};
    }
    using enum CombatPhase;
    for (const auto& [phase, name] : {std::pair{ready, "ready"},
                                      {hitstop, "hitstop"},
                                      {startup, "startup"},
                                      {active, "active"},
                                      {recovery, "recovery"}})
        policy.phase_opacity[static_cast<std::size_t>(phase)] = static_cast<float>(json["phaseOpacity"][name].number());
    return policy;
}

std::map<std::string, LimbPath, std::less<>> read_limbs(const engine::JsonReader& json) {
    std::map<std::string, LimbPath, std::less<>> limbs;
    for (const auto& curve : json["curves"].members()) {
        LimbPath& limb = limbs[curve.key()];
        limb.radius = curve["radius"].number();
        limb.bound = json["bounds"][curve.key()].number();
        for (const auto& frame : curve["frames"].items()) {
            if (limb.points.empty()) limb.points.push_back(frame["a"].vec3());
            limb.points.push_back(frame["b"].vec3());
        }
        if (limb.points.empty()) curve.refuse("has no frames");
    }
    return limbs;
}

double radians(double degrees) { return degrees * pi / 180; }

}  // namespace

engine::Result<AttackModel> AttackModel::load(const engine::Package& package) {
    engine::Documents documents(package);
    AttackModel model;
    model.policy_ = documents.read(policy_file, [](const engine::JsonReader& json) { return read_policy(json); });
    model.pulse_ = documents.read(pulse_file, [](const engine::JsonReader& json) {
        return AbilityVariant::Projectile{json["radius"].number(), json["originHeight"].number(),
                                          json["airPitchRadians"].number()};
    });
    model.limbs_ = documents.read(limbs_file, [](const engine::JsonReader& json) { return read_limbs(json); });
    return documents.done(std::move(model));
}

std::optional<AttackShape> AttackModel::shape(const Entity& entity, const CombatRules& rules, double now,
                                              bool weapons) const {
    using enum CombatPhase;
    const CombatState& state = entity.state;
    const bool acts = state.acts(now);
    if (!state.alive() || (!acts && !entity.preview)) return {};
    const CombatPhase phase = CombatClock::phase(state, now);
    if (phase == down || phase == stagger || phase == guard || phase == dodge) return {};

    std::optional<AttackShape> shape;
    if (acts && state.action->range && state.action->cone_degrees)  // an enemy says itself what it covers
        shape = AttackShape{.range = *state.action->range, .angle = radians(*state.action->cone_degrees)};
    else
        shape = by_player(entity, rules, acts, weapons);
    if (!shape || !(shape->range > 0 && shape->range <= policy_.max_range) || shape->minimum > shape->range ||
        !(shape->angle > 0 && shape->angle <= 2 * pi + 0.00001))
        return {};

    shape->role = entity.role;
    shape->phase = phase;
    if (entity.role == AttackRole::mob && phase == startup) {
        const CombatAction& action = *state.action;
        shape->ripe = (now - action.started_at) / std::max(1.0, action.active_at - action.started_at);
    }
    const double yaw = acts && state.action->yaw ? *state.action->yaw : entity.yaw;
    Vec2 direction = acts ? state.action->direction : Vec2();
    if (direction.length() < 0.01) direction = {std::sin(yaw), std::cos(yaw)};
    shape->direction = direction / direction.length();
    const Vec3 place = entity.position;
    if (!std::isfinite(shape->direction.x + shape->direction.y + place.x + place.y + place.z)) return {};
    shape->origin = place + Vec3(shape->direction.x, 0, shape->direction.y) * shape->forward;
    shape->yaw = yaw;
    return shape;
}

std::optional<AttackShape> AttackModel::by_player(const Entity& entity, const CombatRules& rules, bool acts,
                                                  bool weapons) const {
    const CombatAction* action = entity.state.action ? &*entity.state.action : nullptr;
    const Ability* ability = acts ? rules.abilities().find(action->ability_id, action->weapon_kind) : entity.preview;
    if (ability && !weapons) ability = rules.abilities().listed(ability->id);
    if (!ability) return {};
    const auto form = policy_.forms.find(ability->handler);
    if (form == policy_.forms.end()) return {};
    const bool in_air = acts ? action->in_air : entity.airborne;
    const AbilityVariant& variant = ability->variant(in_air);
    AttackShape shape{.form = form->second,
                      .range = variant.range,
                      .minimum = variant.minimum_range,
                      .angle = radians(variant.facing_degrees),
                      .combo = action ? action->combo : 0};

    if (ability->handler == "pulse") {
        const AbilityVariant::Projectile& shot = variant.projectile ? *variant.projectile : pulse_;
        shape.radius = shot.radius;
        shape.height = shot.origin_height;
        shape.pitch = in_air ? shot.air_pitch : 0;
    } else if (ability->handler == "beam") {
        shape.radius = std::max(0.05, variant.beam_radius) + policy_.beam_side_padding;
        shape.height = variant.beam_height;
        shape.forward = variant.beam_forward;
        shape.end_padding = policy_.beam_end_padding;
        if (acts && action->beam_length) shape.range = std::min(shape.range, std::max(0.0, *action->beam_length));
    } else if (ability->handler == "projectile") {
        shape.height = muzzle_height;
        shape.forward = muzzle_forward;
    } else if (ability->handler == "melee" && weapons) {
        const std::string_view weapon = acts && !action->weapon_kind.empty() ? std::string_view(action->weapon_kind)
                                        : !ability->source.inventory_kind.empty() ? ability->source.inventory_kind
                                                                                  : std::string_view("unarmed");
        const WeaponProfile& profile = rules.abilities().weapon(weapon);
        const bool light = ability->verb == "light",
                   fists = weapon == "unarmed" || !rules.abilities().has_weapon(weapon);
        shape.by_hand = true;
        shape.light_sword = weapon == "lightsaber";
        const Vec2 arc = profile.arcs[light ? static_cast<std::size_t>(shape.combo) : 3];
        shape.sweep_from = radians(arc.x), shape.sweep_to = radians(arc.y);
        shape.trace = shape.full_circle()       ? AttackShape::Trace::ring
                      : fists || arc.x == arc.y ? AttackShape::Trace::thrust
                                                : AttackShape::Trace::sweep;
        if (ability->id == "kick") {
            shape.by_foot = true;
            shape.trace = AttackShape::Trace::thrust;
        }
        const auto limb = action ? limbs_.find(action->limb_clip) : limbs_.end();
        if (limb != limbs_.end() && !shape.full_circle()) {
            shape.trace = AttackShape::Trace::limb;
            shape.limb = &limb->second;
            shape.range = std::max(shape.range, limb->second.bound);
        }
    }
    return shape;
}

void AttackShape::outline(std::vector<Vec3>& out, int segments) const {
    out.clear();
    if (form == Form::ray) {
        out = {origin, ahead(range, 0)};
    } else if (form == Form::corridor) {
        out = {ahead(-end_padding, -radius), ahead(range + end_padding, -radius), ahead(range + end_padding, radius),
               ahead(-end_padding, radius)};
    } else if (form == Form::capsule) {
        const int half = segments / 2;
        for (const double end : {1.0, 0.0})  // the far cap, then the near one
            for (int i = 0; i <= half; ++i) {
                const double a = -pi / 2 + pi * i / half + pi * (1 - end);
                out.push_back(ahead(range * end + std::cos(a) * radius, std::sin(a) * radius));
            }
    } else {
        const bool closed = full_circle();
        const int points = closed && minimum <= 0 ? segments : segments + 1;
        for (int i = 0; i < points; ++i) out.push_back(radial(range, angle * (double(i) / segments - 0.5)));
        if (minimum > 0)
            for (int i = segments; i >= 0; --i) out.push_back(radial(minimum, angle * (double(i) / segments - 0.5)));
        else if (!closed)
            out.push_back(origin);
    }
}

}  // namespace game
