#pragma once
// Offers the world to the stage, under the path that the start leads to.
#include "engine/app/services.h"
#include "game/effects/afterimage_version.h"
#include "game/entry/entry_flow.h"
#include "game/settings/settings.h"
#include "game/sound/sounds.h"

namespace game {

// What earlier builds did their own way there.
struct EarlierWays {
    AfterimageVersion afterimages;
    bool looks_first = false;  // the character looks where the player pushes, also in a strike
};

void add_world(engine::Services& services, const Interface& interface, Settings& settings, Sounds& sounds,
               EntryFlow& entry_flow, const EarlierWays& earlier = {});

}  // namespace game
