#pragma once
// The solid things of the starting area: walls, and platforms whose tops are floors.
#include "engine/files/files.h"
#include "game/places/area.h"
#include "game/places/hull_index.h"

namespace game {

class MeadowSolids {
public:
    struct Rules {
        double foot_radius = 0;        // how far a foot may stand over an edge
        double landing_tolerance = 0;  // how near to a floor a fall ends on it
        double step_rise = 0;          // the largest change of floor that walking follows
        double falling_gap = 0;        // above the floor: it is a fall
    };

    static engine::Result<MeadowSolids> load(const engine::Package& package);
    MeadowSolids() = default;
    MeadowSolids(const Rules& rules, HullIndex hulls) : rules_(rules), hulls_(std::move(hulls)) {}

    // Other things stand on the map than those that were always there.
    void set_map_things(std::vector<Hull> things);

    // The highest in reach: a thing's top, or the ground, which is null and 0.
    const Hull* below(engine::Vec3 feet, double rise = default_rise) const;
    double floor(engine::Vec3 feet) const {
        const Hull* hull = below(feet);
        return hull ? hull->top : 0;
    }
    const HullIndex& hulls() const { return hulls_; }

    // Where a wished step leads on these floors, before walls and bodies; and what its end means after them.
    struct Step {
        engine::Vec3 target;
        bool lands = false;
    };
    Step step(engine::Vec3 from, engine::Vec3 to, bool in_air) const;
    void settle(MoveResult& result, const Step& step, bool in_air) const;

private:
    static constexpr double default_rise = 0.16;
    Rules rules_;
    HullIndex hulls_;
    mutable std::vector<const Hull*> near_;  // kept for its memory
};

}  // namespace game
