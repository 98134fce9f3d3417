#pragma once
// Arguments of the calls that players make.
#include "local_world/crowd.h"
#include "local_world/wire.h"

namespace local_world {

Bytes text_argument(std::string_view text);
// A step: its number, and the revision of the motion that it goes on.
Bytes movement(std::uint32_t number, const Point& place, std::uint32_t revision);
Bytes combat_action(std::string_view verb, float yaw);
Bytes social_action(std::string_view action, std::string_view target);

}  // namespace local_world
