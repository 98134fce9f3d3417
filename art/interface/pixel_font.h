#pragma once
// Pixel letters as font_drawings.cpp draws them: rows of ink around a baseline, and how letters stand beside each
// other.
#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "art/core/picture.h"
#include "engine/base/result.h"

namespace art {

// At this size one font pixel is one device pixel; whole multiples of it keep every pixel whole.
inline constexpr int pixel_font_size = 8;
// The whole step that the game takes for a wished size.
inline int pixel_font_zoom(int size) { return std::max(1, (size + pixel_font_size / 2) / pixel_font_size); }

struct Glyph {
    std::vector<std::string> rows;  // '#' is ink
    int above = 0;                  // rows above the baseline; the rest hangs below

    int width() const { return static_cast<int>(rows[0].size()); }
    int height() const { return static_cast<int>(rows.size()); }
    bool ink(int x, int y) const { return rows[static_cast<std::size_t>(y)][static_cast<std::size_t>(x)] == '#'; }
};

struct PixelFont {
    int line = 12;  // from one baseline to the next
    std::map<char32_t, Glyph> glyphs;
    std::map<std::pair<char32_t, char32_t>, int> kern;

    const Glyph& glyph(char32_t letter) const;  // '?' for a letter that isn't drawn
    int advance(std::u32string_view text, std::size_t at) const;
    int width(std::string_view text) const;
};

using PixelFonts = std::map<std::string, PixelFont, std::less<>>;

extern const std::string_view font_drawings;
// An error names the line that is wrong.
engine::Result<PixelFonts> read_pixel_fonts(std::string_view drawings);
// "title", "text" and "small", read from our own drawings once.
const PixelFont& pixel_font(std::string_view name);

// Writes one line into a picture; with a rim, each letter gets a border of that colour.
void write(Picture& to, const PixelFont& font, int x, int baseline, std::string_view text, std::uint32_t colour,
           std::uint32_t rim = 0, int zoom = 1);
std::u32string letters(std::string_view utf8);

}  // namespace art
