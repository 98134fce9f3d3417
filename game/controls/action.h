#pragma once
// What the player can ask for by a key or a button, whichever it is bound to.
#include <cstdint>
#include <string_view>

namespace game {

enum class Action : std::uint8_t { none, left, right, up, down, run, jump, menu };

// The names in the documents and in the player's file of keys. An unknown one is no action.
std::string_view name_of(Action action);
Action action_named(std::string_view name);

}  // namespace game
