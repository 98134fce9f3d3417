#pragma once
#include <cmath>

#include "game/render/map_document.h"

namespace reserve {

// Whether a foot of twice this width stands wholly on cells where one can.
inline bool is_firm(const game::MapDocument& map, engine::Vec2 point, double radius = 0.15) {
    for (const double dx : {-radius, radius})
        for (const double dz : {-radius, radius}) {
            const int x = static_cast<int>(std::floor(point.x + dx)), z = static_cast<int>(std::floor(point.y + dz));
            if (!map.holds(x, z) || !map.walkable[map.cell(x, z)]) return false;
        }
    return true;
}

}  // namespace reserve
