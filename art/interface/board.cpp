#include "art/interface/board.h"

#include "art/core/numbers.h"
#include "art/interface/pixel_font.h"

namespace art {

Colour laid(Colour below, Colour above) {
    const Colour solid = above >> 24;
    if (solid == 0) return below;
    if (solid > 250) return above;
    if ((below & 0xff000000) == shining) return below;
    const int percent = (static_cast<int>(solid) * 100 + 127) / 255;
    Colour out = below & 0xff000000;
    for (const int shift : {16, 8, 0}) {
        const int mixed =
            static_cast<int>(below >> shift & 255) * (100 - percent) + static_cast<int>(above >> shift & 255) * percent;
        out |= static_cast<Colour>((mixed + 50) / 100) << shift;
    }
    return out;
}

Board::Board(double w, double h, Colour ground, int density)
    : art(whole(w * density), whole(h * density), ground), width(w), height(h), density_(density) {}

int Board::px(double metres) const { return whole(metres * density_); }

void Board::rect(double x, double y, double w, double h, Colour c) {
    const int x0 = px(x), x1 = px(x + w), y0 = px(y), y1 = px(y + h);
    art.fill(x0, art.height - y1, x1 - x0, y1 - y0, c);
}
void Board::frame(double x, double y, double w, double h, double wide, Colour c) {
    rect(x, y, w, wide, c), rect(x, y + h - wide, w, wide, c);
    rect(x, y, wide, h, c), rect(x + w - wide, y, wide, h, c);
}
void Board::disc(double x, double y, double rx, double ry, Colour c) {
    each([&](double u, double v, Colour before) {
        const double a = (u - x) / rx, b = (v - y) / ry;
        return a * a + b * b < 1 ? c : before;
    });
}
void Board::each(const std::function<Colour(double, double, Colour)>& colour) {
    for (int j = 0; j < art.height; j++)
        for (int i = 0; i < art.width; i++)
            art.at(i, j) = colour((i + 0.5) / density_, (art.height - j - 0.5) / density_, art.at(i, j));
}
void Board::write(double x, double y, std::string_view words, Colour c, int zoom) {
    art::write(art, pixel_font("title"), px(x), art.height - px(y), words, c, 0, zoom);
}

}  // namespace art
