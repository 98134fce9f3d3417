#pragma once
// What the player can ask for by a key or a button, whichever it is bound to. The world offers it to its parts in turn
// (`Inside::press`); what nobody answers does nothing.
#include <cstddef>
#include <cstdint>
#include <string_view>

namespace game {

enum class Action : std::uint8_t {
    nothing,
    left,  // the four that steer are asked for as long as their key is held
    right,
    up,
    down,
    run,  // on and off
    jump,
    dash,
    menu,
    strike,  // skills; the four places of the skill bar stand for what lies in them
    kick,
    pulse,
    guard,
    burst,
    slot_0,
    slot_1,
    slot_2,
    slot_3,
    talk,
    inventory,
    mount,
    chat,
    count
};
inline constexpr std::size_t action_count = static_cast<std::size_t>(Action::count);
inline constexpr int slot_count = 4;
constexpr Action slot_action(int slot) { return static_cast<Action>(static_cast<int>(Action::slot_0) + slot); }

// The names in the documents and in the player's file of keys. An unknown one is no action.
std::string_view name_of(Action action);
Action action_named(std::string_view name);

}  // namespace game
