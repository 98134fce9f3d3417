#include "art/place/board.h"

#include "art/core/numbers.h"

namespace art::place {

Board::Board(double w, double h, Colour ground, int density)
    : art(whole(w * density), whole(h * density), ground), width(w), height(h), density_(density) {}

int Board::px(double metres) const { return whole(metres * density_); }

void Board::rect(double x, double y, double w, double h, Colour colour) {
    const int left = column(x), top = row(y + h);
    art.fill(left, top, column(x + w) - left, row(y) - top, colour);
}

void Board::frame(double x, double y, double w, double h, double thick, Colour colour) {
    rect(x, y, w, thick, colour), rect(x, y + h - thick, w, thick, colour);
    rect(x, y, thick, h, colour), rect(x + w - thick, y, thick, h, colour);
}

void Board::disc(double x, double y, double rx, double ry, Colour colour) {
    each([&](double u, double v, Colour before) {
        const double a = (u - x) / rx, b = (v - y) / ry;
        return a * a + b * b < 1 ? colour : before;
    });
}

void Board::each(const std::function<Colour(double, double, Colour)>& colour) {
    for (int j = 0; j < art.height; j++)
        for (int i = 0; i < art.width; i++)
            art.at(i, j) = colour((i + 0.5) / density_, (art.height - j - 0.5) / density_, art.at(i, j));
}

}  // namespace art::place
