#include "art/place/shadows.h"

namespace art::place {
namespace {

constexpr int texels = 24;  // a metre: shadows are drawn at half the screen's size

// Whether something stands between the ground and the sun.
bool behind_wood(const Sculpt& solids, Vec3 p, Vec3 to_sun) {
    for (double t = 0, d = 0; t < 400; t += std::max(d, 0.5)) {
        d = 1e9;
        for (const Part& part : solids.parts)
            for (const Solid& s : part.solids) d = std::min(d, s.distance(p + to_sun * t));
        if (d < 0.3) return true;
    }
    return false;
}

}  // namespace

ShadowMask shadow_of(const Model& tree, const View& view) {
    const double metre = view.pixels_per_metre;
    const Vec3 to_sun = unit({-mask_sun[0], -mask_sun[1], -mask_sun[2]});
    double x0 = -metre / 2, z0 = x0, x1 = metre / 2, z1 = x1;  // room for the roots
    for (const Clump& c : tree.foliage.clumps) {
        const Vec3 ground = c.at - to_sun * (c.at.y / to_sun.y);
        const double reach = std::max({c.size.x, c.size.y, c.size.z}) * 2;
        x0 = std::min(x0, ground.x - reach), x1 = std::max(x1, ground.x + reach);
        z0 = std::min(z0, ground.z - reach), z1 = std::max(z1, ground.z + reach);
    }
    ShadowMask out;
    out.x = std::floor(x0 / metre), out.z = std::floor(z0 / metre);
    out.width = std::ceil(x1 / metre) - out.x, out.depth = std::ceil(z1 / metre) - out.z;
    out.picture = Picture(static_cast<int>(out.width) * texels, static_cast<int>(out.depth) * texels, opaque(0));
    for (int j = 0; j < out.picture.height; j++)
        for (int i = 0; i < out.picture.width; i++) {
            const double x = out.x + (i + 0.5) / texels, z = out.z + (j + 0.5) / texels;
            const double ragged = 9 * (noise(x * 5, z * 5, 61) - 0.5);  // leaves have no smooth outline
            const Vec3 p{x * metre + ragged, 0, z * metre + ragged};
            const bool fleck = noise(x * 3.1, z * 3.1, 62) > 0.76;  // of sun, through the gaps
            if ((tree.foliage.shades(p, to_sun, 0) && !fleck) ||
                behind_wood(tree.solids, {x * metre, 0, z * metre}, to_sun))
                out.picture.at(i, j) = opaque(0xffffff);
        }
    return out;
}

}  // namespace art::place
