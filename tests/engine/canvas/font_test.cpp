#include "engine/canvas/font.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "art/interface/truetype.h"
#include "engine/base/utf8.h"
#include "engine/canvas/painter.h"

namespace engine {
namespace {

using testing::ElementsAre;

// Letters four pixels wide with their gap, in a font whose pixels are those of the screen at size 8.
Bytes square_letters(std::string_view characters, int width = 3) {
    art::PixelFont font;
    for (std::size_t at = 0; at < characters.size();)
        font.glyphs[next_character(characters, at)] = {std::vector(5, std::string(std::size_t(width), '#')), 5};
    for (char32_t always : {U' ', U'-', U'–'}) font.glyphs[always] = {std::vector(1, std::string(3, '.')), 1};
    return art::write_truetype(art::outlined(font, "Squares"));
}

struct FontTest : testing::Test {
    std::shared_ptr<Font> font = *Font::load(square_letters("abcdefgäxyz…"));
};

TEST_F(FontTest, MeasuresWhatWillBeDrawn) {
    EXPECT_EQ(font->width("aäx", 8), 12);
    EXPECT_EQ(font->width("aäx", 17), 24) << "the nearest whole step";
    EXPECT_EQ(font->width("a\tb\n", 8), 12) << "a blank, and nothing";
    Font::set_screen_scale(1.5);
    EXPECT_DOUBLE_EQ(font->width("abc", 8) * 1.5, 24) << "12 pixels wished, 16 are the nearest step";
    Font::set_screen_scale(1);
}

TEST_F(FontTest, IsDrawnForTheSizeItEndsWith) {
    DrawList enlarged, large;
    Painter(enlarged).moved({3, 4}).transformed(Transform::scaling(2)).text(font, 8, "abc", {5, 10});
    Painter(large).text(font, 16, "abc", {13, 24});
    EXPECT_TRUE(enlarged.repeats(large));
}

TEST_F(FontTest, WrapsAtBlanksAndInsideLongWords) {
    EXPECT_THAT(font->wrap("ab cd  ef", 8, 20), ElementsAre("ab cd", "ef"));
    EXPECT_THAT(font->wrap("ab cd", 8, 19), ElementsAre("ab", "cd"));
    EXPECT_THAT(font->wrap("a äbcdefg", 8, 12), ElementsAre("a", "äbc", "def", "g"));
    EXPECT_THAT(font->wrap("a\n\nb ", 8, 100), ElementsAre("a", "", "b"));
    EXPECT_THAT(font->wrap("", 8, 100), ElementsAre(""));
    EXPECT_THAT(font->wrap("abc", 8, 0), ElementsAre("a", "b", "c"));
}

TEST_F(FontTest, ShortensWithDotsOnlyWhenNeeded) {
    EXPECT_EQ(font->shorten("abcd", 8, 16), "abcd");
    EXPECT_EQ(font->shorten("äbcde", 8, 16), "äbc…");
    EXPECT_EQ(font->shorten("ab defg", 8, 16), "ab…");
    EXPECT_EQ(font->shorten("abcd", 8, 3), "…");
    EXPECT_EQ(font->shorten("", 8, -1), "");  // where a picture alone has filled the room
}

TEST_F(FontTest, FindsTheNearestGapForACaret) {
    const std::string text = "aäb";
    for (auto [x, byte] : {std::pair{-5.0, 0}, {1.9, 0}, {2.1, 1}, {5.9, 1}, {6.1, 3}, {10.1, 4}, {99.0, 4}})
        EXPECT_EQ(font->position_at(text, 8, x), std::size_t(byte)) << x;
}

TEST_F(FontTest, FallsBackForLettersItLacks) {
    EXPECT_EQ(font->width("Ж", 8), 5) << "the box for a missing letter";
    font->set_fallback(*Font::load(square_letters("Жa", 9)));
    EXPECT_EQ(font->width("aЖ", 16), 2 * (4 + 10));
    EXPECT_FALSE(Font::load(Bytes(100, 7)));
}

TEST(Utf8Test, CountsABrokenByteAsOneCharacter) {
    struct Case {
        std::string_view text;
        std::vector<char32_t> characters;
    };
    for (const Case& row :
         {Case{"aä€😀", {U'a', U'ä', U'€', U'😀'}}, Case{"\xc3", {0xfffd}}, Case{"\xe2\x82z", {0xfffd, 0xfffd, U'z'}},
          Case{"\xc0\x80", {0xfffd, 0xfffd}}, Case{"\xed\xa0\x80", {0xfffd, 0xfffd, 0xfffd}},
          Case{"\xf4\x90\x80\x80", {0xfffd, 0xfffd, 0xfffd, 0xfffd}}}) {
        std::vector<char32_t> read;
        for (std::size_t at = 0; at < row.text.size();) read.push_back(next_character(row.text, at));
        EXPECT_EQ(read, row.characters) << testing::PrintToString(row.text);
    }
}

}  // namespace
}  // namespace engine
