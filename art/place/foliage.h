#pragma once
// Leaves and blossom. They take one ray a leaf, not a pixel: a leaf is a disc some seven pixels wide with one tone and
// one depth, and the nearest wins. So outlines and the borders between tones are made of leaves, and the inside stays
// calm.
#include <vector>

#include "art/core/render.h"

namespace art::place {

// Foliage is one part of a sprite, whatever its clumps: lines between clouds of leaves are soft.
inline constexpr std::uint8_t leaves_part = 250;

struct Clump {
    Ramp ramp;
    Vec3 at, size;  // middle and radii, in pixels

    // How far along a line its far side lies; nothing (−1e9) when the line misses it.
    double far_side(Vec3 from, Vec3 way) const;
};

struct Foliage {
    std::vector<Clump> clumps;

    // A cloud with smaller puffs around its rim, so that no outline is a plain oval.
    void puff(Ramp ramp, Vec3 at, Vec3 size);
    bool shades(Vec3 p, Vec3 to_sun, double at_least) const;
};

void render_leaves(Sprite& out, const Foliage& foliage, const View& view);
// Draws outlines around leaves and everything else; to be called in place of art::inked.
Sprite inked_plant(const Sprite& sprite);

}  // namespace art::place
