/*
 * Reads a TrueType font from memory. `read` locates the tables, checks their sizes and keeps views
 * into the file's bytes, so those bytes must stay in place as long as the font is used. Later
 * calls search these views directly: a character leads to a glyph number, and that to its advance,
 * kerning and outline. Outlines are gathered by recursion, since a glyph may be built from other
 * glyphs, and one budget is shared along the way. Measures are in the font's own units.
 */
#include "engine/canvas/truetype.h"

#include <fmt/format.h>

namespace engine {

// What one glyph may cost, however its parts refer to each other.
struct TrueType::Budget {
    int points = 20'000, parts = 200;
};

FontTable FontTable::part(std::size_t from, std::size_t length) const {
    // A start past the end gives an empty table, and a length that is too long is cut. Comparing
    // with what remains avoids a sum of two numbers from the file.
    if (from >= bytes_.size()) return {};
    return FontTable(bytes_.subspan(from, std::min(length, bytes_.size() - from)));
}

Result<TrueType> TrueType::read(Bytes file) {
    TrueType font;
    font.file_ = std::move(file);
    FontTable whole{font.file_};
    if (whole.u32(0) != 0x00010000 && whole.u32(0) != 0x74727565)
        return Error{"not a TrueType font with quadratic outlines"};
    auto table = [&](std::string_view name) {
        for (int i = 0, count = whole.u16(4); i < count; ++i) {
            // The directory follows a 12-byte header with 16 bytes for each table, so the third
            // entry starts at 44. It holds the name first, the table's place at 8 and its length
            // at 12.
            std::size_t entry = 12 + std::size_t(i) * 16;
            // The count comes from the file, so the search also ends where the file does.
            if (entry + 16 > whole.size()) break;
            if (text_view(ByteView(font.file_).subspan(entry, 4)) == name)
                return whole.part(whole.u32(entry + 8), whole.u32(entry + 12));
        }
        return FontTable();
    };

    FontTable head = table("head"), header = table("hhea"), limits = table("maxp"), map = table("cmap");
    font.outlines_ = table("glyf"), font.places_ = table("loca"), font.advances_ = table("hmtx");
    // Each least size covers the fixed fields read below: the last one of hhea, at 34, ends at
    // byte 36.
    for (auto [name, part, least] : {std::tuple{"head", head, 54},
                                     {"hhea", header, 36},
                                     {"maxp", limits, 6},
                                     {"cmap", map, 4},
                                     {"loca", font.places_, 4},
                                     {"hmtx", font.advances_, 4}})
        if (part.size() < std::size_t(least))
            return Error{fmt::format("the font's table \"{}\" is missing or cut", name)};

    font.units_per_em_ = head.u16(18), font.smallest_size_ = head.u16(46), font.long_places_ = head.i16(50) != 0;
    // The file counts the descent as negative below the baseline; here it is kept as a positive
    // distance.
    font.ascent_ = header.i16(4), font.descent_ = -header.i16(6), font.line_gap_ = header.i16(8);
    font.glyph_count_ = limits.u16(4), font.advance_count_ = header.u16(34);
    if (font.units_per_em_ < 16 || font.units_per_em_ > 16384) return Error{"the font has no sound unit"};
    if (font.ascent_ <= 0 || font.ascent_ > 4 * font.units_per_em_ || font.descent_ < 0 ||
        font.descent_ > 4 * font.units_per_em_ || font.line_gap_ < 0 || font.line_gap_ > 4 * font.units_per_em_)
        return Error{"the font has no sound height"};

    // Pairs stand in the first part of the kern table, if it is the common horizontal kind.
    if (FontTable kern = table("kern"); kern.u16(2) > 0 && (kern.u16(8) & 0xff07) == 1)
        font.kern_pairs_ = kern.part(18, std::size_t(kern.u16(10)) * 6);

    // The widest Unicode map that the file offers.
    for (int i = 0, count = map.u16(2); i < count; ++i) {
        std::size_t entry = 4 + std::size_t(i) * 8;
        if (entry + 8 > map.size()) break;
        int platform = map.u16(entry), encoding = map.u16(entry + 2);
        // The map's own length is not read: the view runs to the end of the table.
        FontTable found = map.part(map.u32(entry + 4), map.size());
        bool unicode = platform == 0 || (platform == 3 && (encoding == 1 || encoding == 10));
        if (!unicode || (found.u16(0) != 4 && found.u16(0) != 12)) continue;
        // A map of format 12 replaces what was found before, while format 4 counts only if nothing
        // was, so the wide map wins in whatever order they stand.
        if (font.characters_.size() && found.u16(0) == 4) continue;
        font.characters_ = found;
        font.wide_characters_ = found.u16(0) == 12;
    }
    if (!font.characters_.size()) return Error{"the font has no Unicode characters"};
    return font;
}

int TrueType::glyph_of(char32_t character) const {
    const FontTable& map = characters_;
    int glyph = 0;
    if (wide_characters_) {
        // Groups of 12 bytes follow a 16-byte header, sorted by character. The count is limited by
        // the table's size.
        std::size_t low = 0, high = std::min<std::size_t>(map.u32(12), map.size() / 12);
        while (low < high) {
            std::size_t middle = (low + high) / 2, group = 16 + middle * 12;
            if (character < map.u32(group))
                high = middle;
            else if (character > map.u32(group + 4))
                low = middle + 1;
            else {
                // Glyphs run on within a group: if it starts at character 1000 with glyph 500,
                // character 1002 has glyph 502.
                std::uint32_t found = map.u32(group + 8) + (character - map.u32(group));
                glyph = found < 0x10000 ? int(found) : 0;
                break;
            }
        }
    } else if (character < 0x10000) {
        // The field holds twice the number of segments. Four arrays follow, with two spare bytes
        // after the first: for 3 segments they start at 14, 22, 28 and 34.
        std::size_t segments = std::size_t(map.u16(6)) / 2, ends = 14, starts = ends + segments * 2 + 2;
        std::size_t deltas = starts + segments * 2, offsets = deltas + segments * 2;
        for (std::size_t i = 0; i < segments && starts + i * 2 < map.size(); ++i) {
            // Segments are sorted by their ends, so the first that reaches the character is the
            // only candidate. If it starts later, the character lies in a gap and gets glyph 0.
            if (int(character) > map.u16(ends + i * 2)) continue;
            if (int(character) < map.u16(starts + i * 2)) break;
            int offset = map.u16(offsets + i * 2), delta = map.u16(deltas + i * 2);
            if (offset) {
                // The offset counts bytes from its own place in the array, hence the position of
                // the entry in the sum.
                glyph = map.u16(offsets + i * 2 + std::size_t(offset) +
                                2 * (std::size_t(character) - std::size_t(map.u16(starts + i * 2))));
                // Zero means a missing glyph and must stay zero, so the delta is not added to it.
                if (glyph) glyph = (glyph + delta) & 0xffff;
            } else {
                // The sum wraps at 65536, which makes negative deltas work: 65 with a delta of
                // 65507 (-29) gives 36.
                glyph = (int(character) + delta) & 0xffff;
            }
            break;
        }
    }
    return glyph < glyph_count_ ? glyph : 0;
}

int TrueType::advance(int glyph) const {
    // Entries are 4 bytes, the advance first. Glyphs past the last entry share its advance, as in
    // fonts of one width.
    return advances_.u16(std::size_t(std::max(0, std::min(glyph, advance_count_ - 1))) * 4);
}

int TrueType::kern(int left, int right) const {
    // Both glyphs form one number in the order by which the table is sorted: 3 and 5 give
    // 0x00030005. Each entry of 6 bytes holds this pair and then the adjustment.
    std::uint32_t pair = std::uint32_t(left) << 16 | std::uint32_t(right);
    std::size_t low = 0, high = kern_pairs_.size() / 6;
    while (low < high) {
        std::size_t middle = (low + high) / 2;
        std::uint32_t found = kern_pairs_.u32(middle * 6);
        if (found == pair) return kern_pairs_.i16(middle * 6 + 4);
        if (found < pair)
            low = middle + 1;
        else
            high = middle;
    }
    return 0;
}

TrueType::Outline TrueType::outline(int glyph) const {
    Outline out;
    // A fresh budget for each outline. When it runs out, the remaining pieces are left out without
    // an error.
    Budget budget;
    add_outline(glyph, 0, budget, out);
    return out;
}

void TrueType::add_outline(int glyph, int depth, Budget& budget, Outline& out) const {
    // The limit on depth also ends glyphs that contain themselves.
    if (glyph < 0 || glyph >= glyph_count_ || depth > 4) return;
    auto place = [&](int of) {
        // The short form stores half the offset in 16 bits, so it is doubled.
        return long_places_ ? std::size_t(places_.u32(std::size_t(of) * 4))
                            : std::size_t(places_.u16(std::size_t(of) * 2)) * 2;
    };
    // A glyph ends where the next one begins, so the table has one entry more than there are
    // glyphs. Equal places mean a glyph without outline, such as a space.
    std::size_t from = place(glyph), to = place(glyph + 1);
    if (to <= from) return;
    FontTable data = outlines_.part(from, to - from);
    // A negative number marks a glyph made of parts.
    int contours = data.i16(0);
    if (contours >= 0)
        add_simple(data, contours, budget, out);
    else
        add_parts(data, depth, budget, out);
}

void TrueType::add_simple(const FontTable& glyph, int contours, Budget& budget, Outline& out) const {
    std::size_t at = 10 + std::size_t(contours) * 2;
    if (contours == 0 || at > glyph.size()) return;
    // The ends of the contours follow the 10-byte header as indices of their last points, so the
    // final one plus 1 is the number of points.
    int count = glyph.u16(at - 2) + 1;
    if (count > budget.points) return;
    budget.points -= count;
    at += 2 + std::size_t(glyph.u16(at));  // past the instructions

    enum Flag { on_curve = 1, short_x = 2, short_y = 4, repeat = 8, same_x = 16, same_y = 32 };
    std::vector<int> flags;
    while (int(flags.size()) < count) {
        int flag = glyph.u8(at++);
        flags.push_back(flag);
        // A repeated flag is followed by the number of further copies: 9 and then 3 stand for four
        // points with flag 9.
        if (flag & repeat)
            for (int more = glyph.u8(at++); more > 0 && int(flags.size()) < count; --more) flags.push_back(flag);
    }
    std::vector<Point> points(std::size_t(count), Point{});
    auto read = [&](double Point::*part, int is_short, int same) {
        int value = 0;
        for (std::size_t i = 0; i < points.size(); ++i) {
            // Coordinates are steps from the previous point. A short step is one byte whose sign
            // comes from `same`; for a long one, `same` means no step and no bytes.
            if (flags[i] & is_short)
                value += flags[i] & same ? glyph.u8(at) : -glyph.u8(at), at += 1;
            else if (!(flags[i] & same))
                value += glyph.i16(at), at += 2;
            points[i].*part = value;
        }
    };
    // All x steps stand before all y steps, and `at` runs on from one call to the next, so their
    // order matters.
    read(&Point::x, short_x, same_x);
    read(&Point::y, short_y, same_y);
    for (std::size_t i = 0; i < points.size(); ++i) points[i].on_curve = flags[i] & on_curve;

    int next = 0;
    for (int i = 0; i < contours; ++i) {
        int end = glyph.u16(10 + std::size_t(i) * 2) + 1;
        // A contour that ends before it begins, or past the last point, is skipped.
        if (end <= next || end > count) continue;
        out.emplace_back(points.begin() + next, points.begin() + end);
        next = end;
    }
}

void TrueType::add_parts(const FontTable& glyph, int depth, Budget& budget, Outline& out) const {
    enum Flag { words = 1, offsets = 2, scale = 8, more = 32, two_scales = 64, matrix = 128 };
    std::size_t at = 10;
    // `flags` starts as `more` to enter the loop; afterwards each part tells whether another
    // follows.
    for (int flags = more; flags & more && at < glyph.size() && budget.parts-- > 0;) {
        flags = glyph.u16(at);
        int part = glyph.u16(at + 2);
        at += 4;
        double dx = 0, dy = 0;
        if (flags & offsets) {
            // The cast keeps the sign of a single byte: 0xfe is -2.
            dx = flags & words ? glyph.i16(at) : static_cast<std::int8_t>(glyph.u8(at));
            dy = flags & words ? glyph.i16(at + 2) : static_cast<std::int8_t>(glyph.u8(at + 1));
        }
        // The two values take up their bytes even when they are not offsets.
        at += flags & words ? 4 : 2;
        // Factors are fixed-point numbers in which 16384 is 1, so 8192 halves the size.
        auto factor = [&] { return at += 2, glyph.i16(at - 2) / 16384.0; };
        double xx = 1, xy = 0, yx = 0, yy = 1;
        if (flags & scale)
            xx = yy = factor();
        else if (flags & two_scales)
            xx = factor(), yy = factor();
        else if (flags & matrix)
            xx = factor(), yx = factor(), xy = factor(), yy = factor();

        // Only contours added from here on belong to this part. Nested parts have already been
        // moved by their own factors, so the transformations apply from the inside out.
        std::size_t first = out.size();
        add_outline(part, depth + 1, budget, out);
        for (std::size_t i = first; i < out.size(); ++i)
            for (Point& p : out[i]) p = {xx * p.x + xy * p.y + dx, yx * p.x + yy * p.y + dy, p.on_curve};
    }
}

}  // namespace engine
