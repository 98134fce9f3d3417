#pragma once
// What our own documents say about the King Slime: his measures, what he can do, and the roles against him.
#include <map>

#include "engine/files/files.h"
#include "game/effects/attack_model.h"
#include "game/king/king_state.h"

namespace game {

struct KingPolicy {
    struct Ability {
        double range = 3;           // metres
        std::optional<double> arc;  // radians; none: all around
        std::string label;          // what the banner says meanwhile
    };
    struct Role {
        std::string key, label, skill, icon, description;
    };

    std::string id;          // of his row among the enemies
    int health = 0;          // before the world has told
    double body_radius = 0;  // metres
    std::map<std::string, Ability, std::less<>> abilities;
    std::vector<Role> roles;  // in the order of their buttons

    const Role* role(std::string_view key) const;                                     // null: none of that name
    std::optional<AttackShape> warning(const KingCast& cast, double world_ms) const;  // none: nobody knows where
    std::string_view advice(const KingState::Boss& boss, double world_ms) const;      // what to do now

    static engine::Result<KingPolicy> load(const engine::Package& package);
};

}  // namespace game
