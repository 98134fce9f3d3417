#pragma once
// Looks at the race from behind the own car. Whatever lies on the ground or stands upright on it is drawn as polygons
// in metres, cut where it comes too near.
#include <span>

#include "engine/canvas/painter.h"
#include "game/track/car.h"

namespace game {

struct ChaseCamera {
    double focal = 0, height = 0, horizon = 0;  // pixels, metres, pixels from the top
    double near = 0, far = 0, behind = 0;       // metres
    double middle = 0;                          // of the picture, pixels from the left

    engine::Vec2 at;
    double yaw = 0;

    static ChaseCamera read(const engine::JsonReader& json);
    void follow(engine::Vec2 place, double heading);

    struct Seen {
        double aside = 0, depth = 0;  // metres to the right, and ahead
    };
    Seen seen(engine::Vec2 place) const;
    engine::Vec2 project(Seen seen, double up = 0) const;  // up: metres above the ground
};

class ChasePen {
public:
    ChasePen(engine::Painter painter, const ChaseCamera& from) : camera(from), pen(painter) {}

    struct Corner {
        double aside, depth, up;
    };
    Corner corner(engine::Vec2 place, double up = 0) const {
        const ChaseCamera::Seen seen = camera.seen(place);
        return {seen.aside, seen.depth, up};
    }
    void fill(std::span<const Corner> shape, engine::Color color);
    void fill(std::initializer_list<Corner> shape, engine::Color color) {
        fill(std::span(shape.begin(), shape.size()), color);
    }
    // A picture that stands upright on the line between two places.
    void board(const engine::TextureRef& texture, const engine::Rect& source, engine::Vec2 a, engine::Vec2 b,
               double low, double top);

    const ChaseCamera& camera;
    engine::Painter pen;
};

}  // namespace game
