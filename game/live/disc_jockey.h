#pragma once
// Who plays the club's records is a robot among the players: the club shows it, not the crowd.
#include "game/net/tables.h"

namespace game {

const Row* find_disc_jockey(const Tables& tables);  // null: nobody plays

}  // namespace game
