#pragma once
#include <functional>
#include <string>

#include "local_world/secrets.h"

namespace local_world {

struct ApiSettings {
    std::string database = "brackenfold";
    PasswordCost password_cost;
    std::int64_t session_msec = 14LL * 24 * 3'600'000;
    bool all_masters = false;  // everybody at this machine is a game master, as long as this world runs
    std::function<void(std::string_view email, std::string_view code)> send_code;
};

}  // namespace local_world
