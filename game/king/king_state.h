#pragma once
// What the world tells this player about the King Slime: how he is, what he threatens, and one's own role and party.
#include <optional>

#include "game/net/tables.h"

namespace game {

struct KingCast {  // shown on the ground until it lands
    std::string skill;
    std::optional<engine::Vec2> origin, marker;  // on the ground of the world: x and z
    engine::Vec2 direction{0, 1};
    double started_at = 0, active_at = 0;  // world milliseconds; 0: nobody says

    friend bool operator==(const KingCast&, const KingCast&) = default;
};

struct KingState {
    struct Member {
        std::string actor_id, name, role;
        int health = 0, max_health = 0;
    };
    struct Boss {
        engine::Vec2 place;  // on the ground of the world: x and z
        int health = 0, max_health = 0;
        std::string phase = "idle";    // "idle", "dead"; anything else: he fights
        std::int64_t life = 0;         // another one after each rebirth
        bool mine = false;             // this player has struck him in this life
        double vulnerable_until = 0;   // world milliseconds
        std::string after;             // the actor whom he fights now
        double called_at = 0;          // world milliseconds when that one provoked him; 0: he chose by himself
        std::optional<KingCast> cast;  // in progress

        bool fights() const { return phase != "idle" && phase != "dead"; }
    };

    std::string role;           // "tank", "dps", "healer"; empty: none chosen
    std::vector<Member> party;  // with the player
    double cooldown_until = 0;  // of the role's skill, world milliseconds
    std::optional<Boss> boss;   // none: nothing is known of him

    // He can't change his role while he is in the fight.
    bool role_is_fixed() const { return boss && boss->mine && boss->fights(); }

    static KingState of(const engine::Json& state);  // what makes no sense is not there
};

// Keeps what was said last, also when the row is gone.
class KingNews {
public:
    bool read(const Tables& tables, std::string_view self);  // true: there is news
    const KingState& state() const { return state_; }
    std::uint64_t revision() const { return revision_; }  // rises with each news

private:
    KingState state_;
    std::string text_;  // that was read last
    std::uint64_t table_revision_ = 0, revision_ = 0;
};

}  // namespace game
