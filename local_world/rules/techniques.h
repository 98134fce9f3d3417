#pragma once
// What a player can do in a fight, with which numbers. Read from the documents that the game decides by too, so that
// what it shows before the answer comes is what happens.
#include <array>

#include "engine/files/files.h"

namespace local_world {

struct Technique {
    std::string ability, variant, environment;
    std::string handler;
    std::string clip;  // of the limb that strikes, for kicks and fists
    int combo = 0;
    int damage = 0, poise = 0;
    int shots = 1;
    double stamina = 0, mana = 0;
    float reach = 0, angle = 0;  // metres, degrees
    float lane = 0;              // half the width of what flies or burns straight ahead
    float flight_speed = 0;      // metres a second; 0: nothing flies
    // ms from the start
    std::int64_t active_at = 0, active_end = 0, end_after_hit = 0, end_after_miss = 0;
};

// What decides which technique a verb stands for.
struct Hands {
    std::string weapon;  // empty: none
    bool bankai = false;
    bool airborne = false;
};

class Techniques {
public:
    static engine::Result<Techniques> load(const engine::Package& package);

    // Nothing when these hands can't do it. `combo`: the step of a chain, 0 to 3.
    std::optional<Technique> find(const std::string& verb, const Hands& hands, int combo) const;

    struct Burst {
        std::int64_t duration_msec = 0;
        int cost = 0, per_hit = 0, most = 0;
        double damage = 1;
    };
    struct Timing {
        std::int64_t press_waits = 0, chain_goes_on = 0, hit_freeze = 0, hurt_freeze = 0;
        std::int64_t down = 0, knocked_down = 0, fall = 0, get_up = 0;  // all ms
        std::int64_t dash_again = 0, untouchable_from = 0, untouchable_until = 0;
    };
    struct Resources {
        double stamina = 0, stamina_back = 0, mana = 0, mana_back = 0, guard_drain = 0, jump = 0;  // a second
        std::int64_t rest_msec = 0;  // after the last spending, before stamina returns
        std::int64_t guard_break_msec = 0;
        double guarded_damage = 0, guard_cost = 0;  // shares of a blow: felt, and paid in stamina
    };
    const Burst& burst() const { return burst_; }
    const Timing& timing() const { return timing_; }
    const Resources& resources() const { return resources_; }

private:
    struct Ability {
        std::string id, verb, handler, weapon, item;  // weapon: needed in hand; item: to be owned
        bool empty_hands = false, full_set = false, bankai = false;
        std::map<std::string, Technique> variants;  // by environment
        std::map<std::string, bool> smashes;        // by environment: a blow out of the air, with numbers of its own
    };
    struct Step {
        int damage = 0, poise = 0;
        double stamina = 0;
    };
    struct Factors {
        double damage = 1, poise = 1;
    };
    struct Weapon {
        float reach = 0, heavy_reach = 0, smash_radius = 0;
        Factors primary, kick;
    };
    struct Move {
        std::int64_t startup = 0, active = 0, after_hit = 0, after_miss = 0;  // ms
    };

    void read_catalog(const engine::JsonReader& read);
    void read_flow(const engine::JsonReader& read);
    void read_clock(const engine::JsonReader& read);
    const Ability* choose(const std::string& verb, const Hands& hands) const;
    void arm(Technique& technique, const Ability& ability, const Hands& hands) const;
    const Weapon& weapon(const std::string& kind) const;

    std::vector<Ability> abilities_;
    std::map<std::string, Weapon> weapons_;
    std::map<std::string, Move> moves_;
    std::vector<Step> chain_;
    std::vector<std::string> fists_;
    Technique kick_;
    Burst burst_;
    Timing timing_;
    Resources resources_;
};

}  // namespace local_world
