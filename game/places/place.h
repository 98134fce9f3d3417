#pragma once
// Where one can be: outdoors, or in a place of its own that lies elsewhere in the same world. Each has its own origin;
// what is drawn there counts in metres from it.
#include <string>
#include <vector>

#include "engine/files/files.h"

namespace game {

enum class PlaceKind : std::uint8_t { outdoors, tower, club, dungeon };

struct Floor {
    std::string id, name;
    double height = 0;  // metres in the world

    static Floor read(const engine::JsonReader& json) {
        return {json["id"].text(), json["name"].text(), json["height"].number()};
    }
    friend bool operator==(const Floor&, const Floor&) = default;
};

struct Place {
    PlaceKind kind = PlaceKind::outdoors;
    std::string id, title;
    engine::Vec2 origin;  // the world's x and z of what the place calls 0, 0
    engine::Rect bounds;  // x and z in the world
    Floor floor;          // of the tower; everywhere else the ground

    engine::Vec2 local(engine::Vec3 world) const { return {world.x - origin.x, world.z - origin.y}; }
    engine::Vec3 global(engine::Vec2 local, double height = 0) const {
        return {local.x + origin.x, floor.height + height, local.y + origin.y};
    }
    double height(engine::Vec3 world) const { return world.y - floor.height; }              // above the floor
    bool has_rooms() const { return kind == PlaceKind::tower || kind == PlaceKind::club; }  // of a house
    bool outdoors() const { return kind == PlaceKind::outdoors; }
};

}  // namespace game
