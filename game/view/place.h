#pragma once
// Where one can be: outdoors, or in a place of its own that lies elsewhere in the same world. Each has its own origin;
// what is drawn there counts in metres from it.
#include <string>
#include <vector>

#include "engine/files/files.h"

namespace game {

enum class PlaceKind : std::uint8_t { outdoors, tower, club, dungeon };

struct Place {
    PlaceKind kind = PlaceKind::outdoors;
    std::string id, title;
    engine::Vec2 origin;  // the world's x and z of what the place calls 0, 0
    engine::Rect bounds;  // x and z in the world

    engine::Vec2 local(engine::Vec3 world) const { return {world.x - origin.x, world.z - origin.y}; }
    engine::Vec3 global(engine::Vec2 local, double height = 0) const {
        return {local.x + origin.x, height, local.y + origin.y};
    }
    bool outdoors() const { return kind == PlaceKind::outdoors; }
};

}  // namespace game
