#pragma once
#include <fmt/format.h>

#include <cstdio>
#include <string_view>

namespace local_world {

// For whoever runs the program: never a password, a token or a player's words. The log may lie on a full disk: then it
// is lost, and the world goes on.
inline void report(std::string_view text) { std::fputs(fmt::format("local world: {}\n", text).c_str(), stderr); }

}  // namespace local_world
