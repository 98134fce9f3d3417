#pragma once
// Level ground, as in the starting area and the sluice: walls, and platforms whose tops are floors.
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
    // The highest: a thing's top, or the ground, which is null and 0.
    const Hull* below(engine::Vec3 feet) const override { return highest(feet, rules_.landing_tolerance); }
    double floor(engine::Vec3 feet) const override { return floor_within(feet, rules_.landing_tolerance); }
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
    // Within the place, out of the bodies, and past the things.
    MoveResult slide(const Step& step, engine::Vec3 to) const;
    // Of what lies no higher than so far above the feet.
    const Hull* highest(engine::Vec3 feet, double rise) const;
    double floor_within(engine::Vec3 feet, double rise) const {
        const Hull* hull = highest(feet, rise);
        return hull ? hull->top : 0;
    }
    // Who walks steps up onto what is a little higher, who is in the air doesn't.
    double rise(bool in_air) const { return in_air ? rules_.landing_tolerance : rules_.step_rise; }

    Rules rules_;
    HullIndex hulls_;
    mutable std::vector<const Hull*> near_;  // kept for its memory
};

}  // namespace game
