#pragma once
// How somebody fares in a fight, as the JSON document that games read.
#include "local_world/rules/fighters.h"

namespace local_world {

constexpr float chest = 0.9f;  // metres up: where people are hit, and where they throw from

std::string fighter_state(const Fighter& fighter, const game::FightBook& book);  // as everyone sees it
// With what they have left in them, which nobody else is told.
std::string own_state(const std::string& state, const Fighter& fighter, const game::FightBook::Resources& has);

}  // namespace local_world
