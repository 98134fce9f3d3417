// The bars of light that close a gate, and the way in as it lies on the meadow.
#include "art/core/numbers.h"
#include "art/place/marks.h"
#include "art/sluice/sluice.h"

namespace art::sluice {
namespace {

constexpr int wide = 11, middle = 5, tall = 104, room = 8;  // pixels; room below the foot for what splashes

std::uint32_t light(std::uint32_t rgb, int alpha) { return static_cast<std::uint32_t>(alpha) << 24 | rgb; }

// `high`: pixels that stand out of the floor; `pulse`: how far up a brighter stretch has come, 0 to 1, or −1; `flash`:
// 0 to 1; `splash`: pixels around the foot.
Picture bar(int high, double pulse, double flash, int splash) {
    Picture out(wide, tall + room);
    const std::uint32_t body = flash > 0.5 ? 0xd4fff0 : 0x8be8bd, core = flash > 0 ? 0xfff8ee : 0xd4fff0;
    for (int i = 0; i < high; i++) {
        const int y = tall - 1 - i;
        const bool tip = i >= high - 3, bright = pulse >= 0 && std::fabs(static_cast<double>(i) / tall - pulse) < 0.09;
        for (int x = -4; x <= 4; x++) {
            if (tip && std::abs(x) > high - 1 - i) continue;
            const int off = std::abs(x);
            out.at(middle + x, y) = off < 2    ? light(core, bright ? 255 : 236)
                                    : off == 4 ? light(body, bright ? 150 : 90)
                                               : light(body, bright ? 224 : 168);
        }
    }
    for (int x = -splash; x <= splash; x++) {  // on the rim of its hole
        const int y = tall + (std::abs(x) < splash - 1 ? 1 : 0);
        out.set(middle + x, y, opaque(0x6be3d4));
        out.set(middle + x, tall - 2, light(0x6be3d4, std::abs(x) < splash - 1 ? 200 : 0));
    }
    return out;
}

}  // namespace

std::vector<Bar> paint_bars() {
    std::vector<Bar> out;
    const auto add = [&](const char* clip, double starts, Picture p) {
        out.push_back({clip, starts, std::move(p), middle, tall});
    };
    for (int i = 0; i < 8; i++) add("shut", i * 0.16, bar(100, i < 5 ? i * 0.22 : -1, 0, 2));
    // It flares, holds, falls by its own weight, rises once more and is gone.
    const struct {
        double at;
        int high;
        double flash;
        int splash;
    } falls[] = {{0, 100, 0.3, 3}, {0.08, 103, 1, 3}, {0.30, 101, 0.3, 3}, {0.38, 94, 0, 3}, {0.45, 80, 0, 3},
                 {0.51, 58, 0, 4}, {0.56, 30, 0, 4},  {0.60, 6, 1, 5},     {0.68, 13, 0, 5}, {0.76, 17, 0, 4},
                 {0.85, 12, 0, 4}, {0.92, 4, 0, 4},   {0.98, 0, 0, 3},     {1.10, 0, 0, 2}};
    for (const auto& f : falls) add("opening", f.at, bar(f.high, -1, f.flash, f.splash));
    add("open", 0, bar(0, -1, 0, 1));
    return out;
}

// Steps lead down into the dark; light comes up from below.
Picture paint_entrance() {
    constexpr int texels = 48;
    constexpr double half_x = 2, half_z = 1.4;
    Picture out(static_cast<int>(half_x * 2 * texels), static_cast<int>(half_z * 2 * texels));
    for (int j = 0; j < out.height; j++)
        for (int i = 0; i < out.width; i++) {
            const double x = (i + 0.5) / texels - half_x, z = (j + 0.5) / texels - half_z, in_x = half_x - std::fabs(x),
                         in_z = half_z - std::fabs(z), in = std::min(in_x, in_z);
            const double ragged = 0.05 * noise(x * 5, z * 5, 361);
            if (in < ragged || in_x + in_z < 0.28) continue;  // worn corners
            std::uint32_t c;
            if (in < 0.40) {  // kerb stones
                const double along = in_x < in_z ? z : x, joint = along / 0.667 - std::floor(along / 0.667);
                const double patch = noise(x * 3, z * 3, 362) + 0.2 * (noise(x * 11, z * 11, 363) - 0.5);
                const bool sunny = (in_x < in_z ? x < 0 : z < 0) == (in < 0.2);
                c = in < ragged + 0.045 || in > 0.35 || joint < 0.05 ? hex_of(paint(stone, 1))
                    : patch > 0.70                                   ? hex_of(paint(leaf, 3))
                    : patch > 0.62                                   ? hex_of(paint(leaf, 2))
                                                                     : hex_of(paint(stone, sunny ? 4 : 3));
            } else {  // steps, the farther the deeper
                constexpr int steps = 6;
                const double down = (half_z - 0.40 - z) / (2 * (half_z - 0.40)) * steps;
                const int step = std::min(steps - 1, static_cast<int>(down));
                const double part = down - step;
                constexpr Paint tread[steps] = {paint(stone, 3), paint(stone, 2), paint(stone, 1),
                                                paint(night, 2), paint(night, 1), paint(night, 0)};
                c = hex_of(tread[part > 0.72 ? std::min(steps - 1, step + 2) : step]);
                if (part < 0.12 && step < 4) c = hex_of(tread[std::max(0, step - 1)]);  // the worn edge
                if (step == steps - 1 && std::fabs(x) < 1.2 && part > 0.2)
                    c = place::marked(hex_of(paint(neon, part > 0.6 ? 3 : 2)), place::Mark::glow);
                if (in_x < 0.40 + 0.04 * step) c = hex_of(paint(night, 1));  // the wall's shade
            }
            out.at(i, j) = c >> 24 ? c : opaque(c);
        }
    return out;
}

}  // namespace art::sluice
