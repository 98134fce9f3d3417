// Takes letters out of a larger font file. Instructions for hinting are left behind: they need tables of their own.
#include <algorithm>
#include <optional>

#include "art/interface/truetype.h"

namespace art {
namespace {

// A view that answers 0 beyond its end, so that a damaged file gives a poor font but no crash.
class View {
public:
    explicit View(engine::ByteView data = {}) : data_(data) {}

    int u8(std::size_t at) const { return at < data_.size() ? data_[at] : 0; }
    // Each byte is checked by itself, so a number cut in half by the end keeps its high byte.
    int u16(std::size_t at) const { return u8(at) << 8 | u8(at + 1); }
    int i16(std::size_t at) const { return static_cast<std::int16_t>(u16(at)); }
    std::size_t u32(std::size_t at) const {
        return static_cast<std::size_t>(u16(at)) << 16 | static_cast<std::size_t>(u16(at + 2));
    }
    // Clips the start first and then the size to what remains, so a wrong offset gives a short or
    // empty view and no sum can overflow.
    View part(std::size_t at, std::size_t size) const {
        const std::size_t start = std::min(at, data_.size());
        return View(data_.subspan(start, std::min(size, data_.size() - start)));
    }
    View from(std::size_t at) const { return part(at, data_.size()); }
    std::size_t size() const { return data_.size(); }
    engine::Bytes copy() const { return {data_.begin(), data_.end()}; }

private:
    engine::ByteView data_;
};

// Entries of 16 bytes follow a head of 12: tag, check sum, offset, length. A table that isn't
// found becomes an empty view, in which every number reads as 0.
View table(View file, std::string_view tag) {
    for (std::size_t i = 0; i < static_cast<std::size_t>(file.u16(4)); i++) {
        const std::size_t entry = 12 + i * 16;
        bool same = true;
        for (std::size_t k = 0; k < 4; k++) same &= file.u8(entry + k) == tag[k];
        if (same) return file.part(file.u32(entry + 8), file.u32(entry + 12));
    }
    return View();
}

// The letters of the basic plane, from the kind of character map that every font has for it.
std::map<char32_t, int> characters_of(View cmap) {
    // Takes every map of platform 3 in format 4; where several hold the same letter, the last one
    // wins.
    std::map<char32_t, int> out;
    for (std::size_t i = 0; i < static_cast<std::size_t>(cmap.u16(2)); i++) {
        const View map = cmap.from(cmap.u32(8 + i * 8));
        if (cmap.u16(4 + i * 8) != 3 || map.u16(0) != 4) continue;
        const auto twice = static_cast<std::size_t>(map.u16(6));
        for (std::size_t k = 0; k < twice; k += 2) {
            // The lists are `twice` bytes long each, and two bytes of filler follow the first,
            // hence 14 and then 16.
            const int last = map.u16(14 + k), first = map.u16(16 + twice + k), shift = map.u16(16 + 2 * twice + k);
            const std::size_t offset_at = 16 + 3 * twice + k;
            const int offset = map.u16(offset_at);
            for (int code = first; code <= last && code != 0xffff; code++) {
                int glyph = code;
                // The offset counts from its own place in the table. A 0 found there means that
                // the letter is missing, which must be tested before shift is added.
                if (offset) glyph = map.u16(offset_at + static_cast<std::size_t>(offset + 2 * (code - first)));
                if (offset && !glyph) continue;
                // Wraps at 16 bits: code 65 with shift 65473 makes 65538, which is outline 2.
                out[static_cast<char32_t>(code)] = (glyph + shift) & 0xffff;
            }
        }
    }
    return out;
}

// Flags of a part: words makes its two arguments 16 bits wide, the scales and matrix say how many
// factors follow, more announces another part, and instructions says that hinting follows the last
// one.
constexpr int words = 1, scale = 8, more = 32, scale_both = 64, matrix = 128, instructions = 256;

// Calls `visit` with the place of each outline number inside a compound outline; returns where the parts end.
template <class Visit>
std::size_t each_component(View outline, Visit visit) {
    std::size_t at = 10;
    for (int flags = more; flags & more && at < outline.size();) {
        flags = outline.u16(at);
        // This is the place of the flags; the outline number stands two bytes further on.
        visit(at);
        // With words and scale set, a part takes 4 + 4 + 2 = 10 bytes. It takes at least 6, so the
        // loop ends even if `more` is set in every part.
        at += 4 + (flags & words ? 4 : 2) + (flags & scale ? 2 : flags & scale_both ? 4 : flags & matrix ? 8 : 0);
    }
    return at;
}

// Copies outlines on demand, with the parts they are made of, and numbers them anew in the order
// of asking. numbers_ leads from the old number to the new one, which is the position in outlines.
class Subset {
public:
    explicit Subset(View file)
        : glyf_(table(file, "glyf")),
          loca_(table(file, "loca")),
          hmtx_(table(file, "hmtx")),
          head_(table(file, "head")),
          widths_(static_cast<std::size_t>(std::max(1, table(file, "hhea").u16(34)))) {}

    int add(int glyph) {
        // Entered before the outline is read, so a shared part is copied once, and a compound that
        // contains itself finds its number instead of recursing for ever.
        const auto [known, is_new] = numbers_.try_emplace(glyph, static_cast<int>(outlines.size()));
        const int number = known->second;
        if (!is_new) return number;
        const auto n = static_cast<std::size_t>(glyph);
        const std::size_t start = place(n), end = place(n + 1);
        const View outline = end > start ? glyf_.part(start, end - start) : View();
        // Takes its place before compound() runs, which calls add() and appends more; otherwise
        // number would no longer match. Outlines past the end of the list of widths share the last
        // one.
        outlines.push_back({{}, hmtx_.u16(std::min(n, widths_ - 1) * 4)});
        engine::Bytes data = outline.i16(0) < 0 ? compound(outline) : simple(outline);
        outlines[static_cast<std::size_t>(number)].data = std::move(data);
        return number;
    }

    std::vector<TrueTypeFont::Outline> outlines;

private:
    std::size_t place(std::size_t glyph) const {
        // Short offsets are stored halved, long ones as they are.
        return head_.u16(50) ? loca_.u32(glyph * 4) : static_cast<std::size_t>(loca_.u16(glyph * 2)) * 2;
    }

    static engine::Bytes simple(View outline) {
        engine::Bytes data = outline.copy();
        // The length of the instructions follows the last points of the contours: with 2 contours
        // it is at byte 14, and the instructions start at 16.
        const std::size_t count_at = 10 + static_cast<std::size_t>(outline.u16(0)) * 2;
        if (data.size() < count_at + 2) return {};
        const auto skip = static_cast<std::ptrdiff_t>(
            std::min(data.size() - count_at - 2, static_cast<std::size_t>(outline.u16(count_at))));
        const auto from = data.begin() + static_cast<std::ptrdiff_t>(count_at) + 2;
        data.erase(from, from + skip);
        data[count_at] = data[count_at + 1] = 0;
        return data;
    }

    engine::Bytes compound(View outline) {
        engine::Bytes data = outline.copy();
        const auto write = [&data](std::size_t at, int value) {
            if (at + 1 >= data.size()) return;
            data[at] = static_cast<std::uint8_t>(value >> 8);
            data[at + 1] = static_cast<std::uint8_t>(value);
        };
        // Reads from the untouched outline and writes into the copy, so the cleared flag and the
        // new numbers don't disturb the walk.
        const std::size_t end = each_component(outline, [&](std::size_t at) {
            write(at, outline.u16(at) & ~instructions);
            write(at + 2, add(outline.u16(at + 2)));
        });
        // Cuts off the instructions behind the last part, which the flags no longer announce.
        data.resize(std::min(data.size(), end));
        return data;
    }

    View glyf_, loca_, hmtx_, head_;
    std::size_t widths_;
    std::map<int, int> numbers_;
};

std::map<int, std::string> names_of(View name) {
    std::map<int, std::string> out;
    for (std::size_t i = 0; i < static_cast<std::size_t>(name.u16(2)); i++) {
        const std::size_t entry = 6 + i * 12;
        if (name.u16(entry) != 3 || name.u16(entry + 4) != 0x409) continue;
        const View text = name.part(static_cast<std::size_t>(name.u16(4) + name.u16(entry + 10)),
                                    static_cast<std::size_t>(name.u16(entry + 8)));
        std::string& plain = out[name.u16(entry + 6)];
        // Text comes in 16-bit units, and each one outside ASCII becomes a question mark.
        for (std::size_t k = 0; k < text.size(); k += 2)
            plain += text.u16(k) < 128 ? static_cast<char>(text.u16(k)) : '?';
    }
    return out;
}

}  // namespace

engine::Result<TrueTypeFont> subset(engine::ByteView file, const std::function<bool(char32_t)>& wanted) {
    const View whole(file), head = table(whole, "head"), hhea = table(whole, "hhea"), os2 = table(whole, "OS/2");
    const View maxp = table(whole, "maxp");
    Subset kept(whole);
    // Comes before all letters, so that outline 0 stays the one for missing letters.
    kept.add(0);
    TrueTypeFont out;
    for (auto [letter, glyph] : characters_of(table(whole, "cmap")))
        if (wanted(letter)) out.characters[letter] = kept.add(glyph);
    // Zero units per em are refused as well, since no size could be worked out from them.
    if (out.characters.empty() || !head.u16(18)) return engine::Error{"the font holds none of the wanted letters"};

    out.units_per_em = head.u16(18);
    out.smallest_size = head.u16(46);
    out.ascent = hhea.i16(4);
    // The file gives the depth below the baseline as a negative number, TrueTypeFont as a positive
    // one; write_truetype() turns it back.
    out.descent = -hhea.i16(6);
    // An OS/2 table that ends before these two fields gives 0 for them.
    out.x_height = os2.i16(86);
    out.capital_height = os2.i16(88);
    out.outlines = std::move(kept.outlines);
    out.names = names_of(table(whole, "name"));
    out.limits = {maxp.u16(6), maxp.u16(8), maxp.u16(10), maxp.u16(12), maxp.u16(28), maxp.u16(30)};
    return out;
}

}  // namespace art
