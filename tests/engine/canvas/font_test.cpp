/*
 * Checks how text is measured, wrapped, shortened, searched for a caret place and drawn, with
 * fonts built in memory. One helper makes an outline font whose letters are four wide at size 8,
 * so the expected widths can be counted by hand; the other makes a file of letter and emoji
 * pictures, which tests set as the fallback. Each FontTest case loads its font anew, so a fallback
 * set in one doesn't reach the next.
 */
#include "engine/canvas/font.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "art/interface/letters.h"
#include "art/interface/truetype.h"
#include "engine/base/utf8.h"
#include "engine/canvas/painter.h"

namespace engine {
namespace {

using testing::ElementsAre;

// Letters four pixels wide with their gap, in a font whose pixels are those of the screen at size 8.
Bytes square_letters(std::string_view characters, int width = 3) {
    art::PixelFont font;
    // The loop has no step of its own, as next_character moves the position past what it has read.
    for (std::size_t at = 0; at < characters.size();)
        font.glyphs[next_character(characters, at)] = {std::vector(5, std::string(std::size_t(width), '#')), 5};
    // These come after the caller's characters and replace any of the same code. With three
    // columns and the gap, a blank measures four like a letter.
    for (char32_t always : {U' ', U'-', U'–'}) font.glyphs[always] = {std::vector(1, std::string(3, '.')), 1};
    return art::write_truetype(art::outlined(font, "Squares"));
}

// Full of ink: letters, and red emoji.
Bytes pictures(std::u32string_view characters, std::u32string_view signs = {}) {
    std::vector<LetterPicture> letters;
    for (const char32_t character : characters)
        letters.push_back({.character = character, .advance = 12}), letters.back().rows.fill(0xffff);
    std::vector<EmojiPicture> emoji;
    for (const char32_t sign : signs) emoji.push_back({.character = sign}), emoji.back().pixels.fill(0xfc00);
    const std::string file = art::letter_file("ours", letters, emoji);
    return {file.begin(), file.end()};
}

struct FontTest : testing::Test {
    // The ellipsis is there because shorten ends cut text with it. The ä takes two bytes, so
    // counting bytes instead of letters would show.
    std::shared_ptr<Font> font = *Font::load(square_letters("abcdefgäxyz…"));
};

TEST_F(FontTest, MeasuresWhatWillBeDrawn) {
    EXPECT_EQ(font->width("aäx", 8), 12);
    EXPECT_EQ(font->width("aäx", 17), 24) << "the nearest whole step";
    EXPECT_EQ(font->width("a\tb\n", 8), 12) << "a blank, and nothing";
    // The scale belongs to the class, not to this font, so it has to be set back to 1 or later
    // tests would measure differently.
    Font::set_screen_scale(1.5);
    EXPECT_DOUBLE_EQ(font->width("abc", 8) * 1.5, 24) << "12 pixels wished, 16 are the nearest step";
    Font::set_screen_scale(1);
}

TEST_F(FontTest, IsDrawnForTheSizeItEndsWith) {
    DrawList enlarged, large;
    // The point (5, 10) is doubled to (10, 20) and then moved to (13, 24), and size 8 becomes 16,
    // so both lists must match.
    Painter(enlarged).moved({3, 4}).transformed(Transform::scaling(2)).text(font, 8, "abc", {5, 10});
    Painter(large).text(font, 16, "abc", {13, 24});
    EXPECT_TRUE(enlarged.repeats(large));
}

TEST_F(FontTest, WrapsAtBlanksAndInsideLongWords) {
    // Five characters of four just fill 20, and the blanks at the break belong to neither line.
    // One unit less, as below, breaks earlier.
    EXPECT_THAT(font->wrap("ab cd  ef", 8, 20), ElementsAre("ab cd", "ef"));
    EXPECT_THAT(font->wrap("ab cd", 8, 19), ElementsAre("ab", "cd"));
    // The long word fits on no line, so it starts a new one and is split after every third letter.
    EXPECT_THAT(font->wrap("a äbcdefg", 8, 12), ElementsAre("a", "äbc", "def", "g"));
    EXPECT_THAT(font->wrap("a\n\nb ", 8, 100), ElementsAre("a", "", "b"));
    EXPECT_THAT(font->wrap("", 8, 100), ElementsAre(""));
    // Even without room a line takes one letter, so wrapping comes to an end.
    EXPECT_THAT(font->wrap("abc", 8, 0), ElementsAre("a", "b", "c"));
    font->set_fallback(*Font::load(pictures(U"、你好")));
    EXPECT_THAT(font->wrap("ab 你好你", 8, 36), ElementsAre("ab 你好", "你")) << "no blanks between words";
    // 你好 would fill the 24, but then the comma would begin the next line, so 好 moves down with it.
    EXPECT_THAT(font->wrap("你好、好abc你", 8, 24), ElementsAre("你", "好、", "好abc", "你"))
        << "no line begins with a comma";
}

TEST_F(FontTest, ShortensWithDotsOnlyWhenNeeded) {
    EXPECT_EQ(font->shorten("abcd", 8, 16), "abcd");
    EXPECT_EQ(font->shorten("äbcde", 8, 16), "äbc…");
    // The dots take 4 of the 16, which leaves room for "ab " and drops its blank.
    EXPECT_EQ(font->shorten("ab defg", 8, 16), "ab…");
    // The dots stay although they are wider than the room.
    EXPECT_EQ(font->shorten("abcd", 8, 3), "…");
    EXPECT_EQ(font->shorten("", 8, -1), "");  // where a picture alone has filled the room
}

TEST_F(FontTest, FindsTheNearestGapForACaret) {
    const std::string text = "aäb";
    // The letters meet at 4 and 8, and their middles at 2, 6 and 10 decide. The ä fills bytes 1
    // and 2, so the gap behind it is byte 3; places outside the text go to its ends.
    for (auto [x, byte] : {std::pair{-5.0, 0}, {1.9, 0}, {2.1, 1}, {5.9, 1}, {6.1, 3}, {10.1, 4}, {99.0, 4}})
        EXPECT_EQ(font->position_at(text, 8, x), std::size_t(byte)) << x;
}

TEST_F(FontTest, FallsBackForLettersItLacks) {
    EXPECT_EQ(font->width("Ж", 8), 5) << "the box for a missing letter";
    // The fallback has an a as well, ten wide; the sum below shows that the font's own a of four
    // still wins.
    font->set_fallback(*Font::load(square_letters("Жa", 9)));
    EXPECT_EQ(font->width("aЖ", 16), 2 * (4 + 10));
    EXPECT_FALSE(Font::load(Bytes(100, 7)));
}

TEST_F(FontTest, DrawsLettersAndEmojiFromPictures) {
    EXPECT_EQ(font->width("aä", 8), 8);
    // Measuring is enough to note a missing letter: ä leaves the mark unset, 你 sets it.
    EXPECT_FALSE(font->lacked_letters());
    EXPECT_EQ(font->width("你", 8), 5) << "a box";
    EXPECT_TRUE(font->lacked_letters());

    const Bytes file = pictures(U"你好", U"👍🔥");
    font->set_fallback(*Font::load(file));
    // Letters here are 12 wide and emoji 13. The skin tone, the joiner and the variation selector
    // add nothing, so the last text is two emoji wide.
    for (const auto& [text, width] : {std::pair{"你", 12}, {"a好🔥", 4 + 12 + 13}, {"👍🏽\u200d👍\ufe0f", 26}}) {
        EXPECT_EQ(font->width(text, 8), width) << text;
        EXPECT_EQ(font->width(text, 16), 2 * width) << text;
    }
    DrawList list;
    Painter(list).text(font, 8, "好👍", {0, 0});
    const std::vector<Vertex>& corners = list.vertices();
    // Four corners for each of the two characters, so corner 0 belongs to the letter and corner 4
    // to the emoji, which starts after the letter's advance of 12.
    ASSERT_EQ(corners.size(), 8u);
    const Image& page = list.looks().front().texture->image();
    struct Corner {
        std::size_t number;
        float x, y;
        std::vector<int> pixel;  // beside it
    };
    for (const Corner& row : {Corner{0, 0, -14, {255, 255, 255, 255}}, {4, 12, -9, {255, 0, 0, 255}}}) {
        const Vertex& corner = corners[row.number];
        EXPECT_EQ(std::pair(corner.x, corner.y), std::pair(row.x, row.y));
        // The corner's u and v are shares of the page, so multiplying by its size gives the pixel
        // to look at.
        const std::uint8_t* pixel = page.at(int(corner.u * float(page.width)), int(corner.v * float(page.height)));
        EXPECT_EQ(std::vector<int>(pixel, pixel + 4), row.pixel);
    }
    for (std::size_t size = 0; size < file.size(); ++size)
        EXPECT_FALSE(Font::load(Bytes(file.begin(), file.begin() + std::ptrdiff_t(size)))) << size;
}

TEST_F(FontTest, KeepsAFewPagesHoweverManyLettersStrangersWrite) {
    std::u32string many;
    // This makes 12288 different letters, each of which takes three bytes in UTF-8, as the
    // encoding below assumes.
    for (char32_t letter = 0x4e00; letter < 0x7e00; ++letter) many += letter;
    font->set_fallback(*Font::load(pictures(many)));
    // Weak pointers keep no page alive, and comparing by owner still tells pages apart after they
    // are gone, when a new one may lie at an old address.
    std::set<std::weak_ptr<const Texture>, std::owner_less<>> pages;
    for (const char32_t letter : many) {
        const char utf8[] = {char(0xe0 | letter >> 12), char(0x80 | (letter >> 6 & 63)), char(0x80 | (letter & 63))};
        DrawList list;
        Painter(list).text(font, 8, {utf8, sizeof utf8}, {0, 0});
        pages.insert(list.looks().front().texture);
    }
    EXPECT_GT(pages.size(), 12u);
    EXPECT_LT(std::ranges::count_if(pages, [](const auto& page) { return !page.expired(); }), 10);
}

TEST(Utf8Test, CountsABrokenByteAsOneCharacter) {
    struct Case {
        std::string_view text;
        std::vector<char32_t> characters;
    };
    // Each byte that can't be part of a character gives one 0xfffd: a cut sequence, an overlong
    // zero, a surrogate, and a number past 0x10ffff. The z after a broken sequence is still read.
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
