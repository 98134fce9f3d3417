#pragma once
// The pieces, one function each. They share one thought: a fourth up, a step, a fourth up, and three steps down
// (A D E A, F# E D). Everybody who has heard the start screen knows it again in the
// meadow, the clubs and the fights.
#include "art/music/score.h"

namespace sound {

Piece intro();
Piece meadow_day();
Piece meadow_picnic();
Piece meadow_brook();
Piece meadow_shade();
Piece meadow_night();
Piece tower();
Piece tower_roof();
Piece club_petals();
Piece club_undertow();
Piece club_lanterns();
Piece sluice();
Piece dungeon_pipes();
Piece boss();
Piece race();
Piece training();

}  // namespace sound
