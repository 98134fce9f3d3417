#pragma once
// How large the picture in a PNG file is, from its head alone.
#include <optional>

#include "engine/base/bytes.h"

namespace engine {

struct PngSize {
    static constexpr int largest_side = 16384;
    int width = 0, height = 0;

    static std::uint32_t number(ByteView file, std::size_t at) {
        return std::uint32_t{file[at]} << 24 | file[at + 1] << 16 | file[at + 2] << 8 | file[at + 3];
    }
    // Nothing: it is no such file, or no picture of ours.
    static std::optional<PngSize> read(ByteView file) {
        constexpr std::size_t at = 16;
        if (file.size() < at + 8) return {};
        const std::uint32_t width = number(file, at), height = number(file, at + 4);
        const auto fits = [](std::uint32_t side) { return side > 0 && side <= std::uint32_t{largest_side}; };
        if (!fits(width) || !fits(height)) return {};
        return PngSize{int(width), int(height)};
    }
};

}  // namespace engine
