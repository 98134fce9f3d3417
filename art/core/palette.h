#pragma once
// Every picture is painted with these twelve ramps, five tones each, from dark to light.
#include <algorithm>
#include <cstdint>

namespace art {

enum Ramp : std::uint8_t { night, stone, cloth, leaf, meadow, earth, sakura, ember, gold, neon, violet, skin };
inline constexpr int ramp_count = 12, tones = 5;

inline constexpr std::uint32_t palette[ramp_count][tones] = {
    {0x0b1325, 0x16203a, 0x263356, 0x3d4d78, 0x5f739f}, {0x2a2f45, 0x454c66, 0x69728c, 0x959db2, 0xc7ccd8},
    {0x5b6480, 0x8f98b2, 0xbcc5d6, 0xe2e7ee, 0xfff8ee}, {0x14342f, 0x1f5a45, 0x3a8556, 0x74b35f, 0xbfdc7f},
    {0x24484a, 0x3a6a58, 0x5a8c66, 0x86ae78, 0xbccf96}, {0x3a2230, 0x5f3a3c, 0x8c5a48, 0xbb8660, 0xe3bd8c},
    {0x5a2346, 0x8f3a63, 0xc85f86, 0xeb95ae, 0xffd0d8}, {0x4a1526, 0x8a2434, 0xc9403f, 0xef7a5c, 0xffc09c},
    {0x6b3d1f, 0xa9682a, 0xdfa13c, 0xf7d271, 0xfff3c4}, {0x0d3b55, 0x12708a, 0x1fb0b8, 0x6be3d4, 0xd4fff0},
    {0x2a1e4f, 0x4b3484, 0x7a57bd, 0xae8ae2, 0xe0c9ff}, {0x5c2f3a, 0x8f5148, 0xc4815f, 0xe9b086, 0xffdcb4}};

// A tone of a ramp in one byte: ramp × 5 + tone.
using Paint = std::uint8_t;
inline constexpr Paint clear = 255;  // nothing there

constexpr Paint paint(Ramp ramp, int tone) { return static_cast<Paint>(ramp * tones + std::clamp(tone, 0, tones - 1)); }
constexpr Ramp ramp_of(Paint p) { return static_cast<Ramp>(p / tones); }
constexpr int tone_of(Paint p) { return p % tones; }
constexpr std::uint32_t hex_of(Paint p) { return palette[p / tones][p % tones]; }  // 0xrrggbb

}  // namespace art
