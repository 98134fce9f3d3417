// The floor, painted in its final colours: slabs in a bond, water along both sides, sills under the gates, a flower
// where one arrives and a great cog where the Foreman waits. Equal square metres become one tile.
#include <map>

#include "art/place/marks.h"
#include "art/sluice/sluice.h"

namespace art::sluice {

using place::Mark;
using place::Spot;

namespace {

constexpr std::uint32_t slab = 0x536769, joint_line = 0x3b4a4b, pale = 0x82a09d, kerb = 0x6f8a88, carved = 0x2c3a3e,
                        moss = 0x34584a, light_moss = 0x42714f, deep = 0x1b4650, shallow = 0x235a60, glint = 0x4a9490,
                        iron = 0x1d2b38, sill = 0x93aa9f;

std::uint32_t shaded(std::uint32_t rgb, double factor) {
    std::uint32_t out = 0;
    for (int shift = 0; shift < 24; shift += 8)
        out |= static_cast<std::uint32_t>(std::min(255.0, (rgb >> shift & 255) * factor + 0.5)) << shift;
    return out;
}
std::uint32_t blossom(int tone) { return shaded(hex_of(paint(sakura, tone)), 0.9); }

double away(double x, double z) { return std::sqrt(x * x + z * z); }

// 0 where no petal lies.
int petal(double u, double v, int count, int seed) {
    for (int i = 0; i < count; i++)
        if (std::fabs(u - chance(i, 1, seed) * 0.92 - 0.04) < 0.024 &&
            std::fabs(v - chance(i, 2, seed) * 0.92 - 0.04) < 0.026)
            return i % 3 ? 3 : 4;
    return 0;
}

class Floor {
public:
    explicit Floor(const Plan& plan) : plan_(plan) {}

    std::uint32_t at(const Spot& s) const {
        const double across = std::fabs(s.x);
        for (const double gate : plan_.gates)
            if (std::fabs(s.z - gate) < 0.5) return gate_sill(s, s.z - gate);
        if (across > way_half) return water(s);
        if (across > way_half - 0.34)
            return across > way_half - 0.05 ? carved : s.z - std::floor(s.z) < 0.03 ? joint_line : kerb;
        if (across > way_half - 0.34 - std::max(0.02, s.texel)) return carved;
        if (const std::uint32_t c = flower(s.x, s.z - plan_.spawn, s.texel)) return c;
        if (const std::uint32_t c = cog(s.x, s.z - plan_.boss, s.texel)) return c;
        const double from_boss = away(s.x, s.z - plan_.boss), from_spawn = away(s.x, s.z - plan_.spawn);
        if (across < 0.4 && from_boss > 7 && from_spawn > 2.2) return drain(s);
        return slabs(s);
    }

    std::string name(int x, int z) const {
        const double cx = x + 0.5, cz = z + 0.5;
        for (const double gate : plan_.gates)
            if (std::fabs(cz - gate) < 1) return "gate";
        if (std::fabs(cx) > way_half) return "water";
        if (away(cx, cz - plan_.boss) < 7.5) return "arena";
        if (away(cx, cz - plan_.spawn) < 3) return "arrival";
        return std::fabs(cx) < 1 ? "drain" : "slabs";
    }

private:
    // Slabs are two metres long; each kind always looks the same, so that there are few tiles.
    std::uint32_t slabs(const Spot& s) const {
        const int row = static_cast<int>(std::floor(s.z));
        const double shift = row & 1;
        const int column = static_cast<int>(std::floor((s.x + shift) / 2));
        const double u = s.x + shift - column * 2, v = s.z - row;  // 0 to 2, 0 to 1
        const double luck = chance(column, row, 303), drift = noise(column * 0.7, row * 0.35, 302);
        const int variant = luck > 0.5;
        const double joint = std::max(1 / 48.0, s.texel), edge = std::min({u, 2 - u, v, 1 - v});
        if (luck > 0.80) {  // moss creeps out of the joints
            const double patch = 0.5 * noise(u * 2.1, v * 2.1, 324 + variant) - 0.22 +
                                 0.16 * (noise(u * 7, v * 7, 322) - 0.5) + 0.07 * (noise(u * 19, v * 19, 321) - 0.5);
            if (edge < patch) return edge < patch - 0.06 ? light_moss : moss;
        }
        if (drift > 0.70)
            if (const int tone = petal(u / 2, v, 8, 331 + variant)) return blossom(tone);
        if (u < joint || v < joint * 2) return joint_line;  // lines across the view look half as thick
        const double worn = luck < 0.3 ? 0.90 : luck < 0.42 ? 1.05 : 1;
        const bool lit = s.texel < 0.03 && (u < joint * 2 || v < joint * 3);  // the edge that the light falls on
        if (luck > 0.42 && luck < 0.5) {                                      // a crack runs across it
            const double off = std::fabs(u - 0.7 - 0.5 * v - 0.25 * (noise(v * 6, 3, 325) - 0.5));
            if (off < joint * 0.75) return shaded(slab, 0.82);
        }
        return shaded(slab, lit ? worn * 1.09 : worn);
    }

    // Runs down the middle under iron bars, and leads the eye.
    static std::uint32_t drain(const Spot& s) {
        const double off = std::fabs(s.x), v = s.z - std::floor(s.z);
        if (off < 0.15) return s.texel < 0.03 && v * 8 - std::floor(v * 8) < 0.34 ? iron : off < 0.09 ? 0x2f7c80 : deep;
        if (off < 0.19 || off > 0.36) return carved;
        return v < std::max(0.04, s.texel * 2) ? joint_line : pale;
    }

    // A sill from wall to wall, with the holes that the bars rise from.
    static std::uint32_t gate_sill(const Spot& s, double dz) {
        const double nearest = std::floor(s.x / 2 + 0.5) * 2, dx = s.x - nearest, r = away(dx, dz);
        if (std::fabs(nearest) <= 12) {
            if (r < 0.13) return hex_of(paint(night, 1));
            if (r < 0.19) return place::marked(hex_of(paint(neon, 2)), Mark::glow);
            if (r < 0.25) return 0x55695f;
        }
        if (std::fabs(dz) > 0.5 - std::max(0.04, s.texel)) return carved;
        const double joint = s.x / 2 + 0.5 - std::floor(s.x / 2 + 0.5);  // between two holes
        return std::fabs(joint - 0.5) < 0.011 ? 0x6b7f75 : sill;
    }

    static std::uint32_t water(const Spot& s) {
        const int cx = static_cast<int>(std::floor(s.x)), cz = static_cast<int>(std::floor(s.z));
        const double u = s.x - cx, v = s.z - cz, luck = chance(cx, cz, 301), drift = noise(cx * 0.35, cz * 0.35, 302);
        const double from_kerb = std::fabs(s.x) - way_half, from_wall = width / 2.0 - std::fabs(s.x);
        if (from_wall < 0.5) return shaded(deep, from_wall < 0.28 ? 0.62 : 0.8);  // the wall's own shade
        if (from_kerb < 0.06) return shaded(deep, 0.6);
        if (luck > 0.90 && from_kerb > 1)
            for (const auto& [x, z, r] : {std::array{0.34, 0.36, 0.20}, std::array{0.70, 0.68, 0.15}}) {
                const double dx = (u - x) / r, dz = (v - z) / r, d = dx * dx + dz * dz;
                if (d < 1 && !(dx > 0 && std::fabs(dz) < dx * 0.35))
                    return d > 0.6 && dx + dz < 0 ? 0x5f9a5a : 0x3a7a4e;
                if (d < 1.5 && dz > 0) return 0x143640;
            }
        if (drift > 0.6 && luck > 0.3)
            if (const int tone = petal(u, v, 8, 311)) return blossom(tone);
        if (luck > 0.45) {  // long calm dashes of light, none across the edge of a tile
            const int seed = luck > 0.7;
            for (int i = 0; i < 3; i++) {
                const double z = (i + 0.3 + 0.4 * chance(seed, i, 1)) / 3, x = 0.12 + 0.5 * chance(seed, i, 2);
                if (std::fabs(v - z) < std::max(0.021, s.texel) && u > x && u < x + 0.14 + 0.16 * chance(seed, i, 3))
                    return i ? shallow : glint;
            }
        }
        return deep;
    }

    // Where one arrives; 0 beside it.
    static std::uint32_t flower(double x, double z, double texel) {
        const double r = away(x, z), line = std::max(0.035, texel);
        if (r > 2.2) return 0;
        if (r > 2.2 - line || std::fabs(r - 1.72) < line / 2) return carved;
        if (r > 1.72) return pale;
        for (int k = 0; k < 5; k++) {
            const double c = cosine(k * 72 - 90), d = sine(k * 72 - 90), along = x * c + z * d,
                         side = std::fabs(z * c - x * d), u = (along - 0.84) / 0.66, v = side / 0.45;
            const double edge = std::sqrt(u * u + v * v);
            if (edge < 1 && along < 1.30 + side * 0.9)
                return edge > 0.86 || (side < 0.03 && along < 0.95) ? 0x7a4a66 : 0xa8748c;
        }
        return r < 0.16 ? pale : shaded(slab, 0.9);
    }

    // Calm, or nobody would see a warning on it.
    static std::uint32_t cog(double x, double z, double texel) {
        const double r = away(x, z), line = std::max(0.035, texel);
        if (r > 7) return 0;
        if (r > 7 - line || std::fabs(r - 6.55) < line / 2) return carved;
        if (r > 6.55) return pale;
        int tooth = 0;  // twelve of them, cut square
        for (int k = 0; k < 12; k++) {
            const double c = cosine(k * 30 + 15), d = sine(k * 30 + 15), along = x * c + z * d,
                         side = std::fabs(z * c - x * d);
            if (along > 0 && along < 6.0 && side < 0.62) tooth = 1;
        }
        const bool wheel = r < 5.1 || (tooth && r < 6.05), hole = r < 1.5, inner = r < 3.9 && r > 2.3;
        const double luck =
            chance(static_cast<int>(std::floor(x + 100)) / 2, static_cast<int>(std::floor(z + 100)) / 2, 305);
        const double ground = luck < 0.4 ? 0.97 : 1;
        if (hole) return shaded(slab, r > 1.5 - line ? 0.72 : 0.92);
        if (inner) {  // six spokes
            for (int k = 0; k < 3; k++)
                if (std::fabs(x * cosine(k * 60) + z * sine(k * 60)) < 0.3) return shaded(slab, 1.1 * ground);
            return shaded(slab, 0.88);
        }
        return shaded(slab, (wheel ? 1.1 : 0.94) * ground);
    }

    const Plan& plan_;
};

}  // namespace

place::Ground paint_floor(const Plan& plan) {
    const Floor floor(plan);
    place::Ground g;
    std::map<std::vector<std::uint32_t>, int> known;
    std::map<std::string, int> count;
    for (int z = far; z < far + depth; z++)
        for (int x = left; x < left + width; x++) {
            place::GroundTile t = place::paint_tile(x, z, [&](const Spot& s) {
                const std::uint32_t c = floor.at(s);
                return c >> 24 ? c : opaque(c);
            });
            const auto [same, fresh] = known.try_emplace(t.levels[0].cells, static_cast<int>(g.tiles.size()));
            g.cells.push_back(same->second);
            if (!fresh) continue;
            const std::string name = floor.name(x, z);
            t.id = t.label = name + "-" + std::to_string(++count[name]);
            g.tiles.push_back(std::move(t));
        }
    return g;
}

}  // namespace art::sluice
