#pragma once
#include <string>

namespace game {

// What a character rides, as the world's table says.
struct MountState {
    bool mounted = false;
    std::string kind;
    friend bool operator==(const MountState&, const MountState&) = default;
};

}  // namespace game
