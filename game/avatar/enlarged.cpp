/*
 * Doubles an image by turning each pixel into four, each of which keeps the pixel's colour or
 * takes that of the two neighbours at its corner. No colours are blended, so the result has only
 * those of the source.
 */
#include "game/avatar/enlarged.h"

#include <algorithm>
#include <cstring>

namespace game {

// Where two neighbours of a pixel that meet at its corner are alike, and the others aren't, the corner is theirs.
std::shared_ptr<const engine::Texture> enlarged(const engine::Image& small) {
    engine::Image large(2 * small.width, 2 * small.height);
    // Beyond the border a pixel is its own neighbour. All four channels are compared as one
    // number, so alpha counts too.
    const auto at = [&](int x, int y) {
        std::uint32_t pixel;
        std::memcpy(&pixel, small.at(std::clamp(x, 0, small.width - 1), std::clamp(y, 0, small.height - 1)), 4);
        return pixel;
    };
    for (int y = 0; y < small.height; ++y)
        for (int x = 0; x < small.width; ++x) {
            const std::uint32_t own = at(x, y), above = at(x, y - 1), below = at(x, y + 1), left = at(x - 1, y),
                                right = at(x + 1, y);
            // Without this test, thin lines and lone pixels would be eaten away from both sides.
            const bool edge = above != below && left != right;
            // In the order top left, top right, bottom left, bottom right, as i % 2 and i / 2
            // count them below.
            const std::uint32_t corners[] = {edge && left == above ? left : own, edge && above == right ? right : own,
                                             edge && left == below ? left : own, edge && below == right ? right : own};
            for (int i = 0; i < 4; ++i) std::memcpy(large.at(2 * x + i % 2, 2 * y + i / 2), &corners[i], 4);
        }
    return std::make_shared<const engine::Texture>(std::move(large));
}

}  // namespace game
