#pragma once
// A TrueType file of our pixel letters, as the game's text layer and browsers read it.
#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "art/interface/pixel_font.h"
#include "engine/base/bytes.h"

namespace art {

struct TrueTypeFont {
    struct Outline {
        engine::Bytes data;  // an entry of the glyf table; empty for a blank
        int advance = 0;
    };

    int units_per_em = 0, smallest_size = 0;
    int ascent = 0, descent = 0, x_height = 0, capital_height = 0;
    std::vector<Outline> outlines;  // the first stands for everything missing
    std::map<char32_t, int> characters;
    std::map<std::pair<int, int>, int> kern;  // by outline
    std::map<int, std::string> names;         // by the numbers of the name table
    int most_points = 0, most_contours = 0;   // of an outline
};

engine::Bytes write_truetype(const TrueTypeFont& font);

// Every block of ink becomes one rectangle.
TrueTypeFont outlined(const PixelFont& font, const std::string& family);

}  // namespace art
