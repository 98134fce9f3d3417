#pragma once
// The game's half of a fight: what the world says of the fighters, and how its player asks to strike. The world decides
// every outcome.
#include <deque>
#include <limits>
#include <set>

#include "engine/base/signal.h"
#include "game/combat/combat_rules.h"
#include "game/combat/own_fight.h"
#include "game/net/inventory.h"
#include "game/net/world_clock.h"
#include "game/net/world_link.h"

namespace game {

class CombatController {
public:
    // How the own character stands there when it asks.
    struct Stance {
        engine::Vec3 position;
        engine::Vec2 direction;  // where it looks, a unit vector on the ground
        int revision = 0;        // of its movement
        bool airborne = false, on_foot = true;
        std::string_view map_id;
        const AimModel::FindHulls& find_hulls;  // what can hide an enemy
    };

    // `publish` tells the world where the character stands, before it is asked for a blow from there.
    CombatController(WorldLink world, const WorldClock& clock, CombatRules rules, std::function<void()> publish);

    void read(const Tables& tables);
    void lose_world();
    void take(const Inventory& inventory);
    void take_resources(const engine::Json& resources);  // after a potion
    void go_on() { own_.update(world_ms()); }            // what waited for the end of a blow begins
    void update(double dt, const Stance& stance);

    // "light", "heavy", "skill", "skill:kick", "burst", "dodge", "guard", "guard_end", "fire", "jump", "king:…"
    bool request(std::string_view action, const Stance& stance);
    static bool calls(std::string_view reducer) { return reducer == strikes || reducer == shoots; }
    std::string_view primary_verb() const { return Abilities::strike_verb(access_); }
    std::string_view jump_refusal() const { return rules_.clock.jump_refusal(own_.state(), world_ms()); }
    bool refuse(std::string_view status);  // tells the player why; false

    // What it means for the own body.
    std::optional<engine::Vec2> dash() const;  // the way it goes by itself
    bool held() const { return hit_lock_.blocked(world_ms()); }
    bool pose_paused() const { return CombatClock::phase(own_.state(), world_ms()) == CombatPhase::hitstop; }

    bool guard_held() const { return own_.state().guard; }

    double world_ms() const { return clock_.world_ms(); }
    const CombatRules& rules() const { return rules_; }
    const CombatState& own() const { return own_.state(); }  // as its player sees it
    bool known() const { return own_.known(); }
    struct Fighter {
        CombatState state;
        std::size_t text = 0;        // its digest: a state is read again when it has changed
        std::uint64_t revision = 0;  // of the table that it was in
    };
    using Fighters = std::map<std::string, Fighter, std::less<>>;  // by actor
    const Fighters& fighters() const { return fighters_; }
    const CombatState* fighter(std::string_view actor_id) const;               // as the world says
    const std::vector<const CombatMob*>& threats() const { return threats_; }  // the nearest mobs that wind up
    const std::vector<CombatEvent>& news() const { return news_; }  // what has happened since the last update
    bool fought() const;                                            // since then: the player struck or was struck
    const CombatAccess& access() const { return access_; }
    struct Aimed {
        std::string id;         // as the table of enemies has it
        engine::Vec3 position;  // when it was looked for last
    };
    const std::optional<Aimed>& aimed_at() const { return aimed_at_; }
    bool mob_within(double meters) const { return nearest_mob_ < meters; }
    std::optional<engine::Vec3> mob_place(std::string_view id) const;

    engine::Signal<const std::string&> status_changed;  // how each request and blow went
    // Why nothing happens. Not told where a blow was in order as far as one could see: that is the network's fault.
    engine::Signal<const Refusal&> refused;
    engine::Signal<const std::string&, const CombatAction&> action_started;  // anybody's
    engine::Signal<> won;                                                    // an enemy that the player has struck fell

private:
    struct Mob {
        explicit Mob(const Row& row);
        std::string id;  // as a target
        engine::Vec3 position;
        double health = 0;
    };
    struct Started {
        std::int64_t seq = 0;
        double at = 0;
        friend bool operator==(const Started&, const Started&) = default;
    };

    void read_fighters(const Tables& tables);
    void announce(const Tables& tables, const std::string& actor_id, const CombatState& state);  // a new action
    void read_mobs(const Tables& tables);
    void find_targets();
    void read_events(const Tables& tables);
    void count_victories();

    void refresh_access();

    const Ability* resolve(std::string_view verb) const { return rules_.abilities().resolve(verb, access_); }
    std::optional<AimModel::Aim> aim(const AimModel::Profile& profile, const Stance& stance) const;
    bool send(std::string_view verb, std::string_view target, engine::Vec2 direction, int revision);
    bool fire(engine::Vec2 direction, int revision);
    bool begin_at_once(std::string_view verb, bool airborne, engine::Vec2 direction);
    void guard(bool up);
    void keep_guard();  // as it was asked for last, whatever the world has said before it knew
    bool call(std::string_view reducer, WireFields arguments);
    void rejected(const Refusal& refusal);

    static constexpr std::string_view strikes = "combat_action_v_1", shoots = "fire_gun";

    const WorldLink world_;
    const WorldClock& clock_;
    const CombatRules rules_;
    const std::function<void()> publish_;
    HitLock hit_lock_;

    Fighters fighters_;
    std::optional<std::uint64_t> fighters_revision_;
    std::map<std::string, Started, std::less<>> started_;
    Mirror<CombatMob> warnings_{"world_combat_enemies_v1"};
    Mirror<Mob> mobs_{"world_mobs"};
    std::vector<const CombatMob*> threats_;
    std::set<std::string, std::less<>> struck_;  // by the player, and not yet fallen
    std::vector<AimModel::Target> targets_;      // of the mirrors above
    engine::Vec3 position_, targets_from_;  // of the own character, in the last frame and when targets were looked for

    std::optional<std::uint64_t> events_revision_;
    std::vector<CombatEvent> news_;
    std::vector<std::size_t> known_events_, now_known_;  // digests of the ids in the table, sorted; kept for its memory
    bool events_primed_ = false;                         // what happened before is no news

    struct Press {
        std::string action;
        OwnFight::Start start;
        double until = 0;
    };
    std::optional<Press> early_press_;  // the world would refuse it yet
    OwnFight own_;
    CombatAccess access_;
    std::optional<bool> full_set_;                                // of armour, as the own row says
    std::string own_weapon_, inventory_weapon_, equipped_skill_;  // as others than the state say
    std::vector<std::string> owned_;
    std::optional<Aimed> aimed_at_;
    double nearest_mob_ = std::numeric_limits<double>::infinity();
    double since_preview_ = 0;  // seconds
    struct Asked {
        bool shows = false;         // the blow does already
        std::optional<bool> guard;  // up or down
    };
    std::deque<Asked> asked_;  // of the world, and not yet answered
    engine::Connections answers_;
};

}  // namespace game
