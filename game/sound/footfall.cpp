/*
 * Reports a footfall when the clip of a ground gait starts over.
 */
#include "game/sound/footfall.h"

namespace game {

bool Footfall::come_down(const OwnCharacter& own) {
    const std::string_view gait = own.animation();
    const bool walks =
        (gait == "walk" || gait == "run" || gait == "prowl") && own.avatar().loadout().mobility == Mobility::ground;
    const SpriteClip* clip = walks ? own.avatar().clip(gait) : nullptr;
    const double before = std::exchange(at_, clip ? own.animation_seconds() / clip->duration : standing);
    // From 0.95 to 0.05 is a new round; from 0.75, the value at rest, to 0.1 counts too.
    return at_ < before - 0.5;
}

}  // namespace game
