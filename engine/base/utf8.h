#pragma once
#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

namespace engine {

// The character that begins at byte `at`, which moves on to the next. A broken byte counts as one character U+FFFD.
inline char32_t next_character(std::string_view text, std::size_t& at) {
    auto byte = [&](std::size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    unsigned first = byte(at++);
    if (first < 0x80) return first;
    int more = first >= 0xf0 && first < 0xf5 ? 3 : first >= 0xe0 ? 2 : 1;
    if (first < 0xc2 || first >= 0xf5) return 0xfffd;
    char32_t character = first & (0x3fu >> more);
    for (int i = 0; i < more; ++i) {
        unsigned next = byte(at + i);
        if ((next & 0xc0) != 0x80) return 0xfffd;
        character = character << 6 | (next & 0x3f);
    }
    constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    if (character < smallest[more] || character > 0x10ffff || (character >= 0xd800 && character < 0xe000))
        return 0xfffd;
    at += more;
    return character;
}

// Marks that have no room of their own: what joins, colours or changes the character before them.
inline bool belongs_to_previous(char32_t character) {
    constexpr std::pair<char32_t, char32_t> marks[] = {{0x300, 0x36f},   {0x200d, 0x200d},   {0x20d0, 0x20f0},
                                                       {0xfe00, 0xfe0f}, {0x1f3fb, 0x1f3ff}, {0xe0020, 0xe01ef}};
    return character >= marks[0].first && std::ranges::any_of(marks, [character](const auto& range) {
               return character >= range.first && character <= range.second;
           });
}

inline std::string_view trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    const std::size_t first = std::min(text.find_first_not_of(blanks), text.size());
    return text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

// Of the letters a to z alone.
inline std::string lower_case(std::string_view text) {
    std::string result(text);
    for (char& letter : result)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    return result;
}
inline std::string upper_case(std::string_view text) {
    std::string result(text);
    for (char& letter : result)
        if (letter >= 'a' && letter <= 'z') letter -= 'a' - 'A';
    return result;
}

// As many characters as there are, at most so many, and never a part of one.
inline std::string_view first_characters(std::string_view text, std::size_t most) {
    std::size_t end = 0;
    while (most-- > 0 && end < text.size()) next_character(text, end);
    return text.substr(0, end);
}

}  // namespace engine
