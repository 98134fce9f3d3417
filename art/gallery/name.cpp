// The game's name above the start picture: the title's letters at four times their size, with corners that are cut as
// finely as everything around them, and a blossom for the "o".
#include "art/gallery/canvas.h"
#include "art/gallery/pictures.h"
#include "art/interface/pixel_font.h"

namespace art::gallery {
namespace {

using Mask = Grid<char>;

// Twice as large. A corner is cut where both of its neighbours agree and the other two don't.
Mask doubled(const Mask& from) {
    Mask to(from.width * 2, from.height * 2);
    for (int y = 0; y < from.height; y++)
        for (int x = 0; x < from.width; x++) {
            const char up = from.get(x, y - 1), down = from.get(x, y + 1), left = from.get(x - 1, y),
                       right = from.get(x + 1, y), same = from.at(x, y);
            const auto corner = [&](char a, char b, char c, char d) { return a == b && a != c && b != d ? a : same; };
            to.at(2 * x, 2 * y) = corner(up, left, right, down);
            to.at(2 * x + 1, 2 * y) = corner(up, right, left, down);
            to.at(2 * x, 2 * y + 1) = corner(down, left, right, up);
            to.at(2 * x + 1, 2 * y + 1) = corner(down, right, left, up);
        }
    return to;
}

void write_letter(Mask& to, const Glyph& glyph, int x, int baseline) {
    for (int j = 0; j < glyph.height(); j++)
        for (int i = 0; i < glyph.width(); i++)
            if (glyph.ink(i, j)) to.set(x + i, baseline - glyph.above + j, 1);
}

void blossom(Canvas& c, double x, double y) {
    const auto petals = [&](double radius, double far, Paint p) {
        for (int i = 0; i < 5; i++) c.disc(x + sine(i * 72) * far, y - cosine(i * 72) * far, radius, radius, p);
    };
    petals(8, 8, paint(violet, 0));
    petals(6, 8, paint(sakura, 3));
    petals(4, 8.5, paint(sakura, 4));
    for (int i = 0; i < 5; i++)  // a notch in each, and the veins between them
        for (int k = 4; k < 15; k++) {
            if (k > 12) c.set(whole(x - 0.5 + sine(i * 72) * k), whole(y - 0.5 - cosine(i * 72) * k), paint(violet, 0));
            if (k < 9)
                c.set(whole(x - 0.5 + sine(i * 72 + 36) * k), whole(y - 0.5 - cosine(i * 72 + 36) * k),
                      paint(sakura, 2));
        }
    c.disc(x, y, 3.6, 3.6, paint(sakura, 1));
    c.disc(x, y, 2.6, 2.6, paint(gold, 3));
}

}  // namespace

Picture name() {
    constexpr std::u32string_view text = U"Brackenfold";
    constexpr int zoom = 4, rim = 2, depth = 3, margin = 2;
    const PixelFont& font = pixel_font("title");
    Mask letters(font.width("Brackenfold") + 2 * margin, 7 + 2 * margin);
    int x = margin, middle = 0;
    for (std::size_t i = 0; i < text.size(); x += font.advance(text, i), i++)
        if (text[i] == U'o')
            middle = x * zoom + font.glyph(U'o').width() * zoom / 2;
        else
            write_letter(letters, font.glyph(text[i]), x, margin + 7);
    const Mask ink = doubled(doubled(letters));

    Canvas art(ink.width, ink.height);
    const auto each = [&](const auto& visit) {
        for (int j = 0; j < ink.height; j++)
            for (int i = 0; i < ink.width; i++)
                if (ink.at(i, j)) visit(i, j);
    };
    each([&](int i, int j) { art.fill(i - rim, j - rim, 2 * rim + 1, 2 * rim + 1 + depth, paint(violet, 0)); });
    each([&](int i, int j) {
        const bool foot = !ink.get(i, j + 1) || !ink.get(i, j + 2) || !ink.get(i, j + 3);
        art.set(i, j, foot ? paint(sakura, 2) : j > (margin + 4) * zoom ? paint(sakura, 4) : paint(cloth, 4));
    });
    blossom(art, middle, (margin + 4.5) * zoom);
    return art.coloured();
}

}  // namespace art::gallery
