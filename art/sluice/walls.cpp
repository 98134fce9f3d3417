// Low walls around an instance. They are painted as strips of eight metres, each inner side with the top above it.
#include "art/core/numbers.h"
#include "art/place/marks.h"
#include "art/sluice/sluice.h"

namespace art::sluice {
namespace {

constexpr int texels = 48, run = 8, piece = 2, strip = run * texels, side_rows = 58, top_rows = 38, kinds = 3;

// x, y: metres from the upper left.
std::uint32_t stone_side(double x, double y, int kind) {
    constexpr std::uint32_t block = 0x3a5750, light = 0x47695f, joint = 0x22362f, edge = 0x6a8578, wet = 0x2a4642,
                            fern = 0x2f6a49, fern_light = 0x4f8f56;
    const double hang = 0.07 + 0.34 * noise(x * 2.5, kind, 343, 20) * noise(x * 8.75, kind + 9, 344, 70);
    if (y < hang) return y < hang * 0.5 ? fern_light : fern;
    if (y < 0.13) return edge;
    if (y < 0.16) return joint;
    if (kind == 1) {  // an outlet in the middle, and what runs out of it
        const double u = x - 4, r = std::sqrt(u * u + (y - 0.56) * (y - 0.56));
        const bool arch = y < 0.56 ? r < 0.30 : std::fabs(u) < 0.30, rim = y < 0.56 ? r < 0.42 : std::fabs(u) < 0.42;
        if (y < 0.72 && arch) return y > 0.62 ? 0x6bb8ac : 0x101f22;
        if (y < 0.72 && rim) return edge;
        if (y >= 0.72 && std::fabs(u) < 0.26) {
            const double fall = chance(static_cast<int>(u * 24 + 40), static_cast<int>((y + 0.3 * u) * 5), 347);
            return y > 1.12 ? 0xc9eee4 : fall > 0.7 ? 0xa5e0d4 : fall > 0.3 ? 0x6bb8ac : 0x4a948f;
        }
        if (y >= 0.72 && std::fabs(u) < 0.40) return wet;
    }
    if (kind == 2) {  // a lamp on a hook
        const double u = std::fabs(x - 4), v = std::fabs(y - 0.62);
        if (u < 0.13 && v < 0.19) {
            if (u > 0.105 || v > 0.165) return 0x4a2f2c;
            return place::marked(u < 0.05 && v < 0.1 ? 0xfff3c4 : 0xffc47a, place::Mark::glow);
        }
        if (u < 0.02 && y > 0.3 && y < 0.45) return 0x14201f;
        const double glow = std::sqrt(u * u + v * v);
        if (glow < 0.62) return mixed(y < 0.2 ? edge : block, 0xffa860, glow < 0.36 ? 0.34 : 0.15);
    }
    const int course = static_cast<int>((y - 0.16) / 0.26);
    const double u = x / 0.667 + 0.5 * (course % 2), v = (y - 0.16) / 0.26 - course;
    const int number = static_cast<int>(std::floor(u)) % 12;
    if (u - std::floor(u) < 0.045 || v < 0.1) return joint;
    const double worn = chance(number, course + kind * 7, 345);
    if (y > 1.1) return wet;  // where the water stands
    return worn > 0.72 ? light : worn < 0.2 ? mixed(block, joint, 0.35) : block;
}

std::uint32_t stone_top(double x, double y) {
    constexpr std::uint32_t top = 0x5f7a6c, lit = 0x6d8a79, joint = 0x41564c;
    const double patch = noise(x * 3, y * 3, 341, 24) + 0.3 * noise(x * 11, y * 11, 342, 88);
    if (y > 0.74) return 0x7d998a;  // the inner edge catches the light
    if (patch > 0.92) return 0x4a7d58;
    if (patch > 0.82) return 0x3b6650;
    const double u = x / 1.333 - std::floor(x / 1.333);
    return u < 0.022 ? joint : patch > 0.42 ? lit : top;
}

}  // namespace

Walls build_walls(const Plan& plan) {
    Walls out;
    out.page = Picture(strip, kinds * side_rows + top_rows);
    for (int y = 0; y < out.page.height; y++)
        for (int x = 0; x < strip; x++) {
            const double u = (x + 0.5) / texels;
            const int kind = y / side_rows;
            const std::uint32_t c = kind < kinds ? stone_side(u, (y % side_rows + 0.5) / texels, kind)
                                                 : stone_top(u, (y - kinds * side_rows + 0.5) / texels);
            out.page.at(x, y) = c >> 24 ? c : opaque(c);
        }

    // Along the inner edge from `from` to `to`, as seen from inside. From the side nobody would
    // know what an outlet is.
    const auto build = [&](Vec3 from, Vec3 to, Vec3 outward, bool outlets) {
        const double length = (to - from).length();
        const Vec3 along = (to - from) * (1 / length), up{0, wall_high, 0};
        for (int i = 0; i * run < length; i++) {
            const double end = std::min<double>(length, (i + 1) * run);
            const Vec3 a = from + along * (i * run), b = from + along * end;
            bool gate = false;  // a sill meets the wall there
            for (const double z : plan.gates) gate |= std::fabs((a.z + b.z) / 2 - z) < 1;
            const int kind = outlets ? i % 2 : gate || i % 2 == 0 ? 0 : 2;
            for (int metre = 0; i * run + metre < length && metre < run; metre += piece) {  // each with its own light
                const Vec3 c = a + along * metre, d = from + along * std::min<double>(length, i * run + metre + piece);
                const int x = metre * texels, across = static_cast<int>((d - c).length() * texels + 0.5);
                out.faces.push_back({{c + up, d + up, d, c}, x, kind * side_rows, across, side_rows});
                out.faces.push_back(
                    {{c + up + outward, d + up + outward, d + up, c + up}, x, kinds * side_rows, across, top_rows});
            }
        }
    };
    // Around the ground, not on it: whoever walks to its edge stands before them.
    const double side = width / 2.0, back = far, front = far + depth;
    build({-side, 0, front}, {-side, 0, back}, {-wall_thick, 0, 0}, false);
    build({side, 0, back}, {side, 0, front}, {wall_thick, 0, 0}, false);
    build({-side, 0, back}, {side, 0, back}, {0, 0, -wall_thick}, true);
    build({side, 0, front}, {-side, 0, front}, {0, 0, wall_thick}, true);
    return out;
}

}  // namespace art::sluice
