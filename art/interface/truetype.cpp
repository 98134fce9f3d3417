/*
 * Turns pixel letters into a font held in memory, and such a font into the bytes of a TrueType
 * file. outlined() merges the ink of each glyph into rectangles, encodes them as glyf entries and
 * fills a TrueTypeFont; write_truetype() builds the tables from one, sorts them by tag and joins
 * them behind a directory. Outline numbers tie the tables together: character map, kerning, widths
 * and offsets all go by the position in outlines. The check sum of the whole file goes in last,
 * once all other bytes stand.
 */
#include "art/interface/truetype.h"

#include <algorithm>
#include <array>
#include <bit>
#include <string_view>

#include "engine/base/check.h"

namespace art {
namespace {

// Numbers in a font file have their high byte first.
class Table {
public:
    Table& u8(int value) {
        bytes.push_back(static_cast<std::uint8_t>(value));
        return *this;
    }
    // u8() keeps the low eight bits, so negative numbers come out in two's complement: u16(-63)
    // writes 0xff and 0xc1.
    Table& u16(int value) { return u8(value >> 8).u8(value); }
    Table& u32(std::uint32_t value) { return u16(static_cast<int>(value >> 16)).u16(static_cast<int>(value & 0xffff)); }
    Table& u16s(std::initializer_list<int> values) {
        for (int value : values) u16(value);
        return *this;
    }
    Table& text(std::string_view tag) {
        bytes.insert(bytes.end(), tag.begin(), tag.end());
        return *this;
    }
    Table& append(const engine::Bytes& more) {
        bytes.insert(bytes.end(), more.begin(), more.end());
        return *this;
    }
    // Tables must start on a multiple of four bytes. Entries of glyf are padded too, which keeps
    // the offsets in loca aligned.
    Table& pad_to_four() {
        while (bytes.size() % 4) bytes.push_back(0);
        return *this;
    }
    int size() const { return static_cast<int>(bytes.size()); }

    engine::Bytes bytes;
};

// The cast brings back the sign: 0xff and 0xc1 make 65473, which becomes -63.
int signed_at(const engine::Bytes& data, std::size_t at) {
    return static_cast<std::int16_t>(data[at] << 8 | data[at + 1]);
}

struct Box {
    int left = 0, bottom = 0, right = 0, top = 0;
};
// An entry begins with its number of contours, so the box sits in bytes 2 to 9. A blank has no
// bytes and counts as a box of zeros.
Box box_of(const TrueTypeFont::Outline& outline) {
    if (outline.data.empty()) return {};
    return {signed_at(outline.data, 2), signed_at(outline.data, 4), signed_at(outline.data, 6),
            signed_at(outline.data, 8)};
}

// Starts from a box of zeros, so the origin is always inside and blanks change nothing.
Box bounds(const TrueTypeFont& font) {
    Box all;
    for (const auto& outline : font.outlines) {
        const Box box = box_of(outline);
        all = {std::min(all.left, box.left), std::min(all.bottom, box.bottom), std::max(all.right, box.right),
               std::max(all.top, box.top)};
    }
    return all;
}

// Tables that are searched by halves carry the numbers of that search in their head.
struct Search {
    int range, selector, shift;
    // range is the largest power of two that fits into count, times the width of an entry; shift
    // is the rest. Ten tables of 16 bytes give selector 3, range 128 and shift 160 - 128 = 32.
    // count must be at least 1, or the selector would be -1.
    Search(int count, int width) {
        selector = std::bit_width(static_cast<unsigned>(count)) - 1;
        range = (1 << selector) * width;
        shift = count * width - range;
    }
};

Table head(const TrueTypeFont& font) {
    const Box box = bounds(font);
    Table out;
    out.u32(0x10000).u32(0x10000).u32(0);  // version, revision; the check sum comes last of all
    out.u32(0x5f0f3cf5).u16(0b1011).u16(font.units_per_em);
    for (int i = 0; i < 4; i++) out.u32(0);  // made and changed: no dates, so that every build is the same
    // The 1 before the last number says that loca holds 32-bit offsets. write_truetype() writes
    // them so, and the two must change together.
    out.u16s({box.left, box.bottom, box.right, box.top, 0, font.smallest_size, 2, 1, 0});
    return out;
}

Table hhea(const TrueTypeFont& font) {
    int advance = 0, left = 0, right = 0, extent = 0;
    for (const auto& outline : font.outlines) {
        const Box box = box_of(outline);
        advance = std::max(advance, outline.advance);
        left = std::min(left, box.left);
        // The space to the right of the ink. The minimum starts at zero, so it stays zero unless
        // some ink sticks out past its advance.
        right = std::min(right, outline.advance - box.right);
        extent = std::max(extent, box.right);
    }
    Table out;
    out.u32(0x10000).u16s({font.ascent, -font.descent, 0, advance, left, right, extent, 1, 0, 0, 0, 0, 0, 0, 0});
    // The number of widths in hmtx, where each outline has an entry of its own.
    return out.u16(static_cast<int>(font.outlines.size()));
}

Table maxp(const TrueTypeFont& font) {
    Table out;
    out.u32(0x10000).u16(static_cast<int>(font.outlines.size()));
    return out.u16s({font.most_points, font.most_contours, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0});
}

Table os2(const TrueTypeFont& font) {
    const Box box = bounds(font);
    const int em = font.units_per_em;
    // Needs at least one character. The map is sorted, so its ends are the lowest and the highest
    // letter.
    const char32_t first = font.characters.begin()->first, last = font.characters.rbegin()->first;
    Table out;
    out.u16s({4, em / 2, 400, 5, 0});                                  // average width, weight, width
    out.u16s({em / 2, em / 2, 0, em / 4, em / 2, em / 2, 0, em / 2});  // small raised and lowered letters
    out.u16s({em / 8, em / 3, 0}).u32(0).u32(0).u16(0);                // strike-out, class, look
    out.u32(0b111).u32(0).u32(0).u32(0).text("BRFD").u16(0b11000000);  // Latin; regular, use our line height
    out.u16s({static_cast<int>(first), static_cast<int>(std::min<char32_t>(last, 0xffff))});
    out.u16s({font.ascent, -font.descent, 0, box.top, -box.bottom}).u32(1).u32(0);
    return out.u16s({font.x_height, font.capital_height, 0, ' ', 1});
}

// Runs of neighbouring characters whose outlines are neighbours too.
Table cmap(const TrueTypeFont& font) {
    // A run finds the outline by adding shift to the code. If 'A' (65) is outline 2 and 'B' (66)
    // is outline 3, both have shift -63 and share a run; a gap in the codes or a jump in the
    // outlines starts a new one.
    struct Run {
        int first, last, shift;
    };
    std::vector<Run> runs;
    for (auto [letter, outline] : font.characters) {
        const int code = static_cast<int>(letter);
        engine::check(code < 0xffff, "fonts hold letters of the basic plane only");
        if (!runs.empty() && runs.back().last + 1 == code && runs.back().shift == outline - code)
            runs.back().last = code;
        else
            runs.push_back({code, code, outline - code});
    }
    // The format wants a last run that ends at 0xffff. Shift 1 takes that code to 0x10000, which
    // in 16 bits is outline 0, the one for missing letters. That is why the check above keeps
    // 0xffff out of the characters.
    runs.push_back({0xffff, 0xffff, 1});
    const int count = static_cast<int>(runs.size());
    const Search search(count, 2);
    Table out;
    out.u16s({0, 1, 3, 1}).u32(12);
    // The length is 14 bytes of head, 2 of filler after the first list, and 8 for each run, which
    // has one 16-bit number in each of the four lists.
    out.u16s({4, 16 + count * 8, 0, count * 2, search.range, search.selector, search.shift});
    for (const Run& run : runs) out.u16(run.last);
    out.u16(0);
    for (const Run& run : runs) out.u16(run.first);
    for (const Run& run : runs) out.u16(run.shift);
    // Zero means that code plus shift is already the outline, with no list of numbers to look it
    // up in.
    for (int i = 0; i < count; i++) out.u16(0);
    return out;
}

// The map is sorted by left and then by right outline, the order that a search by halves relies
// on. Search needs at least one pair, so write_truetype() leaves this table out when there is
// none.
Table kern(const TrueTypeFont& font) {
    const int count = static_cast<int>(font.kern.size());
    const Search search(count, 6);
    Table out;
    out.u16s({0, 1, 0, 14 + count * 6, 1, count, search.range, search.selector, search.shift});
    for (auto [pair, by] : font.kern) out.u16s({pair.first, pair.second, by});
    return out;
}

Table name(const TrueTypeFont& font) {
    Table list, texts;
    const int count = static_cast<int>(font.names.size());
    // The third number is where the texts begin, right behind the list: with six names at byte 6 +
    // 72 = 78. The starts in the entries count from there, so the first is 0.
    list.u16s({0, count, 6 + count * 12});
    for (const auto& [number, text] : font.names) {
        const int start = texts.size();
        for (char32_t letter : letters(text)) texts.u16(static_cast<int>(letter));
        list.u16s({3, 1, 0x409, number, texts.size() - start, start});
    }
    return list.append(texts.bytes);
}

std::uint32_t sum_of(const engine::Bytes& bytes) {
    std::uint32_t sum = 0;
    // Adds up 32-bit words with the high byte first, wrapping on overflow. Bytes that lack at the
    // end count as zeros, so the sum is the same with or without padding.
    for (std::size_t i = 0; i < bytes.size(); i++) sum += static_cast<std::uint32_t>(bytes[i]) << (24 - i % 4 * 8);
    return sum;
}

}  // namespace

engine::Bytes write_truetype(const TrueTypeFont& font) {
    Table glyf, loca, hmtx, post;
    for (const auto& outline : font.outlines) {
        // Noted before the entry is added, so a blank has the same offset as the outline after it,
        // which readers take as length zero. The offset after the loop closes the last entry.
        loca.u32(static_cast<std::uint32_t>(glyf.size()));
        glyf.append(outline.data).pad_to_four();
        hmtx.u16s({outline.advance, box_of(outline).left});
    }
    loca.u32(static_cast<std::uint32_t>(glyf.size()));
    post.u32(0x30000).u32(0).u16s({-font.units_per_em / 8, font.units_per_em / 8}).u32(0).u32(0).u32(0).u32(0).u32(0);

    // The map sorts by tag, as the directory must be for its search by halves; capitals come
    // before small letters.
    std::map<std::string, Table> tables = {{"OS/2", os2(font)},       {"cmap", cmap(font)}, {"glyf", std::move(glyf)},
                                           {"head", head(font)},      {"hhea", hhea(font)}, {"hmtx", std::move(hmtx)},
                                           {"loca", std::move(loca)}, {"maxp", maxp(font)}, {"name", name(font)},
                                           {"post", std::move(post)}};
    if (!font.kern.empty()) tables.emplace("kern", kern(font));

    const int count = static_cast<int>(tables.size());
    const Search search(count, 16);
    Table out, body;
    out.u32(0x10000).u16s({count, search.range, search.selector, search.shift});
    // Offsets count from the beginning of the file, so the length of the directory must be known
    // before its first entry is written. Ten tables put the first one at byte 12 + 160 = 172.
    const int start = out.size() + count * 16;
    std::size_t check_sum_at = 0;
    for (const auto& [tag, table] : tables) {
        // head() leaves four zero bytes at its byte 8 for the sum of the whole file.
        if (tag == "head") check_sum_at = static_cast<std::size_t>(start + body.size() + 8);
        out.text(tag).u32(sum_of(table.bytes)).u32(static_cast<std::uint32_t>(start + body.size()));
        out.u32(static_cast<std::uint32_t>(table.size()));
        body.append(table.bytes).pad_to_four();
    }
    out.append(body.bytes);
    // Must be taken while that field still holds zeros. With rest filled in, the whole file adds
    // up to 0xb1b0afba, so no byte may change afterwards.
    const std::uint32_t rest = 0xb1b0afba - sum_of(out.bytes);
    for (std::size_t i = 0; i < 4; i++) out.bytes[check_sum_at + i] = static_cast<std::uint8_t>(rest >> (24 - i * 8));
    return std::move(out.bytes);
}

// ---------------------------------------------------------------- from pixels
namespace {

constexpr int unit = 16;  // of one font pixel

struct Block {
    int x, y, width, height;  // y counts down from the baseline
};

// Runs of ink, grown downward while the next row holds the same run.
std::vector<Block> blocks(const Glyph& glyph) {
    // open holds the blocks that reach the row above, done those that can't grow any more. A run
    // continues a block only if start and width both agree. The rows "#.", "#.", "##" with above =
    // 3 give {0, -3, 1, 2} for the stem, and {0, -1, 2, 1} for the foot, which is wider and so
    // starts anew.
    std::vector<Block> done, open;
    for (int y = 0; y < glyph.height(); y++) {
        std::vector<Block> here;
        for (int x = 0; x < glyph.width(); x++) {
            const int start = x;
            while (x < glyph.width() && glyph.ink(x, y)) x++;
            if (x > start) here.push_back({start, y - glyph.above, x - start, 1});
        }
        for (Block& block : here) {
            const auto same = std::find_if(open.begin(), open.end(), [&](const Block& above) {
                return above.x == block.x && above.width == block.width;
            });
            if (same == open.end()) continue;
            block = {same->x, same->y, same->width, same->height + 1};
            open.erase(same);
        }
        // What is left in open found no equal run in this row and is finished.
        done.insert(done.end(), open.begin(), open.end());
        open = std::move(here);
    }
    done.insert(done.end(), open.begin(), open.end());
    return done;
}

engine::Bytes outline_of(const std::vector<Block>& blocks) {
    if (blocks.empty()) return {};
    // Begins inside out, so that the first block sets all four sides.
    Box box{32767, 32767, -32768, -32768};
    for (const Block& b : blocks)
        box = {std::min(box.left, b.x * unit), std::min(box.bottom, -(b.y + b.height) * unit),
               std::max(box.right, (b.x + b.width) * unit), std::max(box.top, -b.y * unit)};
    const int count = static_cast<int>(blocks.size());
    Table out, flags, xs, ys;
    out.u16s({count, box.left, box.bottom, box.right, box.top});
    // A contour is given by the number of its last point: 3, 7, 11 and so on.
    for (int i = 0; i < count; i++) out.u16(i * 4 + 3);
    out.u16(0);
    int x = 0, y = 0;
    for (const Block& b : blocks) {
        // Rows count downward but font units upward, so y changes its sign: y = -7 with height 1
        // gives top 112 and bottom 96.
        const int left = b.x * unit, right = left + b.width * unit, top = -b.y * unit, bottom = top - b.height * unit;
        // Clockwise, the direction in which TrueType expects filled contours.
        for (auto [to_x, to_y] : {std::pair{left, top}, {right, top}, {right, bottom}, {left, bottom}}) {
            // A point on the line; each step is nothing, one byte and its sign, or two bytes.
            int flag = 1;
            // Coordinates are steps from the point before, across contours too. With short_bit,
            // one byte holds the size and same_bit means plus; without it, same_bit means no step
            // and no bytes. From (0, 0) to (0, 112) the flag is 1 + 16 + 4 + 32 = 53 and only the
            // byte 112 is stored. A two-byte step carries its own sign and sets neither bit.
            const auto step = [&flag](Table& steps, int by, int short_bit, int same_bit) {
                if (by == 0)
                    flag |= same_bit;
                else if (std::abs(by) > 255)
                    steps.u16(by);
                else
                    flag |= short_bit | (by > 0 ? same_bit : 0), steps.u8(std::abs(by));
            };
            step(xs, to_x - x, 2, 16);
            step(ys, to_y - y, 4, 32);
            flags.u8(flag);
            x = to_x, y = to_y;
        }
    }
    return std::move(out.append(flags.bytes).append(xs.bytes).append(ys.bytes).bytes);
}

}  // namespace

// The font must draw space, hyphen and en dash, or at() throws for the look-alikes at the end.
// These borrow an outline, and since kerning goes by outline, they are kerned like the letter they
// borrow from.
TrueTypeFont outlined(const PixelFont& font, const std::string& family) {
    TrueTypeFont out;
    out.units_per_em = pixel_font_size * unit;
    out.smallest_size = pixel_font_size;
    out.descent = 3 * unit;
    // Ascent and descent add up to one line: a line of 12 makes 192 units, 48 below the baseline
    // and 144 above.
    out.ascent = font.line * unit - out.descent;
    out.x_height = 5 * unit;
    out.capital_height = 7 * unit;
    out.names = {{1, family}, {2, "Regular"}, {3, family + " 1"}, {4, family}, {5, "Version 1"}, {6, family}};
    // Name 6 is the PostScript name, which may not hold spaces.
    std::erase(out.names[6], ' ');

    // One blank pixel follows each letter: a width of 4 advances by 5 * 16 = 80 units.
    const auto add = [&](const std::vector<Block>& ink, int width) {
        out.most_contours = std::max(out.most_contours, static_cast<int>(ink.size()));
        out.outlines.push_back({outline_of(ink), (width + 1) * unit});
    };
    // A hollow box of 4 by 7 pixels. It must be added first, because outline 0 is the one shown
    // for missing letters.
    add({{0, -7, 4, 1}, {0, -6, 1, 5}, {3, -6, 1, 5}, {0, -1, 4, 1}}, 4);
    for (const auto& [letter, glyph] : font.glyphs) {
        out.characters[letter] = static_cast<int>(out.outlines.size());
        add(blocks(glyph), glyph.width());
    }
    out.most_points = out.most_contours * 4;
    // Here too at() throws if a pair names a letter that has no glyph.
    for (auto [pair, by] : font.kern)
        out.kern[{out.characters.at(pair.first), out.characters.at(pair.second)}] = by * unit;

    // Spaces and hyphens that look like the plain ones.
    for (auto [letter, like] : {std::pair{U'\u00a0', U' '},
                                {U'\u2009', U' '},
                                {U'\u202f', U' '},
                                {U'\u2010', U'-'},
                                {U'\u2011', U'-'},
                                {U'\u2212', U'–'}})
        out.characters[letter] = out.characters.at(like);
    return out;
}

}  // namespace art
