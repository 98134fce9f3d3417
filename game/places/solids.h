#pragma once
// What carries the feet in one place, and what is in their way. The game walks by it, the world checks by it.
#include "game/places/hull_sweep.h"
#include "game/places/place.h"

namespace game {

// A circle that the character's centre doesn't enter: a mob, another player.
struct ContactBody {
    double x = 0, z = 0, radius = 0;
    double foot = 0, height = 1.8;
    bool gives_way = false;  // to whoever pushes on
};

// What a step ends as.
struct MoveResult {
    engine::Vec3 position;  // y: of the feet, above the place's ground
    double support = 0;     // the floor below, in the same frame
    bool landed = false;    // a fall or jump ended
    bool falling = false;   // walked off an edge
};

class Solids {
public:
    // As it is wished, and what the world's tables put in its way.
    struct Step {
        const Place& place;
        engine::Vec3 from, to;
        bool in_air = false;
        double radius = 0;  // of the own body
        const std::vector<ContactBody>& bodies;
        HullSweep::Hulls& things;  // the place adds its own
        const HullSweep& sweep;
    };

    virtual ~Solids() = default;
    virtual MoveResult move(const Step& step) const = 0;
    // The height of what is below them; it's never above them, for only a step leads up.
    virtual double floor(engine::Vec3 feet) const = 0;
    // How far the ground that heights count from lies above that of the place's floor.
    virtual double relief(engine::Vec3 /*point*/) const { return 0; }
    virtual bool admits(engine::Vec3 /*feet*/) const { return true; }  // within the place's bounds: they are in it
    virtual const Hull* below(engine::Vec3 /*feet*/) const { return nullptr; }  // a thing that one stands on
    // Adds all of the place that can stop a body or a look on the way between two points, and some more.
    virtual void find(engine::Vec3 from, engine::Vec3 to, double reach, HullSweep::Hulls& found) const = 0;
};

// The rule of all plain ground: within the place, out of the bodies, within the place again.
MoveResult move_on_ground(const Place& place, const std::vector<ContactBody>& bodies, engine::Vec3 from,
                          engine::Vec3 to);

}  // namespace game
