#pragma once
// A plain rectangular area, and what a step in it can end as.
#include "game/places/hull.h"

namespace game {

struct AreaDefinition {
    std::string id;
    engine::Vec2 origin;          // its centre: x and z
    double width = 0, depth = 0;  // along x and z, metres

    static constexpr double inset = 0.8;  // how near to its edge a character's centre comes
    static AreaDefinition read(const engine::JsonReader& json);
    bool holds(engine::Vec3 point) const;  // edges included
    engine::Vec3 clamped(engine::Vec3 point) const;
    friend bool operator==(const AreaDefinition&, const AreaDefinition&) = default;
};

// A circle that the character's centre doesn't enter: a mob, another player.
struct ContactBody {
    double x = 0, z = 0, radius = 0;
    double foot = 0, height = 1.8;
};

struct MoveResult {
    engine::Vec3 position;  // y: of the feet, above the area's ground
    double support = 0;     // the floor below, in the same frame
    bool landed = false;    // a fall or jump ended
    bool falling = false;   // walked off an edge
};

// The rule of every plain area: into the rectangle, out of the bodies, into the rectangle again.
MoveResult move_in_area(const AreaDefinition& area, const std::vector<ContactBody>& bodies, engine::Vec3 from,
                        engine::Vec3 to);

}  // namespace game
