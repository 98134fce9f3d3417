#pragma once
// Byte sequences written by hand: pairs of hex digits, and after a "#" what they mean.
#include <fstream>
#include <stdexcept>
#include <string>

#include "engine/base/digest.h"

inline engine::Bytes hex_fixture(const std::string& name) {
    std::ifstream file("tests/fixtures/wire/" + name);
    if (!file) throw std::runtime_error("no fixture " + name);
    std::string digits;
    for (std::string line; std::getline(file, line);)
        for (const char letter : line.substr(0, line.find('#')))
            if (letter != ' ') digits += letter;
    return engine::from_hex(digits).value();
}
