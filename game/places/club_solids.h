#pragma once
// The club's hall: terraced ground, a stage with a ramp, and a ceiling. Heights count from the ground below, so they
// are negative where it lies above the middle of the hall.
#include "engine/files/files.h"
#include "game/places/height_grid.h"
#include "game/places/solids.h"

namespace game {

class ClubSolids : public Solids {
public:
    static engine::Result<ClubSolids> load(const engine::Package& package);

    MoveResult move(const Step& step) const override {
        return walk(step.from, step.to, step.in_air, step.radius, step.bodies);
    }
    MoveResult walk(engine::Vec3 from, engine::Vec3 to, bool in_air, double radius,
                    const std::vector<ContactBody>& bodies) const;
    double floor(engine::Vec3 point) const override { return level_ + stage(point) - ground(point); }
    double relief(engine::Vec3 point) const override { return ground(point) - level_; }
    bool admits(engine::Vec3 feet) const override;                                      // between floor and ceiling
    void find(engine::Vec3, engine::Vec3, double, HullSweep::Hulls&) const override {}  // its walls are its edges

private:
    struct Stage {  // towards smaller z; its ramp begins at the floor
        double width = 0, height = 0, ramp_from = 0, ramp_to = 0;
    };
    struct Terrace {  // levels the ground, and fades into it
        engine::Vec2 center;
        double width = 0, depth = 0, height = 0, blend = 0;
    };

    double ground(engine::Vec3 point) const;
    double stage(engine::Vec3 point) const;

    Stage stage_;
    HeightGrid patch_;
    std::vector<Terrace> terraces_;
    double level_ = 0;  // of the ground in the middle of the hall, where its floor lies
};

}  // namespace game
