// The city along the straight: houses, signs, and the gate over the start.
#include "art/core/numbers.h"
#include "art/side/street.h"

namespace art::beside {
namespace {

// In metres. The side is as long as the houses of the street are deep, 15, so change the two
// together.
constexpr double front_width = 10, side_width = 15, storey = 3.6;

// Fills the wall above the shop with rows of windows, from 5 m up, as long as a whole window still
// fits under the roof. A house of 14 m gets rows at 5 and 8.6; the next, at 12.2, would need 14.6.
void paint_storeys(Board& b, int kind, Colour wall, bool front) {
    const int columns = std::max(2, whole(b.width / 3.4));
    for (double low = 5; low + 2.4 < b.height; low += storey) {
        b.rect(0, low - 0.5, b.width, 0.25, mixed(wall, flat(night, 4), 0.35));
        for (int k = 0; k < columns; k++) {
            // Below 0.25 the wall stays bare, up to 0.74 the window is dark, up to 0.84 it shines
            // neon, above that gold. The 40 gives the front other numbers than the side, so their
            // windows differ.
            const double luck = chance(kind, whole(low), k + 40 * front), w = b.width / columns, x = (k + 0.2) * w;
            if (luck < 0.25) continue;
            const Ramp light = luck > 0.84 ? gold : neon;
            b.rect(x, low, 0.62 * w, 2.2,
                   luck > 0.74 ? lit(light, light == gold ? 3 : 2) : mixed(wall, flat(violet, 2), 0.30));
            if (luck > 0.74) b.rect(x, low + 0.3, 0.2 * w, 1.9, lit(light, light == gold ? 4 : 3));
        }
    }
}

void paint_shop(Board& b, int kind, Ramp neon_ramp) {
    b.rect(0.8, 0.4, 8.4, 2.3, lit(gold, 3));
    // Ten strips of 0.84 make up the 8.4 of the window, so this fits the 10 m front and not the
    // longer side.
    for (int k = 0; k < 10; k++) {
        const double x = 0.8 + k * 0.84;
        b.rect(x, 2.6, 0.84, 0.8, k % 2 ? flat(cloth, 3) : flat(neon_ramp, 2)),
            b.rect(x, 0.4, 0.125, 2.2, flat(night, 2));
        if (chance(kind, k, 9) > 0.5) b.rect(x + 0.3, 0.4, 0.4, 0.7 + chance(kind, k), flat(earth, 2));
    }
}

}  // namespace

// Kind 0 is 14 m high and the last kind 48. The houses of the street take their height from here
// too, so picture and place agree.
double house_height(int kind) { return 14 + whole(34.0 * kind / (house_kinds - 1)); }

Board paint_house(int kind, bool front, Hour hour) {
    constexpr Colour walls[2][2] = {{0xff3d3868, 0xff5a4f86}, {0xff181f47, 0xff263060}};
    const Colour wall = walls[hour == Hour::night][front];
    Board b(front ? front_width : side_width, house_height(kind), wall, house_density);
    paint_storeys(b, kind, wall, front);
    const Ramp light = std::array{neon, sakura, violet}[static_cast<std::size_t>(kind % 3)];
    // Painted after the storeys, so the roof light lies over them. The lower strip fits between
    // the awning, which ends at 3.4, and the first ledge at 4.5.
    b.rect(0, b.height - 0.75, b.width, 0.75, lit(light, 3)), b.rect(0, 3.75, b.width, 0.375, lit(light, 2));
    if (front) paint_shop(b, kind, light);
    return b;
}

// Five letters of light; what is left of a square after three cuts reads as a letter.
Board paint_sign(int kind) {
    constexpr double letter = 1.5, pitch = 2.25;
    Board b(2.25, 5 * pitch + 0.5, flat(night, 0), house_density);
    for (int k = 0; k < 5; k++) {
        const double y = 0.5 + k * pitch;
        b.rect(0.375, y, letter, letter, lit(kind % 2 ? sakura : neon, k % 2 ? 3 : 4));
        // The first cut is narrow and tall, the other two wide and flat. One that would reach the
        // letter's right edge at 1.875 is dropped: a wide cut from 1.25 would end at 2.0. So some
        // letters get fewer than three.
        for (int n = 0; n < 3; n++) {
            const double x = 0.375 + 0.125 * whole(1 + 7 * chance(kind, k, n)), wide = n ? 0.75 : 0.25;
            const double low = y + letter * (0.15 + 0.55 * chance(k, n, kind));
            if (x + wide < 0.375 + letter)
                b.rect(x, low, wide, std::min(y + letter - low, n ? 0.375 : 1.0), flat(night, 0));
        }
    }
    return b;
}

// 16 m from post to post, its name above.
Board paint_gate() {
    Board b(17, 10, 0, 12);
    for (const double x : {0.0, 16.0})
        b.rect(x, 0, 1, 8.2, flat(night, 2)), b.rect(x ? 16 : 0.8, 0, 0.2, 8.2, lit(neon, 3));
    b.rect(0, 6.4, 17, 3.4, flat(night, 0)), b.rect(0, 9.6, 17, 0.35, lit(sakura, 3)),
        b.rect(0, 6.2, 17, 0.35, lit(neon, 3));
    b.write(2.4, 7.3, "GLASSWAKE", lit(neon, 4), 2);
    return b;
}

}  // namespace art::beside
