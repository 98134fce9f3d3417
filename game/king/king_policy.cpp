#include "game/king/king_policy.h"

namespace game {
namespace {

constexpr engine::Color mint = engine::Color::rgb(0x9ef1c8);  // where one goes in; the others say: out

}  // namespace

engine::Result<KingPolicy> KingPolicy::load(const engine::Package& package) {
    return engine::read_document(package, "ports/king-slime-v1/policy-v1.json", [](const engine::JsonReader& json) {
        const engine::JsonReader boss = json["boss"];
        KingPolicy policy{.id = boss["id"].text(),
                          .health = static_cast<int>(boss["health"].integer()),
                          .body_radius = boss["bodyRadius"].number()};
        for (const engine::JsonReader& ability : boss["abilities"].members()) {
            Ability& made = policy.abilities[ability.key()];
            if (ability.has("range")) made.range = ability["range"].number();
            if (ability.has("angleDegrees")) made.arc = ability["angleDegrees"].number() * engine::pi / 180;
            if (ability.has("label")) made.label = ability["label"].text();
        }
        for (const char* key : {"tank", "dps", "healer"}) {
            const engine::JsonReader role = json["roles"][key];
            policy.roles.push_back({.key = key,
                                    .label = role["label"].text(),
                                    .skill = role["skill"].text(),
                                    .icon = role["icon"].text(),
                                    .description = role["description"].text()});
        }
        return policy;
    });
}

const KingPolicy::Role* KingPolicy::role(std::string_view key) const {
    const auto found = std::ranges::find(roles, key, &Role::key);
    return found == roles.end() ? nullptr : &*found;
}

std::optional<AttackShape> KingPolicy::warning(const KingCast& cast, double world_ms) const {
    const auto ability = abilities.find(cast.skill);
    const std::optional<engine::Vec2>& center = cast.skill == "gel_spit" ? cast.marker : cast.origin;
    if (ability == abilities.end() || !center) return {};
    AttackShape shape{.role = AttackRole::mob,
                      .phase = CombatPhase::startup,
                      .origin = {center->x, 0, center->y},
                      .direction = {0, 1},
                      .range = ability->second.range,
                      .angle = ability->second.arc.value_or(2 * engine::pi)};
    if (const double length = cast.direction.length(); length > 0.001) shape.direction = cast.direction / length;
    if (cast.skill == "royal_feast") shape.color = mint;
    if (cast.active_at > cast.started_at)
        shape.ripe = std::clamp((world_ms - cast.started_at) / (cast.active_at - cast.started_at), 0.0, 1.0);
    return shape;
}

std::string_view KingPolicy::advice(const KingState::Boss& boss, double world_ms) const {
    const auto ability = boss.cast ? abilities.find(boss.cast->skill) : abilities.end();
    if (ability != abilities.end() && !ability->second.label.empty()) return ability->second.label;
    if (boss.phase == "idle") return "World boss · Bring two friends";
    if (boss.phase == "dead") return "Defeated · moving to another clearing";
    return world_ms < boss.vulnerable_until ? "Attack the opening!" : "Keep moving · protect your party";
}

}  // namespace game
