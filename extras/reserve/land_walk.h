#pragma once
// One step over wide land, on foot or mounted: over rocks and logs that carry, around trees and those that don't,
// through solid boxes, and not beyond the edge. Heights of feet count from the ground below them.
#include "extras/reserve/land.h"
#include "game/places/hull_sweep.h"
#include "game/places/tower_solids.h"

namespace reserve {

class LandWalk {
public:
    struct Bounds {
        double min_x = 0, max_x = 0, min_z = 0, max_z = 0;
        bool holds(engine::Vec3 p) const { return p.x >= min_x && p.x <= max_x && p.z >= min_z && p.z <= max_z; }
    };
    struct Rules {
        Bounds training, vale;
        double small_rock = 0;  // size up to which a mount steps over rocks
        struct Mount {          // circles along the way that it points
            double yaw = 0, radius = 0;
            std::vector<double> offsets;
        };
        Mount usual;
        std::map<std::string, Mount, std::less<>> mounts;  // by kind

        static engine::Result<Rules> load(const engine::Package& package);
        std::vector<game::Probe> probes(std::string_view mount, double rotation, double radius = 0.4) const;
    };
    struct Step {
        game::MoveResult result;
        bool vehicle_adjusted = false;  // boxes changed what the ground allowed
    };
    // All have to outlive it.
    LandWalk(Resources& resources, const Surface& surface, const game::HullSweep& sweep, const Rules& rules,
             const game::TowerSolids* tower = nullptr);

    Step resolve(engine::Vec3 from, engine::Vec3 to, const std::vector<game::ContactBody>& bodies, bool grounded,
                 const game::HullSweep::Hulls& hulls, game::HullSweep::Probes body);
    // The ground alone, without boxes and bounds.
    game::MoveResult over_ground(engine::Vec3 from, engine::Vec3 to, const std::vector<game::ContactBody>& bodies = {},
                                 bool grounded = false) const;

private:
    bool allowed(engine::Vec2 at, bool following, bool grounded, double feet, double wished) const;
    game::MoveResult climb_out(engine::Vec3 from, const std::string& stuck_in,
                               const std::vector<game::ContactBody>& bodies) const;
    bool mount_fits(engine::Vec3 point, game::HullSweep::Probes body) const;
    engine::Vec3 absolute(engine::Vec3 p) const { return {p.x, surface_.terrain(p.x, p.z) + p.y, p.z}; }
    engine::Vec3 relative(engine::Vec3 p) const { return {p.x, std::max(0.0, p.y - surface_.terrain(p.x, p.z)), p.z}; }

    Resources& resources_;
    const Surface& surface_;
    const game::HullSweep& sweep_;
    const Rules rules_;
    const game::TowerSolids* tower_;
};

}  // namespace reserve
