#pragma once
// What lies on the ground and stays: the shade of all that stands there, pools of lamplight, and wide patches of
// lighter grass. One small texture for the whole land, so that the ground reads it in one step, whatever the number of
// things around.
#include "engine/base/slices.h"
#include "engine/canvas/palette_image.h"
#include "engine/canvas/resources.h"
#include "game/render/ground_mask.h"
#include "game/render/lighting.h"

namespace game {

class GroundCover {
public:
    static constexpr int most_pools = 32;

    // `area` in whole metres.
    static engine::Task<GroundCover> make(engine::Rect area, const LightingScene& scene, engine::Slices& slices);

    // Parts are given in metres on the map.
    enum class Shade : std::uint8_t { sun = 1, lamp = 4 };
    void clear_shade(const engine::Rect& part, Shade shade = Shade::sun);
    void add_shade(engine::Vec2 foot, const GroundMask& mask, Shade shade = Shade::sun);
    void clear_light(const engine::Rect& part);
    void add_light(const PointLight& lamp);
    // Paths that feet have worn: a picture of the whole area, a tone for each texel.
    void lay_ways(const engine::PaletteImage& ways, const engine::Rect& part);
    void clear_ways(const engine::Rect& part);

    const engine::Rect& area() const { return area_; }
    // Red: 1 for shade, 2 for lighter grass, 4 for shade by a lamp, and eight times the tone of a path. Green: which of
    // the pools.
    engine::TextureRef texture() const { return texture_; }
    const std::vector<engine::Vec4f>& pools() const { return pools_; }  // light that they add

private:
    GroundCover(engine::Rect area, engine::Image image);
    template <class Change>
    void change(const engine::Rect& part, const Change& change);
    std::uint8_t pool(const Light& light);

    engine::Rect area_;
    std::shared_ptr<engine::Texture> texture_;
    std::vector<engine::Vec4f> pools_{{}};
};

}  // namespace game
