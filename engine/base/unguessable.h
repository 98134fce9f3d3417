#pragma once
// For what nobody may guess, and what must never come twice.
#include <string>

namespace engine {

std::string unguessable_hex(std::size_t bytes);  // from the system's own chance

}  // namespace engine
