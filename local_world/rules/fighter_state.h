#pragma once
// How somebody fares in a fight, as the document that games read.
#include "engine/base/json.h"
#include "local_world/rules/fighters.h"

namespace local_world {

constexpr float chest = 0.9f;  // metres up: where people are hit, and where they throw from

engine::Json fighter_state(const Fighter& fighter, const Techniques& techniques);  // as everyone sees it
// What they have left in them, which nobody else is told.
engine::Json own_resources(const Fighter& fighter, const Techniques::Resources& has);

}  // namespace local_world
