#pragma once
// What the world says about a fight: a state for each fighter, one for each enemy that winds up, and what has just
// happened. Times are milliseconds of the world's clock.
#include <optional>
#include <string>
#include <vector>

#include "game/net/tables.h"

namespace game {

struct Strike;

struct CombatAction {
    std::int64_t seq = 0;
    std::string skill;  // the verb that started it
    std::string ability_id, variant_id, weapon_kind;
    bool in_air = false;
    int combo = 0;  // step of a series, 0 to 3
    double started_at = 0, active_at = 0, active_end = 0, end_at = 0;
    std::optional<double> hit_at, freeze_until;  // the first contact, and the pause after it
    bool hit_confirmed = false;
    bool hits_landing = false;         // when its fighter comes down
    std::optional<double> landing_at;  // nothing: not yet
    std::optional<double> yaw;         // the facing that the world has fixed
    engine::Vec2 direction;            // on the ground
    std::optional<double> beam_length;
    std::optional<double> range, cone_degrees;  // of an enemy's attack
    std::string limb_clip;                      // the way of the hand or foot that hits, if one does

    // Since the start, without the pause of a hit.
    double elapsed_ms(double world_ms) const;
    static std::optional<CombatAction> read(const engine::JsonValue& json);
    // As the world will write it, unless the blow hits somebody. Its stamps count from 0.
    static CombatAction of(const Strike& strike, std::string_view verb, std::string_view weapon);
};

struct Flight {
    std::string ability_id;
    engine::Vec3 origin, direction;
    double range = 0, speed = 0, travelled = 0;  // metres and seconds
    double launched_at = 0, expires_at = 0;

    static std::optional<Flight> read(const engine::JsonValue& json);  // nothing: it makes no sense
    // Metres from the origin: what time says, never behind the last report nor more than `ahead` past it.
    double distance(double world_ms, double ahead_ms) const;
};

struct CombatState {
    struct Freeze {  // a held pose
        double until = 0, time = 0;
        std::string clip;
    };
    struct Reaction {  // a fall and how one gets up again
        std::int64_t seq = 0;
        double started_at = 0, fall_until = 0, rise_at = 0, end_at = 0;
    };
    std::optional<double> health;
    double max_health = 100, mana = 0, max_mana = 100, stamina = 0, max_stamina = 100, energy = 0;
    bool guard = false;
    double stagger_until = 0, recover_at = 0, regen_at = 0, burst_until = 0, updated_at = 0;
    std::int64_t sequence = 0;
    std::optional<Freeze> hurt;
    std::optional<Reaction> reaction;
    std::optional<CombatAction> action;
    std::vector<Flight> flights;

    std::optional<std::string> weapon;  // "": empty hands; nothing: other tables know
    std::optional<std::vector<std::string>> owned;
    std::optional<std::string> equipped_skill;
    bool full_set = false;

    bool alive() const { return health.value_or(100) > 0; }
    bool acts(double world_ms) const { return action && world_ms < action->end_at; }
    void stay_down();  // whoever has fallen, while nobody hears of the world
    static CombatState read(const engine::JsonValue& json);
};

struct CombatMob {
    explicit CombatMob(const Row& row);
    std::string id, name, map_id;
    bool sound = false;
    engine::Vec3 position;
    double rotation = 0;
    CombatState state;
};

struct CombatEvent {  // lives until the next update of the world
    explicit CombatEvent(const Row& row);
    std::string_view id, kind, actor_id, target_id, skill;
    double damage = 0, at = 0;
    engine::Vec3 position;
};

}  // namespace game
