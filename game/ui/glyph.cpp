/*
 * Draws small icons from bitmaps written out as text, one square for each set cell. `add_to` puts
 * such an icon into a text field and moves the field's text aside. `draw` looks the role up anew
 * each time, enlarges the bitmap by a whole factor and centres it in the control.
 */
#include "game/ui/glyph.h"

namespace game {

using engine::Color;
using engine::Look;

namespace {

struct Bitmap {
    std::string_view role;
    std::array<std::string_view, 8> rows;  // 0 clear, 1 the tint
};

// The first entry is the fallback for unknown roles, so the diamond must stay at the top. Rows
// need equal lengths, since `draw` takes the width from the first.
constexpr Bitmap bitmaps[] = {
    {"diamond", {"00011000", "00111100", "01111110", "11111111", "11111111", "01111110", "00111100", "00011000"}},
    {"mail", {"11111111", "11000011", "10100101", "10011001", "10100101", "11000011", "11111111", "00000000"}},
    {"lock", {"00111100", "01100110", "01100110", "11111111", "11011011", "11011011", "11111111", "00000000"}},
    {"person", {"00111100", "00100100", "00111100", "00011000", "01111110", "11000011", "11111111", "00000000"}},
    {"star", {"00011000", "00011000", "00111100", "11100111", "11100111", "00111100", "00011000", "00011000"}},
    {"solana", {"01111111", "11111110", "00000000", "11111110", "01111111", "00000000", "01111111", "11111110"}},
    {"audio", {"00011000", "00111010", "11111001", "11111001", "11111001", "11111010", "00111000", "00011000"}},
};

}  // namespace

Glyph& Glyph::add_to(engine::TextField& field, std::string role, Color tint, const FrameDefinition& definition) {
    auto& glyph = field.add<Glyph>(std::move(role), tint);
    const double size = definition.icon_size;
    glyph.attach({0, 0.5}, {definition.icon_inset, 0}, {size, size});
    // The margin belongs to a style, and there is one for each state; with one left out, the text
    // would jump when the field enters it. Each style is copied before the change, so that other
    // controls sharing it keep their margins.
    for (engine::StyleRef Look::*state : {&Look::normal, &Look::hover, &Look::pressed, &Look::disabled}) {
        const auto style = field.look(state).copy();
        style->margins.left = definition.text_inset;
        field.restyle().*state = style;
    }
    return glyph;
}

void Glyph::draw(const engine::Painter& painter) const {
    const Bitmap* bitmap = bitmaps;
    for (const Bitmap& known : bitmaps)
        if (known.role == role_) bitmap = &known;
    const double columns = double(bitmap->rows[0].size()), rows = double(bitmap->rows.size());
    // A whole factor keeps the squares even: in a control of 20 by 20 it is floor(20 / 8) = 2, so
    // the drawing takes 16 and starts at 2. Below 8 the factor stays 1 and the drawing sticks out.
    const double scale = std::max(1.0, std::floor(std::min(size().x / columns, size().y / rows)));
    const double left = std::floor((size().x - columns * scale) / 2), top = std::floor((size().y - rows * scale) / 2);
    const bool two_tones = bitmap->role == "solana";  // it has colours of its own

    engine::Painter pen = painter;
    for (std::size_t y = 0; y < bitmap->rows.size(); ++y)
        for (std::size_t x = 0; x < bitmap->rows[y].size(); ++x) {
            if (bitmap->rows[y][x] == '0') continue;
            Color color = tint_;
            // Rows 0 and 1 hold the upper bar and row 2 is clear, so the change of colour falls
            // between bars.
            if (two_tones) color = Color::rgb(y < 3 ? 0x57418d : 0x21625a);
            pen.rect({left + double(x) * scale, top + double(y) * scale, scale, scale}, color);
        }
}

}  // namespace game
