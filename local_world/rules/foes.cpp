#include "local_world/rules/foes.h"

#include "engine/base/json.h"

namespace local_world {
namespace {

constexpr std::int64_t poise_returns_after_msec = 2000;
constexpr float middle = 0.6f;  // metres up: where a body is hit

}  // namespace

std::string_view kind_of(const Foe& foe) {
    const std::string_view id = foe.id;
    const std::size_t begin = id.find(':') + 1;
    return id.substr(begin, id.find(':', begin) - begin);
}

Foes::Foes(World& world, CombatEvents& events) : world_(world), events_(events) {}

Foe& Foes::add(Foe foe) {
    foe.health = foe.max_health;
    foe.poise = foe.max_poise;
    Foe& added = *foes_.emplace_back(std::make_unique<Foe>(std::move(foe)));
    tell(added);
    return added;
}

void Foes::remove(const Foe& foe) {
    world_.tables.warnings.erase(foe.id);
    world_.tables.mobs.erase(foe.id);
    std::erase_if(foes_, [&foe](const auto& other) { return other.get() == &foe; });
}

void Foes::tell(const Foe& foe) {
    const MobRow* last = world_.tables.mobs.find(foe.id);
    // A game ignores what isn't newer than what it has.
    const std::int64_t at = std::max(world_.now(), last ? last->updated_at + 1 : 0);
    world_.tables.mobs.put({foe.id, foe.place, foe.rotation, foe.health, foe.max_health, foe.life, foe.hit_at,
                            foe.hop_at, foe.attack_at, at});
}

Foe* Foes::find(std::string_view id) const {
    const auto found = std::ranges::find(foes_, id, &Foe::id);
    return found == foes_.end() ? nullptr : found->get();
}

int Foes::strike(const Blow& blow, std::vector<std::string>& already) {
    std::vector<Foe*> hit_foes;
    for (const auto& foe : foes_)
        if (foe->alive() && blow.patch.covers(foe->place, foe->body) &&
            std::ranges::find(already, foe->id) == already.end())
            hit_foes.push_back(foe.get());
    if (blow.stops && hit_foes.size() > 1) {
        const auto distance = [&](const Foe* foe) { return distance_between(foe->place, blow.patch.from); };
        hit_foes = {*std::ranges::min_element(hit_foes, {}, distance)};
    }
    for (Foe* foe : hit_foes) {
        already.push_back(foe->id);
        hit(*foe, blow);
    }
    return static_cast<int>(hit_foes.size());
}

void Foes::hit(Foe& foe, const Blow& blow) {
    const std::int64_t now = world_.now();
    if (foe.attackers.empty() || now - foe.attackers.back().last_at >= poise_returns_after_msec)
        foe.poise = foe.max_poise;
    Foe::Attacker attacker{blow.actor, now, now};
    const auto known = std::ranges::find(foe.attackers, blow.actor, &Foe::Attacker::actor);
    if (known != foe.attackers.end()) {
        attacker.first_at = known->first_at;
        foe.attackers.erase(known);
    }
    foe.attackers.push_back(std::move(attacker));

    foe.hit_at = now;
    const auto damage = static_cast<int>(std::lround(blow.damage * foe.damage_taken));
    foe.health = std::max(0, foe.health - damage);
    foe.poise -= blow.poise;
    const bool broken = foe.poise <= 0;
    if (broken) {
        foe.poise = foe.max_poise;
        foe.broken_at = now;
    }
    events_.tell({.kind = "hit",
                  .actor = blow.actor,
                  .target = foe.id,
                  .skill = blow.skill,
                  .damage = static_cast<double>(damage),
                  .place = {foe.place.x, foe.place.y + middle, foe.place.z},
                  .poise_break = broken});
    if (!foe.alive() || broken) call_off(foe);
    tell(foe);
    was_struck.emit(foe);
    if (!foe.alive()) fell.emit(foe);
}

void Foes::mend(Foe& foe) {
    foe.health = foe.max_health;
    foe.poise = foe.max_poise;
    tell(foe);
}

void Foes::heal(Foe& foe) {
    foe.attackers.clear();
    mend(foe);
}

void Foes::rebirth(Foe& foe) {
    ++foe.life;
    heal(foe);
}

void Foes::warn(Foe& foe, const Patch& patch, std::int64_t lands_at) {
    foe.threat = patch;
    const engine::Json action = {{"id", "strike"},
                                 {"seq", ++warnings_},
                                 {"range", patch.reach},
                                 {"coneDegrees", patch.angle},
                                 {"yaw", patch.yaw},
                                 {"dx", std::sin(patch.yaw)},
                                 {"dz", std::cos(patch.yaw)},
                                 {"startedAt", world_.now()},
                                 {"activeAt", lands_at},
                                 {"activeEnd", lands_at + 100},
                                 {"endAt", lands_at + 100}};
    const engine::Json state = {{"name", foe.name},  {"x", patch.from.x},        {"y", patch.from.y},
                                {"z", patch.from.z}, {"rotation", foe.rotation}, {"action", action}};
    world_.tables.warnings.put({foe.id, engine::write_json(state)});
}

void Foes::call_off(Foe& foe) {
    foe.attack_at = std::abs(foe.attack_at);
    foe.threat.reset();
    world_.tables.warnings.erase(foe.id);
}

}  // namespace local_world
