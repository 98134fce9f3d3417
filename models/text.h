/*
 * Lowercases a copy of a string byte by byte, following the current C locale.
 */
#pragma once
#include <algorithm>
#include <cctype>
#include <string>

namespace models {

inline std::string lower_case(std::string text) {
    // Taking unsigned char keeps bytes above 127 from reaching tolower as negative numbers, which
    // is undefined.
    std::transform(text.begin(), text.end(), text.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return text;
}

}  // namespace models
