// What the game composes the price chart from. It hangs far away: letters are as bold as three by five dots allow.
#include "art/club/club.h"
#include "art/core/numbers.h"
#include "art/interface/pixel_font.h"

namespace art::club {
namespace {

constexpr int dot_width = 3, dot_height = 4;

struct Letter {
    char letter;
    // Five rows of three with one space between them, 19 characters in all. paint_stamps reads
    // fixed places in it, so a shorter string would be read past its end.
    const char* dots;  // row by row
};
// Adding a letter here is enough: the page's width and the map of glyphs follow from the table.
constexpr Letter letters[] = {{'0', "### #.# #.# #.# ###"}, {'1', ".#. ##. .#. .#. ###"}, {'2', "### ..# ### #.. ###"},
                              {'3', "### ..# .## ..# ###"}, {'4', "#.# #.# ### ..# ..#"}, {'5', "### #.. ### ..# ###"},
                              {'6', "### #.. ### #.# ###"}, {'7', "### ..# ..# .#. .#."}, {'8', "### #.# ### #.# ###"},
                              {'9', "### #.# ### ..# ###"}, {'A', ".#. #.# ### #.# #.#"}, {'B', "##. #.# ##. #.# ##."},
                              {'C', ".## #.. #.. #.. .##"}, {'D', "##. #.# #.# #.# ##."}, {'E', "### #.. ##. #.. ###"},
                              {'G', ".## #.. #.# #.# .##"}, {'I', "### .#. .#. .#. ###"}, {'L', "#.. #.. #.. #.. ###"},
                              {'N', "##. #.# #.# #.# #.#"}, {'O', ".#. #.# #.# #.# .#."}, {'S', ".## #.. .#. ..# ##."},
                              {'T', "### .#. .#. .#. .#."}, {'U', "#.# #.# #.# #.# ###"}, {'V', "#.# #.# #.# #.# .#."},
                              {'.', "... ... ... ... .#."}, {':', "... .#. ... .#. ..."}};

}  // namespace

// The game writes prices and times at fixed places beside the plot: x 38 to 1370, y 88 to 386. Prices begin at 1376;
// those below 1 have ten letters.
Picture paint_chart_ground() {
    constexpr int width = 1508, height = 440;
    Picture out(width, height, flat(night, 0));
    out.fill(0, 0, width, 72, flat(night, 1));
    // The grid keeps to the plot: uprights from 38 to 1368 in steps of 190, level lines from 88 to
    // 348 in steps of 65, each 3 thick.
    for (int i = 0; i < 8; i++) out.fill(38 + i * 190, 88, 3, 262, flat(night, 1));
    for (int i = 0; i <= 4; i++) out.fill(38, 88 + i * 65, 1332, 3, flat(night, 2));
    write(out, pixel_font("title"), 24, 56, "TAMRIK / USD", flat(neon, 3), 0, 5);
    constexpr int rim = 5;
    const Colour light = flat(neon, 3);
    out.fill(0, 0, width, rim, light), out.fill(0, height - rim, width, rim, light);
    out.fill(0, 0, rim, height, light), out.fill(width - rim, 0, rim, height, light);
    return out;
}

// One page with two rows: letters 20 pixels high on top, pieces of candles 8 high below. Letters
// are 9 wide and 12 apart, which leaves 3 clear between them.
Stamps paint_stamps() {
    Stamps out{Picture(static_cast<int>(std::size(letters)) * glyph_advance, 5 * dot_height + 8), {}, {}};
    int x = 0;
    for (const Letter& l : letters) {
        // A row takes four characters with its space. Dot 7 is row 2, column 1, and so character 2
        // * 4 + 1 = 9.
        for (int dot = 0; dot < 15; dot++)
            if (l.dots[dot / 3 * 4 + dot % 3] == '#')
                out.page.fill(x + dot % 3 * dot_width, dot / 3 * dot_height, dot_width, dot_height, flat(cloth, 3));
        out.glyphs[l.letter] = {x, 0, 3 * dot_width, 5 * dot_height};
        x += glyph_advance;
    }
    // Back to the left edge for the second row. Its six cells take 48 pixels, well within the
    // width of the letters. Each is a single flat colour, so stretching one doesn't show.
    x = 0;
    for (const auto& [name, ramp] : {std::pair{"green", neon}, {"red", sakura}})
        for (const auto& [piece, tone] : {std::pair{"wick", 2}, {"body", 3}, {"volume", 1}}) {
            const Cell cell{x, 5 * dot_height, 8, 8};
            out.page.fill(cell.x, cell.y, cell.width, cell.height, flat(ramp, tone));
            out.pieces[std::string(name) + "/" + piece] = cell;
            x += cell.width;
        }
    return out;
}

}  // namespace art::club
