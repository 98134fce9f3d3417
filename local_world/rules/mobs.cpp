#include "local_world/rules/mobs.h"

#include "engine/base/json.h"

namespace local_world {
namespace {

constexpr std::int64_t poise_returns_after_msec = 2000;
constexpr float middle = 0.6f;  // metres up: where a body is hit

}  // namespace

std::string_view kind_of(const Mob& mob) {
    const std::string_view id = mob.id;
    const std::size_t begin = id.find(':') + 1;
    return id.substr(begin, id.find(':', begin) - begin);
}

Mobs::Mobs(World& world, CombatEvents& events) : world_(world), events_(events) {}

Mob& Mobs::add(Mob mob) {
    mob.health = mob.max_health;
    mob.poise = mob.max_poise;
    Mob& added = *mobs_.emplace_back(std::make_unique<Mob>(std::move(mob)));
    tell(added);
    return added;
}

void Mobs::remove(const Mob& mob) {
    world_.tables.warnings.erase(mob.id);
    world_.tables.mobs.erase(mob.id);
    std::erase_if(mobs_, [&mob](const auto& other) { return other.get() == &mob; });
}

void Mobs::tell(const Mob& mob) {
    const MobRow* last = world_.tables.mobs.find(mob.id);
    // A game ignores what isn't newer than what it has.
    const std::int64_t at = std::max(world_.now(), last ? last->updated_at + 1 : 0);
    world_.tables.mobs.put({mob.id, mob.place, mob.rotation, mob.health, mob.max_health, mob.life, mob.hit_at,
                            mob.hop_at, mob.attack_at, at});
}

Mob* Mobs::find(std::string_view id) const {
    const auto found = std::ranges::find(mobs_, id, &Mob::id);
    return found == mobs_.end() ? nullptr : found->get();
}

int Mobs::strike(const Blow& blow, std::vector<std::string>& already) {
    std::vector<Mob*> hit_mobs;
    for (const auto& mob : mobs_)
        if (mob->alive() && blow.patch.covers(mob->place, mob->body) &&
            std::ranges::find(already, mob->id) == already.end())
            hit_mobs.push_back(mob.get());
    if (blow.stops && hit_mobs.size() > 1) {
        const auto distance = [&](const Mob* mob) { return distance_between(mob->place, blow.patch.from); };
        hit_mobs = {*std::ranges::min_element(hit_mobs, {}, distance)};
    }
    for (Mob* mob : hit_mobs) {
        already.push_back(mob->id);
        hit(*mob, blow);
    }
    return static_cast<int>(hit_mobs.size());
}

void Mobs::hit(Mob& mob, const Blow& blow) {
    const std::int64_t now = world_.now();
    if (mob.attackers.empty() || now - mob.attackers.back().last_at >= poise_returns_after_msec)
        mob.poise = mob.max_poise;
    Mob::Attacker attacker{blow.actor, now, now};
    const auto known = std::ranges::find(mob.attackers, blow.actor, &Mob::Attacker::actor);
    if (known != mob.attackers.end()) {
        attacker.first_at = known->first_at;
        mob.attackers.erase(known);
    }
    mob.attackers.push_back(std::move(attacker));

    mob.hit_at = now;
    const auto damage = static_cast<int>(std::lround(blow.damage * mob.damage_taken));
    mob.health = std::max(0, mob.health - damage);
    mob.poise -= blow.poise;
    const bool broken = mob.poise <= 0;
    if (broken) {
        mob.poise = mob.max_poise;
        mob.broken_at = now;
    }
    events_.tell({.kind = "hit",
                  .actor = blow.actor,
                  .target = mob.id,
                  .skill = blow.skill,
                  .damage = static_cast<double>(damage),
                  .place = {mob.place.x, mob.place.y + middle, mob.place.z},
                  .poise_break = broken});
    if (!mob.alive() || broken) call_off(mob);
    tell(mob);
    was_struck.emit(mob, blow);
    if (!mob.alive()) fell.emit(mob);
}

void Mobs::mend(Mob& mob) {
    mob.health = mob.max_health;
    mob.poise = mob.max_poise;
    tell(mob);
}

void Mobs::heal(Mob& mob) {
    mob.attackers.clear();
    mend(mob);
}

void Mobs::rebirth(Mob& mob) {
    ++mob.life;
    heal(mob);
}

void Mobs::warn(Mob& mob, const Patch& patch, std::int64_t lands_at) {
    mob.threat = patch;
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
    const engine::Json state = {{"name", mob.name},  {"x", patch.from.x},        {"y", patch.from.y},
                                {"z", patch.from.z}, {"rotation", mob.rotation}, {"action", action}};
    world_.tables.warnings.put({mob.id, engine::write_json(state)});
}

void Mobs::call_off(Mob& mob) {
    mob.attack_at = std::abs(mob.attack_at);
    mob.threat.reset();
    world_.tables.warnings.erase(mob.id);
}

}  // namespace local_world
