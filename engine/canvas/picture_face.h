#pragma once
// Letters as small pictures, for scripts with thousands of them, and emoji in their colours. Their pixels are as large
// as those of the game's own letters beside them.
#include <array>

#include "engine/canvas/face.h"

namespace engine {

struct LetterPicture {
    static constexpr int height = 16, above = 14;  // rows, and those above the baseline
    std::uint32_t character = 0, advance = 0;
    std::array<std::uint16_t, height> rows{};  // from the top; the highest bit is the leftmost pixel
};

struct EmojiPicture {
    static constexpr int edge = 12, above = 9;
    std::uint32_t character = 0;
    std::array<std::uint16_t, edge * edge> pixels{};  // a bit for ink, then five each of red, green and blue
};

// The file opens with a line that says whose the letters are. A gzip stream follows: how many letters and how many
// emoji, in four bytes each, then the structures above as they lie in memory, in order.
class PictureFace final : public Face {
public:
    static constexpr std::string_view magic = "brackenfold letters 1. ";

    static Result<std::unique_ptr<Face>> read(ByteView file);
    int glyph_of(char32_t character) const override;

private:
    PictureFace() { metrics_ = {.units_per_em = 8, .ascent = 9, .descent = 3, .grid = 8}; }
    int units_across(int glyph) const override;
    Image rasterise(int glyph, int size, Glyph& place) const override;

    // Glyphs are numbered through both. The first letter is a blank, for what is missing.
    std::vector<LetterPicture> letters_;
    std::vector<EmojiPicture> emoji_;
};

}  // namespace engine
