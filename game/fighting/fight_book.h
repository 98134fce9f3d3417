#pragma once
// What one can do in a fight, what it costs and how long it takes. The world decides by it; the game goes by the same
// to aim, to show what a blow covers, and to begin it before the answer comes.
#include <tuple>

#include "game/fighting/abilities.h"

namespace game {

struct Move {
    std::string clip;
    bool pulse = false, chain = false;  // how fast the clip runs: with the clock, or with the frames below
    double startup = 0, active = 0, recovery_hit = 0, recovery_whiff = 0;  // frames of the book
    std::optional<double> movement_multiplier;                             // in the air
    // The same as milliseconds from the start.
    int active_at = 0, active_end = 0, end_after_hit = 0, end_after_miss = 0;
};

// One of the things that a fighter does. What it names lives as long as the book.
struct Strike {
    const Ability* ability = nullptr;
    const AbilityVariant* variant = nullptr;
    const Move* move = nullptr;
    int combo = 0;  // step of a series, 0 to 3

    bool in_air() const { return variant == &ability->air; }
    const AbilityVariant::Blow& blow() const { return variant->blow(combo); }
    std::string_view limb_clip() const;  // of the fist or foot that hits; empty: none does
};

struct Series {                // what the fighter did last
    std::string_view ability;  // empty: nothing
    int combo = 0;
    double rested_ms = 0;  // since its end; below 0 while it lasts
};

class FightBook {
public:
    struct Burst {  // the second form
        int lasts_ms = 0;
        double cost = 0, per_hit = 0, most = 0;  // energy
        double damage = 1;                       // a factor
    };
    struct Timing {              // all milliseconds
        int press_waits = 0;     // for the end of a blow, when it comes so long before
        int press_is_kept = 0;   // by the game, when it comes even earlier
        int series_goes_on = 0;  // after the end of a blow
        int hit_freeze = 0, hurt_freeze = 0;
        int jump_after_hit = 0;  // and its freeze
        int down = 0, knocked_down = 0, fall = 0, get_up = 0;
        int dash_again = 0, untouchable_from = 0, untouchable_until = 0;  // from the start of a dash
    };
    struct Resources {
        double stamina = 0, stamina_back = 0, mana = 0, mana_back = 0, guard_drain = 0;  // "back" and "drain": a second
        double jump = 0;                                                                 // stamina
        int rest_ms = 0;                            // after the last spending, before stamina returns
        int guard_break_ms = 0;                     // so long whoever lost their guard is dizzy
        double guarded_damage = 0, guard_cost = 0;  // shares of a blow: felt, and paid in stamina
    };
    static engine::Result<FightBook> load(const engine::Package& package);

    // What a verb means for these hands; nothing when they can't do it.
    std::optional<Strike> strike(std::string_view verb, const CombatAccess& hands, bool in_air,
                                 const Series& last = {}) const;
    // Null: unknown.
    const Move* move(const std::string& ability, const std::string& variant, bool in_air, int combo) const;

    const Abilities& abilities() const { return abilities_; }
    const Burst& burst() const { return burst_; }
    const Timing& timing() const { return timing_; }
    const Resources& resources() const { return resources_; }
    double frame_ms() const { return frame_ms_; }

private:
    void read_catalog(const engine::JsonReader& json);
    void read_clock(const engine::JsonReader& json);
    void read_resources(const engine::JsonReader& json);

    Abilities abilities_;
    // By ability, variant, whether in the air, and step of the series.
    std::map<std::tuple<std::string, std::string, bool, int>, Move, std::less<>> moves_;
    Burst burst_;
    Timing timing_;
    Resources resources_;
    double frame_ms_ = 1;
};

}  // namespace game
