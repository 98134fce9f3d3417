#include "art/place/tower.h"

#include "art/core/numbers.h"
#include "art/interface/pixel_font.h"
#include "art/place/ground.h"
#include "art/place/marks.h"

namespace art::place {
namespace {

constexpr int metre =
    16;  // texels; from the square one of them is about a screen pixel, so nothing is thinner than two

std::uint32_t flat(Ramp ramp, int tone) { return opaque(hex_of(paint(ramp, tone))); }
std::uint32_t lit(Ramp ramp, int tone) { return marked(hex_of(paint(ramp, tone)), Mark::glow); }

// Draws in metres: x from the middle, y up from the ground.
class Wall {
public:
    Wall(double half_width, double height)
        : out(static_cast<int>(2 * half_width * metre), static_cast<int>(height * metre)), half_(half_width) {}
    Picture out;

    void rect(double x, double y, double w, double h, std::uint32_t colour) {
        const int x0 = px(x + half_), x1 = px(x + half_ + w), y0 = px(y), y1 = px(y + h);
        out.fill(x0, out.height - y1, x1 - x0, y1 - y0, colour);
    }
    // A block of the building: lit from the left, closed by a ledge with a line of light under it.
    void block(double half, double low, double high) {
        rect(-half, low, 2 * half, high - low, flat(night, 3));
        rect(-half, low, 0.25, high - low, flat(night, 4)), rect(half - 0.4, low, 0.4, high - low, flat(night, 2));
        rect(-half - 0.3, high - 0.5, 2 * half + 0.6, 0.5, flat(stone, 3));
        rect(-half - 0.3, high - 0.15, 2 * half + 0.6, 0.15, flat(stone, 4));
        rect(-half, high - 0.7, 2 * half, 0.2, flat(night, 1));
        rect(-half, high - 0.85, 2 * half, 0.15, lit(neon, 2));
    }
    void window(double x, double y, double w, double h, bool glowing) {
        rect(x - 0.15, y - 0.15, w + 0.3, h + 0.3, flat(night, 1));
        if (glowing) {
            rect(x, y, w, h, lit(gold, 3)), rect(x, y + h * 0.7, w, h * 0.3, lit(gold, 4));
        } else {
            rect(x, y, w, h, flat(neon, 1)), rect(x, y + h - 0.25, w, 0.25, flat(neon, 0));
            for (int i = 0; i < px(h) - 4; i++)  // a streak of sky
                rect(x + w * 0.15 + i * 0.5 / metre, y + static_cast<double>(i) / metre, 0.25, 1.0 / metre,
                     flat(neon, 2));
        }
        rect(x + w / 2 - 0.06, y, 0.125, h, flat(night, 1));
    }
    void floor(double half, double y, double w, double h, int seed) {
        const int count = static_cast<int>((2 * half - 0.8) / (w + 0.7));
        const double left = -(count * (w + 0.7) - 0.7) / 2;
        rect(-half, y - 0.45, 2 * half, 0.15, flat(night, 2));
        for (int i = 0; i < count; i++) window(left + i * (w + 0.7), y, w, h, chance(seed, i, 8) > 0.66);
    }

private:
    static int px(double m) { return whole(m * metre); }
    double half_;
};

void flower_sign(Wall& w, double y, double radius) {
    constexpr double lean = 0.866;  // the camera looks down, and the sign shall look round
    const int cx = w.out.width / 2, cy = w.out.height - whole(y * metre), r = whole(radius * metre);
    for (int j = -r * 2; j <= r * 2; j++)
        for (int i = -r; i <= r; i++) {
            const double x = (i + 0.5) / r, z = (j + 0.5) / r * lean, d = std::sqrt(x * x + z * z);
            if (d > 1) continue;
            std::uint32_t c = flat(night, 0);
            if (d > 0.88 && d < 0.97) c = lit(neon, 2);
            for (int k = 0; k < 5; k++) {
                const double u = cosine(k * 72 - 90), v = sine(k * 72 - 90), along = x * u + z * v,
                             side = std::fabs(z * u - x * v);
                const double a = (along - 0.42) / 0.34, b = side / 0.23, edge = std::sqrt(a * a + b * b);
                if (edge < 1 && along < 0.66 + side * 0.9) c = lit(sakura, edge > 0.8 ? 2 : along > 0.5 ? 4 : 3);
            }
            if (d < 0.09) c = lit(gold, 3);
            w.out.set(cx + i, cy + j, c);
        }
}

void door(Wall& w) {
    w.rect(-2.3, 0, 4.6, 3.7, flat(night, 1));
    w.rect(-1.9, 0, 3.8, 3.4, flat(stone, 4)), w.rect(1.55, 0, 0.35, 3.4, flat(stone, 3));
    w.rect(-1.5, 0, 3.0, 3.0, lit(gold, 3)), w.rect(-1.5, 1.9, 3.0, 1.1, lit(gold, 4));
    w.rect(-0.12, 0, 0.25, 3.0, flat(night, 1));
    w.rect(-5.2, 3.7, 10.4, 1.5, flat(night, 1)), w.rect(-5.2, 3.6, 10.4, 0.15, lit(neon, 3));
    constexpr int zoom = 2;  // strokes of four texels: it can be read from the square, on a phone, too
    const PixelFont& font = pixel_font("title");
    const std::string_view name = "TAMRIK CORP";
    write(w.out, font, (w.out.width - zoom * font.width(name)) / 2, w.out.height - whole(4 * metre), name, lit(neon, 4),
          0, zoom);
}

void upper_floors(Wall& w, int seed) {
    for (int i = 0; i < 6; i++) w.floor(6.5, 17.2 + i * 3.3, 2.2, 2.0, seed + i);
}

}  // namespace

Facade paint_front() {
    Wall w(tower_width / 2, tower_height);
    w.rect(-0.15, 37, 0.3, 3, flat(night, 2)), w.rect(-0.15, 39.7, 0.3, 0.3, lit(ember, 3));
    w.block(6.5, 10, 37.4);
    upper_floors(w, 3);
    flower_sign(w, 13.6, 2.3);
    for (const double x : {-5.6, 3.5}) w.window(x, 12.1, 2.1, 2.9, true);
    w.block(12.5, 4.8, 10);
    w.floor(12.5, 5.9, 2.6, 2.4, 2);
    w.block(21, 0, 4.8);
    for (int i = 0; i < 5; i++)
        for (const int side : {-1, 1})
            w.window(side * (6.2 + i * 3.3) - 1.25, 0.7, 2.5, 2.6, (i + (side > 0)) % 3 == 1);
    for (const int side : {-1, 1}) {  // a plinth, and box trees before it
        const double x = side < 0 ? -21 : 2.3;
        w.rect(x, 0, 18.7, 0.35, flat(stone, 1)), w.rect(x, 0.3, 18.7, 0.12, flat(stone, 3));
    }
    door(w);
    for (const int side : {-1, 1}) {
        const double x = side < 0 ? -33 : 21;
        w.rect(x, 0, 12, 1.1, flat(stone, 2)), w.rect(x, 0.95, 12, 0.15, flat(stone, 4));
        for (int i = 0; i < 5; i++) w.rect(x + 0.8 + i * 2.5, 0, 0.4, 1.1, flat(stone, 3));
    }
    return {std::move(w.out),
            tower_width / 2,
            tower_height,
            {{-33, -21, 1.1}, {-21, -12.6, 4.8}, {-12.5, -6.6, 10}, {6.6, 12.5, 10}, {12.6, 21, 4.8}, {21, 33, 1.1}}};
}

Facade paint_side() {
    Wall w(tower_depth / 2, tower_height);
    w.block(8, 10, 37.4);
    upper_floors(w, 23);
    w.block(16, 4.8, 10);
    w.floor(16, 5.9, 2.6, 2.4, 31);
    w.block(30, 0, 4.8);
    w.floor(30, 0.9, 2.6, 2.4, 35);
    return {std::move(w.out), tower_depth / 2, tower_height, {}};
}

}  // namespace art::place
