#pragma once
// Everything that players can strike: bodies with health and poise. What moves them and strikes back is up to others.
#include "local_world/rules/combat_events.h"
#include "local_world/rules/ground.h"

namespace local_world {

struct Spoils {  // for each who fought
    int experience = 0;
    std::map<std::string, double> potions;  // how likely, by kind
    double gear = 0;                        // how likely there is something to wear
    std::string trove;                      // of all that, what there may be
};

struct Mob {
    std::string id, name;
    Spoils spoils;
    Point place;
    float rotation = 0;
    float body = 0.75f;  // metres, radius
    int health = 0, max_health = 0;
    int poise = 0, max_poise = 0;
    double damage_taken = 1;  // a factor
    std::uint32_t life = 1;
    std::int64_t hit_at = 0, hop_at = 0;
    std::int64_t attack_at = 0;   // below 0 while it threatens all around itself
    std::optional<Patch> threat;  // the ground it is about to strike
    std::int64_t broken_at = 0;   // when its poise went last
    struct Attacker {
        std::string actor;
        std::int64_t first_at = 0, last_at = 0;
    };
    std::vector<Attacker> attackers;  // since it was last whole, the latest at the end

    bool alive() const { return health > 0; }
};

std::string_view kind_of(const Mob& mob);  // the second field of its id, which also names its pictures

// One strike of a player, as it lands.
struct Blow {
    std::string actor, skill;
    Patch patch;
    int damage = 0, poise = 0;
    float push = 0;      // metres that it drives back whom it hits
    bool stops = false;  // at the first that it hits

    float way(const Point& target) const { return patch.lane > 0 ? patch.yaw : yaw_between(patch.from, target); }
};

class Mobs {
public:
    Mobs(World& world, CombatEvents& events);

    Mob& add(Mob mob);  // it stays where it is in memory until it is removed
    void remove(const Mob& mob);
    void tell(const Mob& mob);  // after any change of it

    // Everyone on the ground that the blow covers is hit, but nobody twice by one that lasts: `already` holds their
    // ids.
    int strike(const Blow& blow, std::vector<std::string>& already);
    void mend(Mob& mob);     // whole again, but it knows who struck it
    void heal(Mob& mob);     // and all is forgotten
    void rebirth(Mob& mob);  // in its place

    // A warning on the ground until it is called off; the mob strikes at `lands_at`.
    void warn(Mob& mob, const Patch& patch, std::int64_t lands_at);
    void call_off(Mob& mob);

    Mob* find(std::string_view id) const;

    template <class Visit>
    void each(Visit visit) const {
        for (const auto& mob : mobs_) visit(*mob);
    }

    // Nobody may be removed meanwhile.
    engine::Signal<Mob&, const Blow&> was_struck;
    engine::Signal<Mob&> fell;

private:
    void hit(Mob& mob, const Blow& blow);

    World& world_;
    CombatEvents& events_;
    std::vector<std::unique_ptr<Mob>> mobs_;
    std::uint32_t warnings_ = 0;
};

}  // namespace local_world
