#include "art/place/ground.h"

#include <map>

#include "art/core/numbers.h"
#include "art/place/marks.h"

namespace art::place {
namespace {

std::uint32_t solid(Ramp ramp, int tone) { return opaque(hex_of(paint(ramp, tone))); }
std::uint32_t grass() { return marked(hex_of(paint(meadow, 2)), Mark::meadow); }

// ---- the square: pale slabs, so that figures stand out, inside a kerb with cut corners

constexpr double west = 8, east = 16, north = 3.9, south = 9.9;

// Metres to the nearest edge of the square, positive inside.
double inside_square(double x, double z) {
    const double dx = std::min(x - west, east - x), dz = std::min(z - north, south - z);
    return std::min({dx, dz, (dx + dz - 0.9) * 0.7071});
}

std::uint32_t slabs(const Spot& s) {
    const double row = std::floor(s.z * 2), along = s.x + (static_cast<int>(row) & 1 ? 0.5 : 0), joint = s.texel * 2;
    const bool seam = s.z * 2 - row < joint * 2 || along - std::floor(along) < joint;
    const double worn = chance(static_cast<int>(std::floor(along)), static_cast<int>(row), 40);
    if (seam) return solid(stone, 3);
    return worn > 0.93 ? solid(cloth, 2) : solid(stone, 4);
}

// Five notched petals in a ring of light. Metres from its middle.
std::uint32_t flower(double x, double z, std::uint32_t below) {
    const double r = std::sqrt(x * x + z * z);
    if (r > 2.14) return below;
    if (r > 2.05 || (r > 1.78 && r < 1.85)) return solid(stone, 2);
    if (r > 1.87 && r < 1.99) return marked(hex_of(paint(neon, 2)), Mark::glow);
    for (int k = 0; k < 5; k++) {
        const double c = cosine(k * 72 - 90), d = sine(k * 72 - 90);
        const double along = x * c + z * d, side = std::fabs(z * c - x * d);
        const double u = (along - 0.89) / 0.69, v = side / 0.47, edge = std::sqrt(u * u + v * v);
        if (edge < 1 && along < 1.38 + side * 0.9)
            return solid(sakura, edge > 0.86 || (side < 0.034 && along < 1.0) ? 2 : along > 1.06 ? 4 : 3);
    }
    return solid(stone, r < 0.18 ? 2 : 3);
}

// ---- the path: trodden earth with stepping stones, thinning out where the meadow takes over

// Positive on the path, in metres from its edge.
double inside_path(double x, double z) {
    const double end = std::min(smooth_step(0.1, 1.6, z), smooth_step(15.9, 14.2, z));
    const double rough = 0.34 * (noise(x * 1.9, z * 1.9, 12) - 0.5) + 0.12 * (noise(x * 6, z * 6, 13) - 0.5);
    return 1.06 * end - 0.1 - std::fabs(x - path_middle(z)) + rough;
}

// 0 beside the stones; else how the texel looks: 1 lit rim, 2 face, 3 the shadow on the earth.
int stepping_stone(double x, double z) {
    for (int i = static_cast<int>(std::floor(z / 0.62)) - 1; i < z / 0.62 + 2; i++) {
        const double cz = (i + 0.5) * 0.62, cx = path_middle(cz) + (i % 2 ? 0.36 : -0.38) + 0.2 * (chance(i, 3) - 0.5);
        const double rx = 0.27 + 0.07 * chance(i, 4), rz = 0.20 + 0.04 * chance(i, 5);
        const double u = (x - cx) / rx, v = (z - cz) / rz, d = u * u + v * v;
        if (d < 1) return d > 0.62 && u + v < -0.2 ? 1 : 2;
        if (d < 1.45 && u + v > 0.2) return 3;
    }
    return 0;
}

std::uint32_t earthen(const Spot& s, bool stones) {
    const int stone_here = stones ? stepping_stone(s.x, s.z) : 0;
    if (stone_here == 1) return solid(stone, 4);
    if (stone_here == 2) return solid(stone, 3);
    if (stone_here == 3) return solid(earth, 2);
    const double grit = chance(static_cast<int>(s.x * 24), static_cast<int>(s.z * 24), 14);
    return solid(earth, grit > 0.985 && s.texel < 0.03 ? 4 : 3);
}

// ---- the slope of flowers: low banks that rise toward the far right, each with a lit crest

double rise(double x, double z) {
    return (x - 17.6) * 0.22 + (11.5 - z) * 0.13 + 0.7 * (noise(x * 0.45, z * 0.45, 21) - 0.5);
}
// 0 at its rim, 1 inside: the flowers thin out toward the meadow.
double on_slope(double x, double z) {
    const double ragged = 0.8 * (noise(x * 0.9, z * 0.9, 26) - 0.5);
    return smooth_step(17.3, 18.6, x + ragged) * smooth_step(24, 22.8, x) * smooth_step(0, 1.2, z) *
           smooth_step(12, 10.4, z + ragged);
}

struct Bloom {
    double x, z, radius;
    Ramp ramp;
};
// Drifts of one colour each: a slope reads as flowers from afar only when the colours don't mix.
Bloom bloom(int i, int j) {
    const double x = (i + 0.2 + 0.6 * chance(i, j, 22)) * 0.19, z = (j + 0.2 + 0.6 * chance(i, j, 23)) * 0.24;
    const double drift = noise(x * 0.55, z * 0.8, 24);
    const Ramp ramp = drift > 0.64 ? cloth : drift > 0.42 ? sakura : drift > 0.26 ? gold : violet;
    const bool grows = chance(i, j, 25) < on_slope(x, z) * (0.5 + 0.6 * noise(x * 1.3, z * 1.7, 27));
    return {x, z, grows ? 0.045 + 0.025 * chance(i, j, 28) : 0, ramp};
}

std::uint32_t slope(const Spot& s) {
    const int i0 = static_cast<int>(std::floor(s.x / 0.19)), j0 = static_cast<int>(std::floor(s.z / 0.24));
    std::uint32_t shade = 0;
    for (int j = j0 + 1; j >= j0 - 1; j--)
        for (int i = i0 - 1; i <= i0 + 1; i++) {
            const Bloom f = bloom(i, j);
            const double r = std::max(f.radius, s.texel * 0.8), dx = (s.x - f.x) / r, dz = (s.z - f.z) / (r * 1.5);
            if (f.radius == 0 || dx * dx + (dz - 0.9) * (dz - 0.9) > 1.6) continue;
            if (dx * dx + dz * dz < 0.12 && s.texel < 0.03) return solid(gold, f.ramp == gold ? 1 : 2);
            if (dx * dx + dz * dz < 1) return solid(f.ramp, dz > 0.35 || f.ramp == violet ? 3 : 4);
            shade = solid(meadow, 1);
        }
    if (shade) return shade;
    const double h = rise(s.x, s.z) * 1.5, bank = h - std::floor(h), inside = on_slope(s.x, s.z);
    if (inside > 0.35 && h > 0.9) {
        if (bank < 0.035) return solid(meadow, 4);
        if (bank > 0.94) return solid(meadow, 1);
        if (bank < 0.3) return solid(meadow, 3);
    }
    return grass();
}

std::uint32_t wild(const Spot& s) {
    const int gx = static_cast<int>(std::floor(s.x * 8)), gz = static_cast<int>(std::floor(s.z * 8));
    return chance(gx % 8, gz % 8, 31) > 0.86 ? solid(meadow, 1) : solid(meadow, 2);
}

std::uint32_t at(const Spot& s) {
    const double square = inside_square(s.x, s.z), path = inside_path(s.x, s.z);
    const bool gate = std::fabs(s.x - path_middle(s.z)) < 1.0;  // here the kerb lies flush
    if (square > 0.16) {
        if (square < 0.22) return solid(stone, gate ? 3 : 2);
        return flower(s.x - axis_x, s.z - flower_z, slabs(s));
    }
    if (square > 0) return gate ? solid(stone, square > 0.03 ? 4 : 2) : solid(cloth, square > 0.03 ? 3 : 1);
    if (path > 0.05) return earthen(s, true);
    if (path > 0 || square > -0.05) return solid(meadow, 1);  // grass hangs over the edge
    if (stepping_stone(s.x, s.z) && std::fabs(s.x - path_middle(s.z)) < 1 && (s.z < 1.6 || s.z > 14.2))
        return stepping_stone(s.x, s.z) == 3 ? solid(meadow, 1) : solid(stone, stepping_stone(s.x, s.z) == 1 ? 4 : 3);
    if (on_slope(s.x, s.z) > 0) return slope(s);
    return grass();
}

struct Name {
    const char *id, *label;
};
Name name_of(int x, int z) {
    const double cx = x + 0.5, cz = z + 0.5;
    if (std::fabs(cx - axis_x) < 2.6 && std::fabs(cz - flower_z) < 2.6) return {"flower-ring", "Flower ring"};
    if (inside_square(cx, cz) > -0.5) return {"square", "Square"};
    if (inside_path(cx, cz) > -0.8) return {"path", "Path"};
    return {"flowers", "Flower slope"};
}

}  // namespace

GroundTile paint_tile(int x, int z, const std::function<std::uint32_t(const Spot&)>& colour) {
    GroundTile t;
    for (int level = 0; level < 3; level++) {
        const int side = tile_texels >> level;
        Picture& p = t.levels[level] = Picture(side, side);
        for (int j = 0; j < side; j++)
            for (int i = 0; i < side; i++)
                p.at(i, j) = colour(Spot{x + (i + 0.5) / side, z + (j + 0.5) / side, 1.0 / side});
    }
    std::uint32_t sum[3] = {};
    for (const std::uint32_t c : t.levels[0].cells)
        for (int k = 0; k < 3; k++) sum[k] += c >> k * 8 & 255;
    for (int k = 0; k < 3; k++) t.average |= sum[k] / static_cast<std::uint32_t>(tile_texels * tile_texels) << k * 8;
    return t;
}

double path_middle(double z) {
    return z < 4 ? axis_x + 0.55 * sine((z - 4) * 45) : z > 10 ? axis_x + 0.7 * sine((z - 10) * 30) : axis_x;
}

bool is_paved(double x, double z) { return inside_square(x, z) > -0.1 || inside_path(x, z) > -0.1; }

Ground paint_ground() {
    Ground g;
    auto plain = [&](const char* id, const char* label, auto&& painter) {
        g.tiles.push_back(paint_tile(0, 0, painter));
        g.tiles.back().id = id;
        g.tiles.back().label = label;
    };
    plain("ground-0", "Meadow", [](const Spot&) { return grass(); });
    plain("ground-1", "Trodden earth", [](const Spot& s) { return earthen(s, false); });
    plain("ground-2", "Paving", [](const Spot& s) { return slabs(s); });
    plain("ground-3", "Wild meadow", wild);

    std::map<std::string, int> count;
    for (int z = 0; z < map_depth; z++)
        for (int x = 0; x < map_width; x++) {
            GroundTile t = paint_tile(x, z, at);
            const auto same = std::find_if(g.tiles.begin(), g.tiles.end(),
                                           [&](const GroundTile& o) { return o.levels[0] == t.levels[0]; });
            g.cells.push_back(static_cast<int>(same - g.tiles.begin()));
            if (same != g.tiles.end()) continue;
            const Name name = name_of(x, z);
            const std::string number = std::to_string(++count[name.id]);
            t.id = std::string(name.id) + "-" + number;
            t.label = std::string(name.label) + " " + number;
            g.tiles.push_back(std::move(t));
        }
    return g;
}

}  // namespace art::place
