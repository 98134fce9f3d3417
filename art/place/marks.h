#pragma once
// What a texel of the land is, beyond its colour, stands in the lowest bits of its alpha: nobody sees the difference
// between 253 and 255, but a shader can read it.
#include "art/core/picture.h"

namespace art::place {

enum class Mark : std::uint8_t {
    meadow = 253,  // plain grass: the ground shader lightens it in wide patches, so that one tile never looks repeated
    glow = 254,    // shines by itself: neither shade nor night darkens it
    none = 255,
};

constexpr std::uint32_t marked(std::uint32_t rgb, Mark mark) {
    return static_cast<std::uint32_t>(mark) << 24 | (rgb & 0xffffff);
}
constexpr Mark mark_of(std::uint32_t colour) { return static_cast<Mark>(colour >> 24); }

}  // namespace art::place
