#pragma once
// A yawed box that bodies can't enter: walls, placed things, mounts, solid actors. Points are world metres with y as
// the height of the feet.
#include <optional>
#include <string>

#include "engine/base/geometry.h"
#include "engine/base/json.h"

namespace game {

struct Hull {
    struct Pose {
        double x = 0, z = 0, yaw = 0;
    };
    std::string id;
    double x = 0, z = 0, yaw = 0;            // of its centre
    double half_width = 0, half_length = 0;  // along its own x and z
    double corner = 0;                       // radius of its corners; as large as both halves: it is round
    double bottom = 0, top = 0;              // heights in the frame of the moving point
    bool support = false;                    // its top can be stood on
    std::optional<Pose> previous = {};       // at the start of the step, when it moves during it

    double extent() const { return std::hypot(half_width, half_length); }
    engine::Vec2 local(engine::Vec3 point) const;  // in the box's own frame
    engine::Vec3 world(engine::Vec2 local, double y) const;
    bool covers(engine::Vec3 point) const {  // whatever the heights
        const engine::Vec2 at = local(point);
        return std::abs(at.x) < half_width && std::abs(at.y) < half_length;
    }
    // Whether a straight way from outside leads through a box of these halves around the centre.
    bool is_crossed(engine::Vec3 from, engine::Vec3 to, engine::Vec2 half) const;
    engine::Vec2 core() const { return {half_width - corner, half_length - corner}; }  // its halves without corners
    Hull at(double part) const;  // its pose after that part of the step

    static Hull read(const engine::JsonReader& json);
};

inline double planar_distance(engine::Vec3 a, engine::Vec3 b) { return std::hypot(a.x - b.x, a.z - b.z); }

}  // namespace game
