#pragma once
// The tower from inside: which surface carries the feet on each of its floors, how high one can rise under the next,
// and the boxes in the way. Heights count from the ground outside.
#include <functional>

#include "engine/files/files.h"
#include "game/places/hull_index.h"
#include "game/places/solids.h"

namespace game {

class TowerSolids : public Solids {
public:
    struct Box {
        double x = 0, z = 0, half_width = 0, half_depth = 0;
        double bottom = 0, top = 0;

        bool covers(engine::Vec3 point) const;
    };

    static engine::Result<TowerSolids> load(const engine::Package& package);

    // Where the tower doesn't stand on bare, level ground.
    struct Land {
        std::function<double(double x, double z)> height;
        // Past all that stands there, and the bodies that are near.
        std::function<engine::Vec2(engine::Vec2 from, engine::Vec2 to, const std::vector<ContactBody>& near)> pass;
    };

    // Steps along the way and settles the feet at each; bodies push aside, boxes are left to a sweep afterwards.
    MoveResult walk(engine::Vec3 from, engine::Vec3 to, bool in_air, const std::vector<ContactBody>& bodies,
                    const Land* land = nullptr) const;
    bool contains(engine::Vec3 point) const;

    MoveResult move(const Step& step) const override;
    double floor(engine::Vec3 feet) const override;
    void find(engine::Vec3 from, engine::Vec3 to, double reach, HullSweep::Hulls& found) const override {
        hulls_.find(from, to, reach, found);
    }

private:
    struct Support {
        double height = 0;
        bool built = false;  // not the bare ground
    };
    std::optional<Support> support(engine::Vec3 feet, double rise, double ground = 0) const;  // none outside of it
    double under_ceilings(engine::Vec3 point, double feet, double wish) const;

    engine::Vec2 center_;
    double level_ = 0;        // of the lowest floor
    double ramp_ = 0;         // how far the way to the door falls from there
    double body_height_ = 0;  // of who stands upright
    std::vector<Box> surfaces_, ceilings_;
    HullIndex hulls_;
};

}  // namespace game
