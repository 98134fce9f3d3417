#pragma once
// A shadow as it lies on the ground. Every pixel of a baked sprite has a known place thanks to its depth; thrown along
// the light, it darkens a spot.
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/base/geometry.h"

namespace game {

struct GroundMask {
    static constexpr int texels = 24;  // a metre

    engine::Vec2 corner;        // metres from the foot of what throws it to the first texel
    int width = 0, height = 0;  // texels
    std::vector<std::uint8_t> dark;

    bool at(int x, int y) const { return dark[static_cast<std::size_t>(y * width + x)] != 0; }
    engine::Vec2 size() const { return engine::Vec2(width, height) / texels; }  // metres
    engine::Rect area(engine::Vec2 foot) const { return {foot.x + corner.x, foot.y + corner.y, size().x, size().y}; }
};

// How the pixels of a sprite lie in space. Depths are steps of 1/6144 m from the camera.
struct SpriteDepth {
    const std::uint16_t* first;  // 0 and 65535: nothing there
    int width, height, stride;
    engine::Vec2 pivot;  // the foot, in pixels
    double pivot_depth;  // metres from the camera to the foot
};

// The frame of both light and mask is the camera's: x to the right, y up, z towards the viewer, the foot at zero.
struct ThrownLight {
    engine::Vec3 direction;            // of the sun
    std::optional<engine::Vec3> lamp;  // or where the light hangs
    double extent = 0;                 // metres that a shadow reaches at most
    double coverage = 0;               // of a texel and those around it, from which it is dark
};

// `lift`: metres from the ground to the foot.
GroundMask throw_shadow(const SpriteDepth& sprite, const ThrownLight& light, double lift = 0);

}  // namespace game
