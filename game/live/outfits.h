#pragma once
// What the tables say that each character wears, wields and rides.
#include <map>

#include "game/net/mount_state.h"
#include "game/net/tables.h"

namespace game {

struct Outfit {
    std::int64_t armor_mask = 0;
    std::string weapon;
    std::vector<std::string> formal_kinds;
    MountState mount;
    friend bool operator==(const Outfit&, const Outfit&) = default;
};

class Outfits {
public:
    void read(const Tables& tables);
    const Outfit& of(std::string_view actor_id) const;
    // In its hand. The state of a fighter knows better than its outfit.
    std::string_view weapon(std::string_view actor_id) const;

private:
    struct Fighter {
        explicit Fighter(const Row& row);
        std::string actor_id;
        std::optional<std::string> weapon;
    };

    std::uint64_t revisions_ = 0;  // of all tables of clothes together: none ever sinks
    std::map<std::string, Outfit, std::less<>> outfits_;
    Mirror<Fighter> fighters_{"world_combat_actors_v1"};
};

}  // namespace game
