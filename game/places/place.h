#pragma once
// Where one can be: outdoors, or in a place of its own that lies elsewhere in the same world. Each has its own origin;
// what is drawn there counts in metres from it.
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/files/files.h"

namespace game {

class Solids;

// Asked only in the folder of that place: all others go by what a place is like.
enum class PlaceKind : std::uint8_t { outdoors, tower, club, sluice };

struct Floor {
    std::string id, name;
    double height = 0;  // metres in the world

    static Floor read(const engine::JsonReader& json) {
        return {json["id"].text(), json["name"].text(), json["height"].number()};
    }
    friend bool operator==(const Floor&, const Floor&) = default;
};

// Of a place that isn't outdoors, in metres from its origin.
struct PlaceMap {
    struct Mark {
        std::string kind;
        engine::Vec2 place;
    };
    std::string title;
    engine::Rect bounds;
    engine::Color ground, room;       // the latter: of what stands out on it
    std::vector<engine::Rect> rooms;  // which always do
    std::vector<Mark> marks;          // the way out, and what is worth a visit

    static PlaceMap read(const engine::JsonReader& json);
};

struct Place {
    PlaceKind kind = PlaceKind::outdoors;
    std::string id, title;
    engine::Vec2 origin;  // the world's x and z of what the place calls 0, 0
    engine::Rect bounds;  // x and z in the world
    Floor floor;          // of the tower; everywhere else the ground

    static constexpr double usual_edge = 0.8;
    double edge = usual_edge;                    // how near to its bounds a character's centre comes, metres
    std::string map_id = {};                     // by which tables name it, where that differs
    std::shared_ptr<const Solids> solids = {};   // null: plain ground
    bool built = false;                          // rooms of a house: equally light everywhere, and no land is seen
    engine::Color light = {};                    // on whoever is there
    std::string air = {}, way_back = {};         // what one hears all the time; what the fallen read
    std::optional<PlaceMap> map = std::nullopt;  // none: the land is its own

    engine::Vec2 local(engine::Vec3 world) const { return {world.x - origin.x, world.z - origin.y}; }
    engine::Vec3 global(engine::Vec2 local, double height = 0) const;
    double height(engine::Vec3 world) const;  // above the floor
    bool outdoors() const { return kind == PlaceKind::outdoors; }

    engine::Vec3 clamped(engine::Vec3 point) const;  // to where a character comes
    bool holds(engine::Vec3 point) const { return clamped(point) == point; }
    bool contains(engine::Vec3 feet) const;  // who stands there is in it
};

}  // namespace game
