#pragma once
#include <fmt/format.h>

#include <cstdio>
#include <string_view>

namespace local_world {

// For whoever runs the program: never a password, a token or a player's words.
inline void report(std::string_view text) { fmt::print(stderr, "local world: {}\n", text); }

}  // namespace local_world
