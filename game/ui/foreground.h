#pragma once
// What stands between a feature of the world and its player: controls and how they look, news, and what is offered
// where one stands. A value. In the world's scene the latter two are made after many who take this: no constructor may
// use them.
#include "engine/app/services.h"
#include "game/ui/interface.h"
#include "game/ui/prompt.h"
#include "game/ui/toasts.h"

namespace game {

struct Foreground {
    engine::Services& services;
    const Interface& interface;
    Toasts& toasts;
    Prompt& prompt;
};

}  // namespace game
