#pragma once
// Lays the baked layers of one moment over one another: the nearest pixel wins, then ink runs around the figure and
// between its parts. Done once for each distinct moment and look and kept as a small texture, since a shader that
// reads every layer for every pixel of every figure is more than a phone can do sixty times a second.
#include <memory>
#include <span>
#include <vector>

#include "engine/canvas/resources.h"
#include "game/avatar/sprite_package.h"

namespace game {

// A pair of decoded pages: tones of the palette, and distances from the camera in steps of 1/6144 m.
struct LayerPage {
    int width = 0, height = 0;
    std::vector<std::uint8_t> paint;
    std::vector<std::uint16_t> depth;

    static engine::Result<LayerPage> decode(const engine::Image& color, const engine::Image& depth,
                                            const std::vector<Dye>& dyes = {});
};

struct FigurePicture {
    std::shared_ptr<const engine::Texture> texture;
    engine::Vec2 pivot;                // the foot point in it
    std::vector<std::uint16_t> depth;  // of each pixel, as on the pages; for shadows
    double pivot_depth = 0;            // metres from the camera to the foot point
};

struct WornLayer {
    const LayerPage* page;
    const SpriteFrame* frame;
    enum class Role { body, worn, mask } role;  // behind a mask no body is seen
};

// `ink_step`: a neighbour nearer by more than this many steps belongs to another part.
FigurePicture compose(std::span<const WornLayer> layers, int ink_step);

}  // namespace game
