/*
 * Turns drawings of letters in plain text into fonts and writes text with them. Reader goes
 * through the drawings line by line, and with_mark builds accented letters from a letter and a
 * mark. pixel_font reads the built-in drawings once and hands out fonts by name. write and
 * PixelFont::width both step by PixelFont::advance, so measured and drawn text agree; letters()
 * decodes UTF-8 for all of them.
 */
#include "art/interface/pixel_font.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <sstream>
#include <tuple>

#include "engine/base/check.h"

namespace art {
namespace {

enum class Edge { top, bottom };

// The first or last row with ink, counted from the baseline: 0 is the row just below it.
int inked_row(const Glyph& glyph, Edge edge) {
    // The loop walks toward the wanted edge, so the last row found is the answer. With above 7,
    // ink in row 2 gives -5; a glyph without ink gives 0.
    int found = 0;
    for (int y = 0; y < glyph.height(); y++) {
        int row = edge == Edge::top ? glyph.height() - 1 - y : y;
        if (glyph.rows[static_cast<std::size_t>(row)].find('#') != std::string::npos) found = row - glyph.above;
    }
    return found;
}

// A mark sits one pixel above the letter's ink, in its middle; one drawn below the baseline stays there.
Glyph with_mark(const Glyph& letter, const Glyph& mark) {
    const bool below = inked_row(mark, Edge::top) >= 0;
    // Puts the mark's lowest ink two rows above the letter's highest, leaving one row blank. A
    // letter whose ink starts at -5 and a mark that ends at -1 give -6: the mark ends at -7.
    const int down = below ? 0 : inked_row(letter, Edge::top) - 2 - inked_row(mark, Edge::bottom);
    // An odd rest puts marks above one pixel further right than marks below: letter 5 and mark 2
    // give 2 above, 1 below.
    const int right = (letter.width() - mark.width() + !below) / 2;
    // Room for a mark that sticks out on the left: letter 1 and mark 5 give right = -1, so the
    // letter moves right by 1.
    const int left = std::max(0, -right);
    const int above = std::max(letter.above, mark.above - down);
    const int under = std::max(letter.height() - letter.above, mark.height() - mark.above + down);
    const int width = std::max(left + letter.width(), left + right + mark.width());

    Glyph out{std::vector<std::string>(static_cast<std::size_t>(above + under),
                                       std::string(static_cast<std::size_t>(width), '.')),
              above};
    // Copies ink only, so blank pixels of the mark don't erase the letter where the two overlap.
    for (auto [part, dx, dy] : {std::tuple{&letter, left, 0}, {&mark, left + right, down}})
        for (int y = 0; y < part->height(); y++)
            for (int x = 0; x < part->width(); x++)
                if (part->ink(x, y))
                    out.rows[static_cast<std::size_t>(above - part->above + y + dy)][static_cast<std::size_t>(dx + x)] =
                        '#';
    return out;
}

// The first word of a line says what it does, and most kinds work on what earlier lines set:
// "font" picks the font, ":" names the columns, "|" and "_" add one row to each column, "+" and
// "=" derive letters from those already drawn. Use a Reader once, since read() moves its fonts
// out.
class Reader {
public:
    engine::Result<PixelFonts> read(std::string_view source) {
        std::istringstream lines{std::string(source)};
        int number = 0;
        for (std::string line; std::getline(lines, line);) {
            number++;
            if (auto wrong = read_line(line)) return engine::Error{fmt::format("line {}: {}", number, *wrong)};
        }
        return std::move(fonts_);
    }

private:
    using Complaint = std::optional<std::string>;

    Complaint read_line(const std::string& line) {
        std::istringstream words(line);
        std::string kind;
        // The # must stand alone as a word to begin a comment.
        if (!(words >> kind) || kind == "#") return {};
        if (kind == "font") {
            std::string name;
            words >> name;
            font_ = &fonts_[name];
            // Marks belong to one font, so the next font has to draw its own.
            marks_.clear();
            return {};
        }
        if (!font_) return "no font yet";
        if (kind == "line") return words >> font_->line ? Complaint{} : "a number is missing";
        if (kind == ":") return name_columns(words);
        if (kind == "|" || kind == "_") return add_row(words, kind == "_");
        if (kind == "+") return add_marked(words);
        if (kind == "=") return add_twins(words);
        if (kind == "kern") return add_kerning(words);
        return "unknown word " + kind;
    }

    Complaint name_columns(std::istringstream& words) {
        columns_.clear();
        for (std::string name; words >> name;) {
            const std::u32string letter = letters(name);
            // A name of one letter is that letter, and a blank has to be spelled "space" because
            // words are split at blanks. Longer names are marks, which "+" lines look up.
            columns_.push_back(letter.size() == 1 ? &font_->glyphs[letter[0]]
                               : name == "space"  ? &font_->glyphs[U' ']
                                                  : &marks_[name]);
        }
        return {};
    }

    Complaint add_row(std::istringstream& words, bool baseline) {
        std::string row;
        for (Glyph* glyph : columns_) {
            if (!(words >> row)) return "too few columns";
            if (!glyph->rows.empty() && row.size() != glyph->rows[0].size()) return "uneven width in column of " + row;
            glyph->rows.push_back(row);
            // "_" is the last row above the baseline. If it is the seventh row and two "|" rows
            // follow, above is 7 and the height 9.
            if (baseline) glyph->above = glyph->height();
        }
        return words >> row ? Complaint("too many columns") : Complaint{};
    }

    Complaint add_marked(std::istringstream& words) {
        std::string name;
        words >> name;
        const auto mark = marks_.find(name);
        if (mark == marks_.end()) return "no mark " + name;
        for (std::string pair; words >> pair;) {
            const std::u32string from_to = letters(pair);
            const auto letter = from_to.size() == 2 ? font_->glyphs.find(from_to[0]) : font_->glyphs.end();
            if (letter == font_->glyphs.end()) return "no letter for " + pair;
            // In "+ acute aá" the a has to be drawn before this line; á becomes a glyph of its
            // own, which later rows for a don't change.
            font_->glyphs[from_to[1]] = with_mark(letter->second, mark->second);
        }
        return {};
    }

    Complaint add_twins(std::istringstream& words) {
        for (std::string word; words >> word;) {
            const std::u32string pair = letters(word);
            const auto letter = pair.size() == 2 ? font_->glyphs.find(pair[0]) : font_->glyphs.end();
            if (letter == font_->glyphs.end()) return "no letter for " + word;
            // A copy as well, so the first letter must be complete by now.
            font_->glyphs[pair[1]] = letter->second;
        }
        return {};
    }

    // One number for all pairs on the line: "kern -1 To Ta" moves o and a one pixel closer to the
    // T. A pair given again takes the newer number.
    Complaint add_kerning(std::istringstream& words) {
        int by = 0;
        if (!(words >> by)) return "a number is missing";
        for (std::string word; words >> word;) {
            const std::u32string pair = letters(word);
            if (pair.size() != 2) return "not a pair: " + word;
            font_->kern[{pair[0], pair[1]}] = by;
        }
        return {};
    }

    PixelFonts fonts_;
    PixelFont* font_ = nullptr;
    std::map<std::string, Glyph> marks_;
    // Where the words of the next row go, in the order of the last ":" line.
    std::vector<Glyph*> columns_;
};

}  // namespace

std::u32string letters(std::string_view utf8) {
    std::u32string out;
    for (std::size_t i = 0; i < utf8.size();) {
        const auto lead = static_cast<unsigned char>(utf8[i++]);
        // The first byte tells how many follow, and the mask strips its length bits. For é, c3 a9,
        // one follows: c3 & 1f is 3, and 3 << 6 | 29 is e9. Text that ends inside a letter gives a
        // shortened code instead of reading on.
        const int more = lead < 0xc0 ? 0 : lead < 0xe0 ? 1 : lead < 0xf0 ? 2 : 3;
        char32_t code = more ? lead & (0x3fu >> more) : lead;
        for (int k = 0; k < more && i < utf8.size(); k++)
            code = code << 6 | (static_cast<unsigned char>(utf8[i++]) & 0x3f);
        out += code;
    }
    return out;
}

const Glyph& PixelFont::glyph(char32_t letter) const {
    const auto found = glyphs.find(letter);
    // Letters the font lacks show as a question mark, so every font has to draw one; at() throws
    // without it.
    return found != glyphs.end() ? found->second : glyphs.at(U'?');
}

int PixelFont::advance(std::u32string_view text, std::size_t at) const {
    const auto closer = at + 1 < text.size() ? kern.find({text[at], text[at + 1]}) : kern.end();
    // One blank column follows each letter, changed by the kerning with the next: width 5 with
    // kerning -1 gives 5. The last letter has no next and so no kerning.
    return glyph(text[at]).width() + 1 + (closer != kern.end() ? closer->second : 0);
}

int PixelFont::width(std::string_view text) const {
    const std::u32string all = letters(text);
    int sum = 0;
    for (std::size_t i = 0; i < all.size(); i++) sum += advance(all, i);
    // The blank column after the last letter doesn't count; the maximum keeps empty text at 0
    // instead of -1.
    return std::max(0, sum - 1);
}

engine::Result<PixelFonts> read_pixel_fonts(std::string_view drawings) { return Reader().read(drawings); }

const PixelFont& pixel_font(std::string_view name) {
    // Read on the first call and kept until the program ends, so the returned reference stays
    // good. A mistake in the drawings stops at the check below with its line number; name must be
    // a font that they define.
    static const engine::Result<PixelFonts> fonts = read_pixel_fonts(font_drawings);
    engine::check(static_cast<bool>(fonts), fonts ? "" : fonts.error());
    return (*fonts).find(name)->second;
}

void write(Picture& to, const PixelFont& font, int x, int baseline, std::string_view text, std::uint32_t colour,
           std::uint32_t rim, int zoom) {
    const std::u32string all = letters(text);
    // All rims come before all letters, because the rim of one letter would otherwise cover the
    // edge of the one before it. A rim of 0 means none.
    for (const bool border : {true, false}) {
        if (border && !rim) continue;
        int left = x;
        for (std::size_t i = 0; i < all.size(); i++) {
            const Glyph& glyph = font.glyph(all[i]);
            for (int row = 0; row < glyph.height(); row++)
                for (int column = 0; column < glyph.width(); column++) {
                    if (!glyph.ink(column, row)) continue;
                    // Row glyph.above starts exactly at baseline. With zoom 2 and baseline 20, the
                    // row over it starts at 18.
                    const int px = left + column * zoom, py = baseline + (row - glyph.above) * zoom;
                    if (border)
                        to.fill(px - zoom, py - zoom, 3 * zoom, 3 * zoom, rim);
                    else
                        to.fill(px, py, zoom, zoom, colour);
                }
            left += font.advance(all, i) * zoom;
        }
    }
}

}  // namespace art
