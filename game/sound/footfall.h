#pragma once
// Tells when the own figure's foot comes down in the picture: once in each round of its gait.
#include "game/live/own_character.h"

namespace game {

class Footfall {
public:
    bool come_down(const OwnCharacter& own);  // asked in every frame

private:
    // Whoever sets off stands on the foot that a round begins with; who lands in the midst of one has just been heard.
    static constexpr double standing = 0.75;
    double at_ = standing;  // in the round, 0 to 1
};

}  // namespace game
