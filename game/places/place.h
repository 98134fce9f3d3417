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
    std::string title;
    engine::Rect bounds;
    engine::Color ground, room;       // the latter: of what stands out on it
    std::vector<engine::Rect> rooms;  // which always do

    static PlaceMap read(const engine::JsonReader& json);
};

// What a map points out: "quest", "npc", "portal", "shop" or "boss".
struct MapMarker {
    std::string kind;
    engine::Vec2 ground;        // metres from the place's origin
    std::string leads_to = {};  // of a portal: the place
    friend bool operator==(const MapMarker&, const MapMarker&) = default;
};

// One sees it from outside, and nobody climbs it.
struct House {
    std::string id;
    engine::Rect ground;  // metres from the origin of the place where it stands
};

// What plays there, unless a game master has chosen otherwise.
struct PlaceMusic {
    std::string playlist;
    double gain_db = 0;
};

struct Place {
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
    std::vector<MapMarker> marks = {};
    std::vector<House> houses = {};
    std::vector<engine::Rect> bare = {};  // likewise from the origin: where nothing grows
    PlaceMusic music = {};

    engine::Vec2 local(engine::Vec3 world) const { return {world.x - origin.x, world.z - origin.y}; }
    engine::Vec3 global(engine::Vec2 local, double height = 0) const;
    engine::Rect on_map(const engine::Rect& world) const {  // in metres from the origin
        return {world.x - origin.x, world.y - origin.y, world.width, world.height};
    }
    const House* house(std::string_view id) const;  // null: it isn't here
    double height(engine::Vec3 world) const;        // above the floor
    bool outdoors() const { return !map; }
    // Asked only in the folder that draws that place: all others go by what a place is like.
    bool is(std::string_view row) const { return std::string_view(id).substr(0, id.find(':')) == row; }

    // Metres from there to where one goes into that place; 0: this is it; infinite: no way leads there.
    double away_from(std::string_view row, engine::Vec2 ground) const;

    engine::Vec3 clamped(engine::Vec3 point) const;  // to where a character comes
    bool holds(engine::Vec3 point) const { return clamped(point) == point; }
    bool contains(engine::Vec3 feet) const;  // who stands there is in it
};

}  // namespace game
