#include "engine/host/input.h"

#include "engine/base/utf8.h"

namespace engine {
namespace {

// In the order of their numbers; places without a key are empty.
constexpr int first_common = 4, first_modifier = 224;
// clang-format off
constexpr std::string_view common[] = {
    "A", "B", "C", "D", "E", "F", "G", "H", "I", "J", "K", "L", "M", "N", "O", "P", "Q", "R", "S", "T", "U", "V", "W",
    "X", "Y", "Z", "1", "2", "3", "4", "5", "6", "7", "8", "9", "0", "Enter", "Escape", "Backspace", "Tab", "Space",
    "Minus", "Equals", "Left Bracket", "Right Bracket", "Backslash", "", "Semicolon", "Apostrophe", "Grave", "Comma",
    "Period", "Slash", "Caps Lock", "F1", "F2", "F3", "F4", "F5", "F6", "F7", "F8", "F9", "F10", "F11", "F12", "", "",
    "", "Insert", "Home", "Page Up", "Delete", "End", "Page Down", "Right", "Left", "Down", "Up"};
// clang-format on
constexpr std::string_view modifiers[] = {"Left Control",  "Left Shift",  "Left Alt",  "Left Meta",
                                          "Right Control", "Right Shift", "Right Alt", "Right Meta"};
static_assert(first_common + std::size(common) == static_cast<std::size_t>(Key::up) + 1);

}  // namespace

std::string_view key_name(Key key) {
    const auto number = static_cast<std::size_t>(key);
    if (number - first_common < std::size(common)) return common[number - first_common];
    if (number - first_modifier < std::size(modifiers)) return modifiers[number - first_modifier];
    return {};
}

Key key_by_name(std::string_view name) {
    if (name.empty()) return Key::none;
    const std::string wanted = lower_case(name);
    for (int number = first_common; number < first_modifier + static_cast<int>(std::size(modifiers)); ++number)
        if (lower_case(key_name(static_cast<Key>(number))) == wanted) return static_cast<Key>(number);
    return Key::none;
}

std::vector<Key> HeldKeys::all() const {
    std::vector<Key> keys;
    for (std::size_t number = 0; number < held_.size(); ++number)
        if (held_[number]) keys.push_back(static_cast<Key>(number));
    return keys;
}

}  // namespace engine
