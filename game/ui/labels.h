#pragma once
// How the words on buttons are compared: without blanks around them, and without capitals.
#include <string>
#include <string_view>

namespace game {

inline std::string normal_label(std::string_view text) {
    constexpr std::string_view blanks = " \t\n\r";
    const auto first = text.find_first_not_of(blanks);
    if (first == text.npos) return {};
    std::string label(text.substr(first, text.find_last_not_of(blanks) - first + 1));
    for (char& letter : label)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    return label;
}

}  // namespace game
