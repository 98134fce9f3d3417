#include <gtest/gtest.h>

#include "art/interface/truetype.h"

#define STB_TRUETYPE_IMPLEMENTATION
#include <stb/stb_truetype.h>

namespace art {
namespace {

// A font file as the game's text layer reads it.
class Drawn {
public:
    explicit Drawn(engine::Bytes file) : file_(std::move(file)) { EXPECT_TRUE(stbtt_InitFont(&info, file_.data(), 0)); }

    // Rows of '#' and '.', '?' where a pixel is neither full nor empty; from the top row with ink.
    std::vector<std::string> letter(char32_t code, int size) const {
        const float scale = stbtt_ScaleForMappingEmToPixels(&info, static_cast<float>(size));
        int width = 0, height = 0;
        unsigned char* pixels =
            stbtt_GetCodepointBitmap(&info, scale, scale, static_cast<int>(code), &width, &height, nullptr, nullptr);
        std::vector<std::string> rows;
        for (int y = 0; y < height; y++) {
            rows.emplace_back();
            for (int x = 0; x < width; x++) {
                const unsigned char shade = pixels[y * width + x];
                rows.back() += shade == 255 ? '#' : shade ? '?' : '.';
            }
        }
        stbtt_FreeBitmap(pixels, nullptr);
        return rows;
    }

    stbtt_fontinfo info{};

private:
    engine::Bytes file_;
};

// The drawing of a letter without its empty border, each pixel `zoom` wide and high.
std::vector<std::string> inked(const Glyph& glyph, int zoom) {
    int left = glyph.width(), right = 0, top = glyph.height(), bottom = 0;
    for (int y = 0; y < glyph.height(); y++)
        for (int x = 0; x < glyph.width(); x++)
            if (glyph.ink(x, y)) {
                left = std::min(left, x), right = std::max(right, x + 1);
                top = std::min(top, y), bottom = std::max(bottom, y + 1);
            }
    std::vector<std::string> rows;
    for (int y = top * zoom; y < bottom * zoom; y++) {
        rows.emplace_back();
        for (int x = left * zoom; x < right * zoom; x++) rows.back() += glyph.ink(x / zoom, y / zoom) ? '#' : '.';
    }
    return rows;
}

TEST(Fonts, PixelsStayWholeAtEveryMultipleOfTheirSize) {
    for (const char* name : {"title", "text"}) {
        const PixelFont& font = pixel_font(name);
        const Drawn drawn(write_truetype(outlined(font, "Test")));
        for (const auto& [code, glyph] : font.glyphs)
            for (int zoom : {1, 2, 3})
                EXPECT_EQ(drawn.letter(code, pixel_font_size * zoom), inked(glyph, zoom))
                    << name << " " << static_cast<unsigned>(code) << " ×" << zoom;
    }
}

TEST(Fonts, LettersStandAsFarApartAsInTheDrawings) {
    const PixelFont& font = pixel_font("text");
    const Drawn drawn(write_truetype(outlined(font, "Test")));
    const float pixel = stbtt_ScaleForMappingEmToPixels(&drawn.info, pixel_font_size);
    const std::u32string text = U"Te W\u00a0Yo";
    float width = 0;
    for (std::size_t i = 0; i + 1 < text.size(); i++) {
        int advance = 0;
        stbtt_GetCodepointHMetrics(&drawn.info, static_cast<int>(text[i]), &advance, nullptr);
        advance += stbtt_GetCodepointKernAdvance(&drawn.info, static_cast<int>(text[i]), static_cast<int>(text[i + 1]));
        width += static_cast<float>(advance) * pixel;
    }
    EXPECT_EQ(width, static_cast<float>(font.width("Te W Yo") - font.width("o")));
}

TEST(FontDrawings, AMistakeIsNamedWithItsLine) {
    const std::pair<const char*, const char*> cases[] = {
        {": A\n", "line 1: no font yet"},
        {"font f\n: A B\n| #\n", "line 3: too few columns"},
        {"font f\n: A\n| # #\n", "line 3: too many columns"},
        {"font f\n: A\n| ##\n_ #\n", "line 4: uneven width in column of #"},
        {"font f\n+ ring AÅ\n", "line 2: no mark ring"},
        {"font f\nkern -1 T\n", "line 2: not a pair: T"},
    };
    for (const auto& [drawings, mistake] : cases) {
        const auto fonts = read_pixel_fonts(drawings);
        ASSERT_FALSE(fonts) << drawings;
        EXPECT_EQ(fonts.error(), mistake);
    }
}

}  // namespace
}  // namespace art
