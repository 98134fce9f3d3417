/*
 * Works out where somebody arrives who uses the tower's door or elevator, and cuts sloping stair
 * rails into level pieces. Loading turns positions given from the building's centre into world
 * coordinates once; the two queries then only read them and return either a place or the reason
 * for a refusal. Both convert between heights above the local ground and heights above the lowest
 * floor through the replaceable ground function. The time of the last use is the caller's to keep.
 */
#include "extras/reserve/tower_ways.h"

#include <fmt/format.h>

namespace reserve {

using engine::Error;
using engine::JsonReader;
using engine::Result;
using engine::Vec2;
using engine::Vec3;

namespace {

// One sum is enough: a NaN or an infinity in it stays, and opposite infinities make a NaN.
bool finite(Vec3 feet, double now) { return std::isfinite(feet.x + feet.y + feet.z + now); }

void add_rail(std::vector<TowerWays::Rail>& rails, const JsonReader& row, double near_z, double far_z, double height) {
    constexpr int steps = 24;
    // Numbers that a row leaves out count as 0.
    const auto number = [&](const char* key) { return row.has(key) ? row[key].number() : 0; };
    if (!row.has("slope") || !row["slope"].boolean()) return;
    const std::string id = row["id"].text(), material = row.has("material") ? row["material"].text() : "rail";
    const double z = number("z"), depth = number("depth");
    const bool back = number("flight") != 0;  // the other way, and on from where the first flight ended
    for (int i = 0; i < steps; ++i) {
        // The middle of a piece decides its height, and a return flight counts from 1 to 2. With
        // near 2, far -2, depth 4 and rise 1.5, the middle z of 0 gives 0.5 on the first flight
        // and 1.5 on the second: 0.75 and 2.25 above the level.
        const double at = z - depth / 2 + (i + 0.5) * depth / steps,
                     up = (back ? at - far_z + depth : near_z - at) / depth,
                     foot = number("level") + up * number("rise");
        rails.push_back({.id = fmt::format("{}/{}", id, i),
                         .material = material,
                         .x = number("x"),
                         .z = at,
                         .width = number("width"),
                         .depth = depth / steps,
                         .bottom = foot,
                         .top = foot + height});
    }
}

}  // namespace

Result<TowerWays> TowerWays::load(const engine::Package& package) {
    return read_document(package, "ports/solid-world-v1/tamrik-physical-v1.json", [](const JsonReader& read) {
        const JsonReader profile = read["profile"], door = profile["door"], elevator = profile["elevator"];
        TowerWays ways;
        ways.source_ = SourceStatus::of(read.json());
        // In these flat vectors y holds the world's z, here and in the places of door and
        // elevator.
        ways.center_ = {profile["center"]["x"].number(), profile["center"]["z"].number()};
        ways.base_ = profile["baseOffset"].number();
        const auto way = [&](const JsonReader& from) {
            return Way{ways.center_ + Vec2(from["x"].number(), from["z"].number()), from["interactionRadius"].number(),
                       from["cooldownMs"].number()};
        };
        ways.door_ = way(door);
        ways.door_tolerance_ = door["verticalTolerance"].number();
        ways.outside_z_ = ways.center_.y + door["outsideZ"].number();
        ways.inside_z_ = ways.center_.y + door["insideZ"].number();
        ways.elevator_ = way(elevator);
        ways.elevator_z_ = ways.center_.y + elevator["destinationZ"].number();
        for (const JsonReader& floor : profile["floors"].items())
            ways.floors_.push_back({floor["id"].text(), floor["height"].number()});
        // Rails are optional: without them or the stairs' measures, door and elevator still work.
        if (!read["geometry"].has("rails") || !profile.has("stairs")) return ways;
        const JsonReader stairs = profile["stairs"];
        for (const JsonReader& row : read["geometry"]["rails"].items())
            add_rail(ways.rails_, row, stairs["nearZ"].number(), stairs["farZ"].number(),
                     stairs["railHeight"].number());
        return ways;
    });
}

Result<TowerWays::Arrival> TowerWays::through_door(Vec3 feet, double now, double last_use) const {
    if (!finite(feet, now)) return Error{"Invalid door position"};
    // Feet count from their own ground, the tolerance from the lowest floor: feet at 0.3 over
    // ground 5 with that floor at 5.3 give 0.
    const double above = feet.y + ground(feet.x, feet.z) - level();
    if (!door_.beside(feet) || std::abs(above) > door_tolerance_) return Error{"Stand beside the TAMRIK lobby door"};
    if (door_.recharges(now, last_use)) return Error{"Door is recharging"};
    const double x = door_.place.x;
    // A z below the door's means inside, so the way leads out onto the ground; otherwise it leads
    // in onto the lowest floor. People arrive at the door's x, not their own.
    if (feet.z < door_.place.y) return arrival(x, ground(x, outside_z_), outside_z_, 0);
    return arrival(x, level(), inside_z_, engine::pi);
}

Result<TowerWays::Arrival> TowerWays::by_elevator(Vec3 feet, std::string_view id, double now, double last_use) const {
    constexpr double standing = 0.2;
    if (!finite(feet, now)) return Error{"Invalid elevator position"};
    // The floor is looked up before the position, so an unknown one is reported from anywhere.
    const auto wanted =
        std::find_if(floors_.begin(), floors_.end(), [&](const Floor& floor) { return floor.id == id; });
    if (wanted == floors_.end()) return Error{"Unknown elevator floor"};
    if (!elevator_.beside(feet)) return Error{"Stand beside the TAMRIK elevator"};
    const double above = feet.y + ground(feet.x, feet.z) - level();
    // Being beside the elevator says nothing of height, so the feet must also be near some floor.
    // With floors at 0 and 3.5, a height of 3.4 passes and 3.2 is refused.
    if (std::none_of(floors_.begin(), floors_.end(),
                     [&](const Floor& floor) { return std::abs(above - floor.height) < standing; }))
        return Error{"Stand on an elevator floor"};
    if (elevator_.recharges(now, last_use)) return Error{"Elevator is recharging"};
    return arrival(elevator_.place.x, level() + wanted->height, elevator_z_, 0);
}

}  // namespace reserve
