#pragma once
// Which of its addresses this machine has in the network that it shares with others nearby.
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/result.h"

namespace local_world {

struct Network {
    std::string card;  // as the system calls it: "wlan0"
    std::string address;
    bool nearby = true;  // else a tunnel, which ends far away, or this machine alone
};

std::vector<Network> networks();  // of this machine

// The one named, if it is there. Else that of the network nearby which leads everywhere: those of containers don't.
// `routes` has the form of /proc/net/route.
engine::Result<std::string> choose_address(const std::vector<Network>& networks, const std::string& routes,
                                           std::string_view named);
engine::Result<std::string> choose_address(std::string_view named);  // as it is now

}  // namespace local_world
