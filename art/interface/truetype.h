#pragma once
// A TrueType file, as the game's text layer and browsers read it: from our pixel letters, or a part of a larger font.
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "art/interface/pixel_font.h"
#include "engine/base/bytes.h"
#include "engine/base/result.h"

namespace art {

struct TrueTypeFont {
    struct Outline {
        engine::Bytes data;  // an entry of the glyf table; empty for a blank
        int advance = 0;
    };
    // What a reader has to make room for.
    struct Limits {
        int points = 0, contours = 0, composite_points = 0, composite_contours = 0, components = 0, depth = 0;
    };

    int units_per_em = 0, smallest_size = 0;
    int ascent = 0, descent = 0, x_height = 0, capital_height = 0;
    std::vector<Outline> outlines;  // the first stands for everything missing
    std::map<char32_t, int> characters;
    std::map<std::pair<int, int>, int> kern;  // by outline
    std::map<int, std::string> names;         // by the numbers of the name table
    Limits limits;
};

engine::Bytes write_truetype(const TrueTypeFont& font);

// Every block of ink becomes one rectangle.
TrueTypeFont outlined(const PixelFont& font, const std::string& family);

// The letters of a TrueType file that `wanted` names, without hinting. Its names and licence stay.
engine::Result<TrueTypeFont> subset(engine::ByteView file, const std::function<bool(char32_t)>& wanted);

}  // namespace art
