#pragma once
// Turns a blow toward the nearest living enemy that it reaches and that can be seen.
#include <functional>

#include "game/fighting/abilities.h"
#include "game/fighting/mob_kinds.h"
#include "game/places/hull_sweep.h"

namespace game {

class AimModel {
public:
    struct Target {
        std::string_view id, map_id;  // the latter is empty for one that is where the player is
        engine::Vec3 position;        // of its feet
        double health = 0;
        double wider = 0;  // metres to its side, over a slime's
    };
    // Adds what may stand between two points.
    using FindHulls = std::function<void(engine::Vec3 from, engine::Vec3 to, HullSweep::Hulls& found)>;
    struct Profile {  // metres; nothing is aimed without a range
        double range = 0, minimum_range = 0, max_vertical_distance = 0;
        bool allow_unfocused = true;
    };
    struct Aim {
        const Target* target = nullptr;
        double distance = 0;     // on the ground; of wide ones to where a slime's middle would be
        engine::Vec2 direction;  // a unit vector on the ground
    };
    struct Policy {
        std::vector<std::string> handlers;  // abilities of these are aimed, and all that hit by hand
        double preview_seconds = 0;
        std::size_t maximum_targets = 0, maximum_sight_tests = 0, maximum_hulls = 0;
        double minimum_direction = 0, aim_height = 0;  // metres
        struct Marker {
            double step = 0, half_size = 0, corner = 0;  // logical pixels
            engine::Color outline, target;
        } marker;
    };
    static engine::Result<AimModel> load(const engine::Package& package);

    const Policy& policy() const { return policy_; }
    double wider(std::string_view mob) const;  // than a slime, metres to its side: a blow reaches bosses from afar
    Profile profile(const Ability* ability, bool in_air) const;
    std::optional<Aim> select(engine::Vec3 origin, const std::vector<Target>& targets, const Profile& profile,
                              std::string_view map_id, const FindHulls& find_hulls) const;
    bool blocked(engine::Vec3 from, engine::Vec3 to, const HullSweep::Hulls& hulls) const;

private:
    mutable HullSweep::Hulls between_;  // kept for its memory
    Policy policy_;
    double mob_radius_ = 0;  // a blow reaches a mob's side, not its middle
    MobKinds mobs_;
};

}  // namespace game
