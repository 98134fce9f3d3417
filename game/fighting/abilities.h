#pragma once
// Which ability a verb stands for, with the numbers that it has for the weapon in hand.
#include <algorithm>
#include <array>
#include <map>

#include "engine/files/files.h"

namespace game {

struct AbilityVariant {  // on the ground, or in the air
    struct Blow {
        double damage = 0, poise = 0, stamina = 0, mana = 0;
        double push = 0;  // metres that it drives its target back
    };
    struct Projectile {
        double radius = 0, origin_height = 0, air_pitch = 0, speed = 0;  // metres, radians, metres a second
    };
    std::string id, label;
    bool smash = false;  // comes down on everything around
    double range = 0, minimum_range = 0, facing_degrees = 360, max_vertical_distance = 0;
    bool allow_unfocused = true;
    std::vector<Blow> blows;              // the steps of a series, or the only one
    std::vector<std::string> limb_clips;  // those of the fist or foot that hits, likewise
    std::optional<Projectile> projectile;
    int shots = 1;
    double beam_radius = 1, beam_height = 1.18, beam_forward = 0.72;

    const Blow& blow(int combo) const { return blows[std::min<std::size_t>(combo, blows.size() - 1)]; }
};

struct Ability {
    std::string id, verb, handler;
    struct Source {
        std::string kind, inventory_kind;
        bool empty_hands = false, equipped = false, full_set = false, burst = false;
        std::vector<std::string> excluded_weapons;
    } source;
    AbilityVariant ground, air;

    const AbilityVariant& variant(bool in_air) const { return in_air ? air : ground; }
};

// What a fighter has at hand.
struct CombatAccess {
    std::string weapon;  // "": empty hands
    std::vector<std::string> owned;
    std::string equipped_skill;
    bool full_set = false, burst = false;
};

struct WeaponProfile {
    double reach = 0, heavy_reach = 0, smash_radius = 0;
    std::array<engine::Vec2, 4> arcs;  // degrees from and to, for each step of a series
};

class Abilities {
public:
    static engine::Result<Abilities> load(const engine::Package& package);

    // "kick" → "skill:kick", "punch" → "light".
    static std::string_view canonical(std::string_view action);
    static std::string_view strike_verb(const CombatAccess& access);  // of a plain strike with what is in hand
    const Ability* resolve(std::string_view verb, const CombatAccess& access) const;  // null: none
    const Ability* find(std::string_view id, std::string_view weapon = {}) const;     // whoever may use it
    const Ability* find_skill(std::string_view item_kind) const;                      // that one owns as an item
    const Ability* listed(std::string_view id) const;                                 // as it is before any weapon
    bool full_set(std::int64_t armor_mask) const;
    const WeaponProfile& weapon(std::string_view kind) const;  // of fists for an unknown one
    bool has_weapon(std::string_view kind) const { return weapons_.contains(kind); }

    double kick_height() const { return kick_.height; }

private:
    struct Factors {
        double damage = 1, poise = 1;
    };
    struct Force {
        Factors strikes, kicks;
    };
    struct Kick {
        double range = 0, air_range = 0, height = 0;
        std::string clip, air_clip;
        AbilityVariant::Blow blow;
    };

    void read_catalog(const engine::JsonReader& json);
    void read_flow(const engine::JsonReader& json);
    void read_weapons(const engine::JsonReader& json);
    Ability refined(Ability ability, std::string_view weapon) const;
    const std::vector<Ability>& with(std::string_view weapon) const;
    bool usable(const Ability& ability, const CombatAccess& access) const;

    std::vector<Ability> catalog_;
    std::map<std::string, std::vector<Ability>, std::less<>> refined_;  // by weapon
    std::map<std::string, WeaponProfile, std::less<>> weapons_;
    std::map<std::string, Force, std::less<>> forces_;  // by weapon
    std::vector<AbilityVariant::Blow> chain_;
    Kick kick_;
    std::vector<std::string> fist_clips_;
    std::vector<std::int64_t> armor_bits_;
};

}  // namespace game
