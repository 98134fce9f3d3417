// Counters and cupboards: boxes with painted faces.
#include "art/rooms/pieces.h"

namespace art::rooms {
namespace {

constexpr double texel = Board::texel;

void fill(Board& b, Colour c, Colour light, Colour dark) {
    b.rect(0, 0, b.width, b.height, c);
    b.rect(0, b.height - 2 * texel, b.width, 2 * texel, light), b.rect(0, 0, b.width, 2 * texel, dark);
}
void desk_front(Board& b) {
    fill(b, flat(earth, 2), flat(earth, 4), flat(night, 1));
    for (double x = 0; x < b.width; x += 0.25) b.rect(x, 0.1, texel, b.height - 0.18, flat(earth, 1));
    b.rect(0, b.height - 0.22, b.width, 2 * texel, lit(neon, 3)), b.rect(0, 0.1, b.width, 2 * texel, flat(gold, 2));
}
void desk_top(Board& b) {
    b.rect(0, 0, b.width, b.height, flat(earth, 3)), b.rect(0, 0, b.width, 2 * texel, flat(earth, 4));
}
void bar_front(Board& b) {
    fill(b, flat(neon, 2), flat(cloth, 4), flat(night, 1));
    for (double x = 0; x < b.width; x += 0.5) b.rect(x, 0.1, 0.25, b.height - 0.25, flat(neon, 3));
    b.rect(0, b.height - 0.22, b.width, 2 * texel, flat(neon, 1));
}
void bar_top(Board& b) {
    b.rect(0, 0, b.width, b.height, flat(cloth, 3)), b.rect(0, 0, b.width, 2 * texel, flat(cloth, 4));
}
void rack_front(Board& b) {
    fill(b, flat(night, 1), flat(night, 4), flat(night, 0));
    b.rect(0.06, 0.1, b.width - 0.12, b.height - 0.25, flat(night, 0));
    for (int j = 0; j < 13; j++) {
        const double y = 0.16 + j * 0.165;
        b.rect(0.1, y, b.width - 0.2, 0.125, flat(night, j % 4 == 3 ? 3 : 2));
        for (int i = 0; i < 9; i++)
            if (chance(i, j, 5) > 0.45)
                b.rect(0.14 + i * 0.085, y + texel, texel, texel,
                       lit(chance(i, j, 6) > 0.85 ? sakura : neon, chance(i, j, 7) > 0.5 ? 3 : 2));
    }
}
void rack_side(Board& b) {
    fill(b, flat(night, 2), flat(night, 4), flat(night, 0));
    for (int j = 0; j < 6; j++) b.rect(0.2, 0.4 + j * 0.12, b.width - 0.4, texel, flat(night, 1));
}
void rack_top(Board& b) { b.rect(0, 0, b.width, b.height, flat(night, 3)); }
void machine_front(Board& b) {  // drinks
    fill(b, flat(ember, 2), flat(ember, 3), flat(ember, 0));
    b.rect(0.08, 0.55, 0.62, 1.25, flat(night, 0)), b.rect(0.11, 0.58, 0.56, 1.19, lit(neon, 4));
    constexpr Ramp cans[4] = {sakura, leaf, gold, violet};
    for (int j = 0; j < 4; j++)
        for (int i = 0; i < 4; i++)
            b.rect(0.14 + i * 0.13, 0.62 + j * 0.29, 2 * texel, 0.19, lit(cans[(i + j) % 4], 2));
    b.rect(0.78, 1.2, 0.14, 0.3, flat(night, 1)), b.rect(0.82, 1.36, 2 * texel, 2 * texel, lit(gold, 3));
    b.rect(0.16, 0.2, 0.5, 0.2, flat(night, 0));
}
void machine_side(Board& b) { fill(b, flat(ember, 1), flat(ember, 3), flat(ember, 0)); }
void machine_top(Board& b) { b.rect(0, 0, b.width, b.height, flat(ember, 3)); }
void bed_front(Board& b) {
    fill(b, flat(earth, 2), flat(earth, 3), flat(earth, 0));
    for (double x = 0.5; x < b.width; x += 0.75) b.rect(x, 0, texel, b.height, flat(earth, 1));
}
void bed_top(Board& b) {
    b.rect(0, 0, b.width, b.height, flat(earth, 3)),
        b.rect(0.08, 0.08, b.width - 0.16, b.height - 0.16, flat(earth, 0));
}

}  // namespace

const std::vector<Block>& blocks() {
    static const std::vector<Block> all = {{"desk", {4, 1.05, 0.8}, desk_front, desk_front, desk_top},
                                           {"bar", {8, 1.0, 0.8}, bar_front, bar_front, bar_top},
                                           {"rack", {1, 2.4, 0.9}, rack_front, rack_side, rack_top},
                                           {"drinks", {1, 2, 0.8}, machine_front, machine_side, machine_top},
                                           {"bed", {3, 0.4, 1}, bed_front, bed_front, bed_top}};
    return all;
}

}  // namespace art::rooms
