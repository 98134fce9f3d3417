#pragma once
// Links come from servers and other players: only web pages and mail addresses are handed to the system.
#include <string_view>

namespace engine {

bool is_safe_link(std::string_view url);

}  // namespace engine
