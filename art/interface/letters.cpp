// The letters that our own fonts lack, and emoji, from free fonts. The first that has a letter gives it.
#include "art/interface/letters.h"

#include <optional>

#include "art/core/files.h"
#include "art/interface/interface.h"

#define STBTT_STATIC
#define STB_TRUETYPE_IMPLEMENTATION
#include <stb/stb_truetype.h>

namespace art {
namespace {

using engine::EmojiPicture;
using engine::LetterPicture;

// bake_letters asks small_font first and large_font only for what that lacks. small_font is
// gzipped and has to be inflated before SmallFont can read it.
constexpr const char *emoji_font = "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf",
                     *small_font = "/usr/share/fonts/X11/misc/b12.pcf.gz",
                     *large_font = "/usr/share/fonts/opentype/unifont/unifont.otf";
constexpr std::string_view notice =
    "Letters: (c) 2000-2004 /efont/ The Electronic Font Open Laboratory, BSD-3-Clause; (c) 1998-2022 Roman Czyborra, "
    "Paul Hardy, Qianqian Fang, Andrew Miller, Johnnie Weaver, David Corbett, Nils Moskopp, Rebecca Bettencourt, et "
    "al., SIL Open Font License 1.1. Emoji: (c) 2013-2017 Google Inc., SIL Open Font License 1.1. "
    "https://opensource.org/license/bsd-3-clause https://scripts.sil.org/OFL";

// Signs, and scripts that are written from left to right, letter beside letter.
constexpr std::pair<char32_t, char32_t> plain_scripts[] = {
    {0x00a1, 0x02ff},  // Latin
    {0x0370, 0x058f},  // Greek, Cyrillic, Armenian
    {0x10a0, 0x10ff},  // Georgian
    {0x1200, 0x167f},  // Ethiopic, Cherokee, Canadian
    {0x1e00, 0x1fff},  // Latin and Greek with more marks
    {0x2010, 0x2bff},  // signs
    {0x2d30, 0x2d7f},  // Tifinagh
    {0x2e80, 0xa4cf},  // Chinese, Japanese, Yi
    {0xac00, 0xd7a3},  // Korean
    {0xf900, 0xfaff},  // more Chinese
    {0xfe30, 0xfe4f},  // its upright signs
    {0xff01, 0xffee},  // wide Latin, narrow Japanese
};

// A number in a font file, its high byte first; 0 beyond the end.
std::size_t number(std::string_view file, std::size_t at, std::size_t bytes) {
    std::size_t value = 0;
    // The bytes 01 02 give 1 << 8 | 2 = 258. The cast keeps bytes from 0x80 up from turning
    // negative and flooding the higher bits.
    for (const std::size_t end = at + bytes; at < end; at++)
        value = value << 8 | (at < file.size() ? static_cast<unsigned char>(file[at]) : 0u);
    return value;
}

// A bitmap font of the X Window System. Its letters are 12 rows high, 10 of them above the baseline.
class SmallFont {
public:
    // Reads the table directory of a PCF file: entries of 16 bytes from byte 8, each with its kind
    // first and its offset in the last four bytes, of which three are used. The 4 added skips the
    // format word that opens a table. Only a view is kept, so the file's bytes must outlive this
    // object.
    explicit SmallFont(std::string_view file) : file_(file) {
        for (std::size_t i = 0; i < number(file, 4, 1); i++) {
            const std::size_t entry = 8 + 16 * i, at = entry + 12;  // these have their low byte first
            tables_[number(file, entry, 1)] =
                4 + (number(file, at, 1) | number(file, at + 1, 1) << 8 | number(file, at + 2, 1) << 16);
        }
    }

    std::optional<LetterPicture> letter(char32_t character) {
        const std::size_t metrics = tables_[4], pictures = tables_[8], codes = tables_[32];
        const std::size_t first = number(file_, codes, 2), last = number(file_, codes + 2, 2),
                          first_page = number(file_, codes + 4, 2), last_page = number(file_, codes + 6, 2),
                          page = character >> 8, place = character & 255;
        if (page < first_page || page > last_page || place < first || place > last) return {};
        // Codes lie page by page, each page last - first + 1 long. With pages from 0 and places 0
        // to 255, U+0416 is 4 * 256 + 22 = 1046.
        const std::size_t nth = (page - first_page) * (last - first + 1) + place - first;
        const std::size_t glyph = number(file_, codes + 10 + 2 * nth, 2);
        // PCF's mark for a code without a glyph; the caller then tries the other font.
        if (glyph == 0xffff) return {};
        // Behind the format word lie the glyph count, one offset per glyph and four total sizes,
        // then the pixels: 4 + 4 * count + 16 bytes in all.
        const std::size_t rows =
            pictures + 20 + 4 * number(file_, pictures, 4) + number(file_, pictures + 4 + 4 * glyph, 4);
        LetterPicture out{.character = character};
        // Compressed metrics take five bytes per glyph, after a count of two bytes. The width is
        // the third of them and is stored with 128 added, so 140 means 12.
        out.advance = static_cast<std::uint32_t>(number(file_, metrics + 4 + 5 * glyph, 1) - 128);
        std::size_t ink = 0;
        for (std::size_t y = 0; y < 12; y++) {
            const std::size_t row = number(file_, rows + 4 * y, 2);
            // Row 10 is the first below the baseline and lands at index above, which lines these
            // letters up with those of large_letter.
            out.rows[y + LetterPicture::above - 10] = static_cast<std::uint16_t>(row);
            ink |= row;
        }
        // The leftmost pixel is bit 0x8000, so this tests the last column within the advance: for
        // an advance of 6 that is column 5, bit 0x0400.
        if (ink << out.advance & 0x10000) out.advance++;  // it would touch the next
        return out;
    }

private:
    std::string_view file_;
    std::map<std::size_t, std::size_t> tables_;  // by kind
};

// From an outline font whose pixels are whole at size 16.
std::optional<LetterPicture> large_letter(const stbtt_fontinfo& font, char32_t character) {
    constexpr int edge = LetterPicture::height;
    const int glyph = stbtt_FindGlyphIndex(&font, static_cast<int>(character));
    // stb_truetype returns 0 when the font lacks the character; drawing glyph 0 would give its box
    // for missing letters.
    if (!glyph) return {};
    const float scale = stbtt_ScaleForMappingEmToPixels(&font, edge);
    int advance = 0, left = 0, top = 0;
    stbtt_GetGlyphHMetrics(&font, glyph, &advance, nullptr);
    stbtt_GetGlyphBitmapBox(&font, glyph, scale, scale, &left, &top, nullptr, nullptr);
    // The box counts rows from the baseline, upward negative; adding above makes them rows of the
    // picture. The clamps keep the start inside pixels, and the room passed below, edge - left and
    // edge - top, cuts off what would stick out.
    left = std::clamp(left, 0, edge - 1), top = std::clamp(top + LetterPicture::above, 0, edge - 1);
    std::array<unsigned char, edge * edge> pixels{};
    stbtt_MakeGlyphBitmap(&font, &pixels[static_cast<std::size_t>(top * edge + left)], edge - left, edge - top, edge,
                          scale, scale, glyph);
    LetterPicture out{.character = character};
    out.advance = static_cast<std::uint32_t>(std::lround(static_cast<float>(advance) * scale));
    // Coverage above half counts as ink. With an edge of 16, pixel 35 is row 2, column 3, and sets
    // bit 0x1000.
    for (std::size_t i = 0; i < pixels.size(); i++)
        if (pixels[i] > 127) out.rows[i / edge] |= static_cast<std::uint16_t>(0x8000 >> i % edge);
    return out;
}

// Each pixel is the mean of those it covers.
EmojiPicture shrunk(std::size_t character, const engine::Image& large) {
    constexpr int edge = EmojiPicture::edge;
    EmojiPicture out{.character = static_cast<std::uint32_t>(character)};
    // Takes the middle square of a wide picture: 136 by 128 gives size 128 and margin 4. A tall
    // one keeps its upper part.
    const int size = std::min(large.width, large.height), margin = (large.width - size) / 2;
    for (int i = 0; i < edge * edge; i++) {
        const int left = i % edge * size / edge, right = (i % edge + 1) * size / edge;
        const int top = i / edge * size / edge, bottom = (i / edge + 1) * size / edge;
        int sums[3] = {}, ink = 0;
        for (int y = top; y < bottom; y++)
            for (int x = left; x < right; x++) {
                const std::uint8_t* pixel = large.at(margin + x, y);
                // Colours are weighted by opacity, so the hidden colour of a transparent pixel
                // doesn't tint the mean.
                for (int k = 0; k < 3; k++) sums[k] += pixel[k] * pixel[3];
                ink += pixel[3];
            }
        // Below a mean opacity of 115, about 45 percent, the pixel stays 0.
        if (ink < (right - left) * (bottom - top) * 115) continue;  // of 255
        // The leading 1 ends up as bit 15 above five bits each of red, green and blue. It keeps
        // opaque black, 0x8000, apart from an empty pixel; pure red is 0xfc00.
        int colour = 1;
        for (const int sum : sums) colour = colour << 5 | sum / ink >> 3;
        out.pixels[static_cast<std::size_t>(i)] = static_cast<std::uint16_t>(colour);
    }
    return out;
}

// From a TrueType file that holds PNG pictures instead of outlines.
std::vector<EmojiPicture> read_emoji(std::string_view file) {
    // By tag, the offset of each table. The directory has records of 16 bytes from byte 12, with
    // the offset 8 bytes into each.
    std::map<std::string_view, std::size_t> tables;
    for (std::size_t i = 0; i < number(file, 4, 2); i++)
        tables[file.substr(12 + 16 * i, 4)] = number(file, 20 + 16 * i, 4);

    std::map<std::size_t, std::size_t> pictures;  // by glyph
    // Only the first picture size listed in CBLC is used; its record starts at byte 8 of the
    // table.
    const std::size_t places = tables["CBLC"], lists = places + number(file, places + 8, 4);
    for (std::size_t entry = lists; entry < lists + 8 * number(file, places + 16, 4); entry += 8) {
        const std::size_t first = number(file, entry, 2), last = number(file, entry + 2, 2),
                          list = lists + number(file, entry + 4, 4), start = tables["CBDT"] + number(file, list + 4, 4);
        // Expects lists with one offset of four bytes per glyph, counted from the list's own start
        // in CBDT.
        for (std::size_t glyph = first; glyph <= last; glyph++)
            pictures[glyph] = start + number(file, list + 8 + 4 * (glyph - first), 4);
    }

    std::vector<EmojiPicture> out;
    const std::size_t maps = tables["cmap"];
    // Stops at the first map that yields pictures, so that a second map can't add the same
    // characters again.
    for (std::size_t i = 0; i < number(file, maps + 2, 2) && out.empty(); i++) {
        const std::size_t map = maps + number(file, maps + 8 + 8 * i, 4), groups = map + 16;
        if (number(file, map, 2) != 12) continue;  // the only kind that reaches beyond U+FFFF
        for (std::size_t group = groups; group < groups + 12 * number(file, map + 12, 4); group += 12) {
            const std::size_t first = number(file, group, 4), last = number(file, group + 4, 4);
            // Characters below U+2000, such as digits, are passed over even if the font has
            // pictures for them. Glyphs run along with the characters: in a group from U+1F600 at
            // glyph 500, U+1F603 is glyph 503.
            for (std::size_t character = std::max<std::size_t>(first, 0x2000); character <= last; character++) {
                const auto picture = pictures.find(number(file, group + 8, 4) + character - first);
                if (picture == pictures.end()) continue;
                // Five bytes of metrics come first, then the length of the PNG, then the PNG
                // itself at byte 9. A picture that can't be decoded is left out without a
                // complaint.
                const std::size_t size = number(file, picture->second + 5, 4);
                const auto png = engine::decode_image(engine::as_bytes(file.substr(picture->second + 9, size)));
                if (png) out.push_back(shrunk(character, *png));
            }
        }
    }
    return out;
}

template <class T>
std::string_view bytes_of(const std::vector<T>& all) {
    // The raw memory of the elements becomes file content, so a change to the layout of T changes
    // the format of letters.bin. The view holds only while the vector lives unchanged.
    return {reinterpret_cast<const char*>(all.data()), all.size() * sizeof(T)};
}

}  // namespace

// The magic and the notice stay uncompressed at the head, closed by a line break. The gzipped part
// begins with both counts, without which the end of the letters and the start of the emoji
// couldn't be told.
std::string letter_file(std::string_view whose, const std::vector<LetterPicture>& letters,
                        const std::vector<EmojiPicture>& emoji) {
    const std::vector<std::uint32_t> counts{static_cast<std::uint32_t>(letters.size()),
                                            static_cast<std::uint32_t>(emoji.size())};
    std::string content(bytes_of(counts));
    content.append(bytes_of(letters)).append(bytes_of(emoji));
    return std::string(engine::PictureFace::magic).append(whose).append("\n").append(gzip(content));
}

void bake_letters(Tray& tray) {
    const auto small_file = engine::inflate_gzip(engine::as_bytes(tray.read(small_font)));
    const std::string large_file = tray.read(large_font);
    // stb_truetype keeps a pointer to the font's bytes instead of a copy, so large_file must live
    // until the last call of large_letter.
    stbtt_fontinfo large;
    if (!small_file || !stbtt_InitFont(&large, reinterpret_cast<const unsigned char*>(large_file.data()), 0))
        return tray.fail("the fonts with more letters can't be read");
    SmallFont small(engine::text_view(*small_file));
    std::vector<LetterPicture> letters;
    // The ranges ascend and don't overlap, so the letters come out in order and without
    // duplicates.
    for (const auto& [first, last] : plain_scripts)
        for (char32_t character = first; character <= last; character++) {
            std::optional<LetterPicture> letter = small.letter(character);
            if (!letter) letter = large_letter(large, character);
            if (letter) letters.push_back(*letter);
        }
    // The file's text is gone after this statement; that is enough, because the emoji hold their
    // own pixels.
    const std::vector<EmojiPicture> emoji = read_emoji(tray.read(emoji_font));
    // read_emoji reports no errors: a missing table or map shows only as an empty result.
    if (emoji.empty()) return tray.fail("the font with emoji can't be read");
    tray.write(font_folder + std::string("letters.bin"), letter_file(notice, letters, emoji));
}

}  // namespace art
