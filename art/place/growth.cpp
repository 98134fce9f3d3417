#include "art/place/growth.h"

#include "art/core/numbers.h"

namespace art::place {
namespace {

std::uint32_t flat(Ramp ramp, int tone) { return opaque(hex_of(paint(ramp, tone))); }

}  // namespace

namespace {

struct Spray {
    int x, foot, blades, height;
};

// Blades fan out from one root, light at the tips; the wind takes the tips along.
void spray(Picture& out, const Spray& s, double wind, int seed) {
    for (int b = 0; b < s.blades; b++) {
        const double spread = b - (s.blades - 1) * 0.5;
        const int tall = static_cast<int>(s.height - std::fabs(spread) * 1.6 + 3 * chance(seed, b, 1));
        for (int y = 0; y < tall; y++)
            out.set(s.x + whole(spread * (0.7 + 0.035 * y * y) + wind * y * y), s.foot - y,
                    flat(leaf, y < 2                   ? 2
                               : y + 2 < tall || b % 2 ? 3
                                                       : 4));
    }
}

void blossom(Picture& out, int x, int y, Ramp ramp) {
    for (const auto& [dx, dy] : {std::array{1, 0}, std::array{-1, 0}, std::array{0, -1}, std::array{0, 1}})
        out.set(x + dx, y + dy, flat(ramp, dy > 0 ? 3 : 4));
    out.set(x, y, flat(gold, 2));
}

}  // namespace

Picture paint_tufts() {
    constexpr double wind[4] = {0, 0.025, 0.04, 0.015};
    Picture out(128, 128);
    for (int kind = 0; kind < 4; kind++)
        for (int phase = 0; phase < 4; phase++) {
            Picture cell(32, 32);
            const double w = wind[phase];
            if (kind != 1) spray(cell, {7, 26, 3 + kind % 2, 6}, w, kind + 10);
            if (kind != 0) spray(cell, {25, 28, 4, 7}, w, kind + 20);
            spray(cell, {16, 31, 4 + kind % 3, 10}, w, kind);
            const int sway = whole(w * 49);
            if (kind == 2)
                for (const int i : {0, 1, 2}) blossom(cell, 6 + i * 9 + sway, 18 + i % 2 * 4, sakura);
            if (kind == 3)
                for (const int i : {0, 1, 2}) blossom(cell, 9 + i * 7 + sway, 21 - i % 2 * 3, i == 1 ? gold : cloth);
            stamp(out, cell, kind * 32, phase * 32);
        }
    return out;
}

Picture paint_petals() {
    Picture out(256, 256);
    for (int kind = 0; kind < 4; kind++)
        for (int i = 0; i < 150; i++) {
            const double r = 60 * chance(i, kind, 1), turn = 360 * chance(i, kind, 2);
            const int x = whole(64 + r * cosine(turn)), y = whole(64 + r * sine(turn));
            if (noise(x * 0.045, y * 0.045, 44 + kind) < 0.42) continue;  // they lie in drifts
            out.fill(kind % 2 * 128 + x, kind / 2 * 128 + y, 2, 2, flat(sakura, i % 3 ? 4 : 3));
        }
    return out;
}

}  // namespace art::place
