#include "art/place/growth.h"

#include "art/core/numbers.h"

namespace art::place {
namespace {

std::uint32_t flat(Ramp ramp, int tone) { return opaque(hex_of(paint(ramp, tone))); }

}  // namespace

Picture paint_tufts() {
    constexpr double wind[4] = {0, 0.035, 0.05, 0.02};
    Picture out(128, 128);
    for (int kind = 0; kind < 4; kind++)
        for (int phase = 0; phase < 4; phase++) {
            const int x0 = kind * 32 + 16, foot = phase * 32 + 31;
            const int blades = 4 + kind % 3;
            for (int b = 0; b < blades; b++) {
                const double spread = b - (blades - 1) * 0.5;
                const int tall = static_cast<int>(9 - std::fabs(spread) * 1.6 + 3 * chance(kind, b, 1));
                for (int y = 0; y < tall; y++) {
                    const double lean = spread * (0.7 + 0.035 * y * y) + wind[phase] * y * y;
                    out.set(x0 + whole(lean), foot - y, flat(leaf, y < 2 ? 2 : y + 2 < tall || b % 2 ? 3 : 4));
                }
            }
            if (kind != 3) continue;
            for (int f = 0; f < 3; f++) {  // the last kind flowers
                const int x = x0 - 5 + f * 5 + whole(wind[phase] * 64), y = foot - 10 + static_cast<int>(4 * chance(f, 2));
                for (const auto& [dx, dy] : {std::array{1, 0}, std::array{-1, 0}, std::array{0, -1}, std::array{0, 1}})
                    out.set(x + dx, y + dy, flat(f == 1 ? cloth : sakura, dy > 0 ? 3 : 4));
                out.set(x, y, flat(gold, 2));
            }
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
