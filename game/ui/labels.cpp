/*
 * Joins a key's name to a label and turns ids into words for the screen.
 */
#include "game/ui/labels.h"

#include <fmt/format.h>

namespace game {

std::string with_key(std::string_view name, std::string_view key) {
    return key.empty() ? std::string(name) : fmt::format("{} [{}]", name, key);
}

std::string in_words(std::string_view id) {
    std::string words;
    bool begins = true, after_small = false;
    for (const char letter : id) {
        const bool small = letter >= 'a' && letter <= 'z', capital = letter >= 'A' && letter <= 'Z',
                   number = letter >= '0' && letter <= '9';
        // A run of capitals stays one word and keeps only its first capital: "HP2" gives "Hp2",
        // while "strike33" gives "Strike 33". Two underscores make one space.
        begins |= letter == '_' || (after_small && (capital || number));
        after_small = small;
        if (letter == '_') continue;
        if (begins && !words.empty()) words += ' ';
        const std::string_view one(&letter, 1);
        words += std::exchange(begins, false) ? engine::upper_case(one) : engine::lower_case(one);
    }
    return words;
}

}  // namespace game
