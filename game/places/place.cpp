#include "game/places/place.h"

#include <algorithm>
#include <limits>

#include "game/places/solids.h"

namespace game {

PlaceMap PlaceMap::read(const engine::JsonReader& json) {
    PlaceMap map{.title = json["title"].text(),
                 .bounds = json["bounds"].rect(),
                 .ground = json["ground"].color(),
                 .room = json["room"].color()};
    for (const engine::JsonReader& room : json["rooms"].items()) map.rooms.push_back(room.rect());
    return map;
}

engine::Vec3 Place::global(engine::Vec2 local, double height) const {
    engine::Vec3 point{local.x + origin.x, floor.height + height, local.y + origin.y};
    if (solids) point.y -= solids->relief(point);
    return point;
}

const House* Place::house(std::string_view wanted) const {
    const auto found = std::ranges::find(houses, wanted, &House::id);
    return found == houses.end() ? nullptr : &*found;
}

double Place::away_from(std::string_view row, engine::Vec2 ground) const {
    double nearest = is(row) ? 0 : std::numeric_limits<double>::infinity();
    for (const MapMarker& mark : marks)
        if (mark.leads_to == row) nearest = std::min(nearest, (mark.ground - ground).length());
    return nearest;
}

double Place::height(engine::Vec3 world) const { return world.y - floor.height + (solids ? solids->relief(world) : 0); }

bool Place::contains(engine::Vec3 feet) const {
    return bounds.contains({feet.x, feet.z}) && (!solids || solids->admits(feet));
}

engine::Vec3 Place::clamped(engine::Vec3 point) const {
    // What is smaller than its edges is a point.
    const engine::Vec2 middle = bounds.center(),
                       half{std::max(0.0, bounds.width / 2 - edge), std::max(0.0, bounds.height / 2 - edge)};
    return {std::clamp(point.x, middle.x - half.x, middle.x + half.x), point.y,
            std::clamp(point.z, middle.y - half.y, middle.y + half.y)};
}

}  // namespace game
