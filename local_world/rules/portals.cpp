/*
 * Moves a fighter to the far side of a door or lift floor once position and fighters_ permit it.
 * The constructor turns doors and lift floors into one list of portals, and a call looks its id up
 * there after trying the uses registered through add.
 */
#include "local_world/rules/portals.h"

namespace local_world {

bool Portals::Portal::is_near(const Point& place) const {
    constexpr float slack = 1, jump = 1.5f;  // metres that someone on the move is ahead of the world
    // With a floor at 4, a height of 5.4 still counts and 5.5 doesn't.
    return ground.grown(slack).contains({place.x, place.z}) &&
           std::ranges::any_of(floors, [&](float floor) { return std::abs(place.y - floor) < jump; });
}

Portals::Portals(World& world, Fighters& fighters, const game::Places& places) : fighters_(fighters) {
    for (const game::Door& door : places.doors())
        portals_.push_back({door.portal, door.zone, {0}, Point::at(door.leads_to), static_cast<float>(door.looks)});
    const game::Lift& lift = places.lift();
    std::vector<float> floors;
    for (const game::Floor& floor : lift.floors) floors.push_back(static_cast<float>(floor.height));
    // Each floor becomes a destination that can be chosen from all floors of the lift.
    for (std::size_t i = 0; i < floors.size(); ++i)
        portals_.push_back({game::Lift::portal + lift.floors[i].id, lift.zone, floors,
                            Point::at({lift.exit.x, floors[i], lift.exit.y}), game::Lift::looks});
    world.on_call("enter_portal", [this](Visitor& visitor, std::string id) -> Result<void> {
        // A use that was added takes precedence over a listed portal with the same id.
        if (const auto other = others_.find(id); other != others_.end()) return other->second(visitor);
        const auto portal = std::ranges::find(portals_, id, &Portal::id);
        if (portal == portals_.end()) return Error{"This door leads nowhere yet"};
        return enter(visitor.actor, *portal);
    });
}

Result<void> Portals::enter(const std::string& actor, const Portal& portal) {
    // The actor must have a fighter here.
    Fighter& fighter = *fighters_.find(actor);
    if (!portal.is_near(fighters_.place_of(fighter))) return Error{"Come closer"};
    if (const auto allowed = fighters_.may_go_in(fighter); !allowed) return allowed;
    fighters_.move(fighter, portal.to, portal.looks);
    return {};
}

}  // namespace local_world
