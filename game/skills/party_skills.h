#pragma once
// Against the King each role has one skill of its own, which rests after use.
#include "engine/files/files.h"
#include "game/net/tables.h"

namespace game {

class PartySkills {
public:
    static engine::Result<PartySkills> load(const engine::Package& package);

    void read(const Tables& tables, std::string_view self);
    bool may_use(std::string_view skill) const { return !skill_.empty() && skill == skill_; }
    double rests_until() const { return rests_until_; }  // milliseconds of the world's clock

private:
    struct Role {
        explicit Role(const Row& row);
        std::string actor_id, name;
        double rests_until = 0;
    };
    std::map<std::string, std::string, std::less<>> skills_;  // by role
    Mirror<Role> roles_{"world_king_slime_v1"};
    std::string skill_;  // of the player's role; empty: none
    double rests_until_ = 0;
};

}  // namespace game
