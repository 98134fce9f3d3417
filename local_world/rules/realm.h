#pragma once
// What most rules of the world act on.

namespace game {
class Places;
}

namespace local_world {

class Bag;
class Fighters;
class Mobs;
class Parties;
class World;

struct Realm {
    World& world;
    game::Places& places;
    Mobs& mobs;
    Fighters& fighters;
    Parties& parties;
    Bag& bag;
};

}  // namespace local_world
