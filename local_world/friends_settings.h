#pragma once
#include <functional>
#include <string>

#include "engine/base/result.h"

namespace local_world {

struct FriendsSettings {
    std::function<engine::Result<std::string>()> address;  // this machine's own in the network, as it is now
    // The link to send, or why there is none: each time that this is another.
    std::function<void(const engine::Result<std::string>& link)> tell;
};

}  // namespace local_world
