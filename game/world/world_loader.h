#pragma once
// Offers the world to the stage, under the path that the start leads to.
#include "engine/app/services.h"
#include "game/entry/entry_flow.h"
#include "game/settings/settings.h"
#include "game/sound/sounds.h"

namespace game {

void add_world(engine::Services& services, const Interface& interface, Settings& settings, Sounds& sounds,
               EntryFlow& entry_flow);

}  // namespace game
