#pragma once
// How one scene hands the player over to the next, and what the entry overlay asks of the world meanwhile.
// Each registers a loader for its path at the Stage; what that loads is a ConnectedScene:
//     stage.add_loader(scenes::world, [&](SceneLoad& load) -> Task<> { … load.finish(…); });
#include "engine/app/scene.h"
#include "game/net/world_connection.h"

namespace game {

// What the stage calls them; the table of routes does too.
namespace scenes {
constexpr char world[] = "scenes/starting-area", racing[] = "scenes/racing", training[] = "scenes/training-room";
}

class ConnectedScene : public engine::Scene {
public:
    // Signed in, and in the world or not. It is here before the scene enters, which keeps it.
    std::unique_ptr<WorldConnection> startup_connection;
};

// The world as the overlay sees it, from EntryFlow::bind_world until EntryFlow::world_left.
class EnteredWorld {
public:
    virtual ~EnteredWorld() = default;
    virtual WorldConnection& connection() = 0;
    virtual bool did_spawn() const = 0;  // the own character stands where the server has put it, and that can be seen
    virtual void rest_movement() = 0;    // let go of the stick: fingers and mouse hold nothing any more
};

}  // namespace game
