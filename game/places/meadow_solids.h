#pragma once
// The starting area and the sluice: walls, and platforms whose tops are floors.
#include "engine/files/files.h"
#include "game/places/hull_index.h"
#include "game/places/solids.h"

namespace game {

class MeadowSolids : public Solids {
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

    MoveResult move(const Step& step) const override;
    // The highest in reach: a thing's top, or the ground, which is null and 0.
    const Hull* below(engine::Vec3 feet) const override;
    double floor(engine::Vec3 feet) const override {
        const Hull* hull = below(feet);
        return hull ? hull->top : 0;
    }
    void find(engine::Vec3 from, engine::Vec3 to, double reach, HullSweep::Hulls& found) const override {
        hulls_.find(from, to, reach, found);
    }
    const HullIndex& hulls() const { return hulls_; }
    const Rules& rules() const { return rules_; }

    // Where a wished step leads on these floors, before walls and bodies; and what its end means after them.
    struct Tread {
        engine::Vec3 target;
        bool lands = false;
    };
    Tread tread(engine::Vec3 from, engine::Vec3 to, bool in_air) const;
    void settle(MoveResult& result, const Tread& tread, bool in_air) const;

private:
    double floor_of(engine::Vec3 feet, bool in_air) const;

    Rules rules_;
    HullIndex hulls_;
    mutable std::vector<const Hull*> near_;  // kept for its memory
};

}  // namespace game
