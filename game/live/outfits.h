#pragma once
// What the tables say that each character wears, wields and rides.
#include <map>

#include "game/avatar/loadout.h"
#include "game/movement/contact_solver.h"

namespace game {

class Outfits {
public:
    void apply_snapshot(const Tables& tables);
    ResolvedLoadout resolve(std::string_view actor_id, const LoadoutResolver& resolver,
                            const ContactSolver& contact) const;
    double health(std::string_view actor_id) const;  // below zero: unknown

private:
    struct Outfit {
        std::int64_t armor_mask = 0;
        std::string weapon;
        std::vector<std::string> formal_kinds;
        double health = -1;
    };
    std::map<std::string, Outfit, std::less<>> outfits_;
};

}  // namespace game
