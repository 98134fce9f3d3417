#include "art/place/sky.h"

#include <optional>

#include "art/core/numbers.h"

namespace art::place {
namespace {

std::uint32_t solid(std::uint32_t rgb) { return opaque(rgb); }

template <class F>
void disc(double cx, double cy, double radius, F colour) {
    for (int y = static_cast<int>(cy - radius); y <= cy + radius; y++)
        for (int x = static_cast<int>(std::floor(cx - radius)); x <= cx + radius; x++)
            if ((x - cx) * (x - cx) + (y - cy) * (y - cy) < radius * radius) colour(x, y);
}

// By day, by night, and on an evening that the King Slime fights.
constexpr std::uint32_t sky_colours[3][6] = {{0x79b3dd, 0x97c7e4, 0xb9dae6, 0xdce6e0, 0xf8e2d0, 0xffd2c4},
                                             {0x0d1430, 0x141d42, 0x1f2a58, 0x33346f, 0x4f4184, 0x75518f},
                                             {0x2b2a5c, 0x443671, 0x6a4580, 0x9a5787, 0xcf7286, 0xf09a83}};

// Discs in the shade first, then smaller ones in the light, all cut off at one flat base.
void cloud(Picture& out, int cx, int base, double size, int seed) {
    constexpr std::uint32_t tones[2] = {0xdfe4ee, 0xfff4ea};
    for (const int lit : {0, 1})
        for (int k = 0; k < 9; k++) {
            const double off = (chance(seed, k, 1) - 0.5) * size * 4.4;
            const double r = size * (0.25 + 0.55 * chance(seed, k, 2)) * (1 - std::fabs(off) / size / 3.4);
            disc(cx + off - lit * r * 0.18, base - lit * r * 0.16, r - lit * r * 0.2, [&](int x, int y) {
                if (y <= base && y >= 80) out.set((x + out.width) % out.width, y, solid(tones[lit]));
            });
        }
}

}  // namespace

Picture paint_sky() {
    Picture out(512, 128);
    auto block = [&](int x, int y, std::uint32_t colour) { out.fill(x * 2, y * 2, 2, 2, solid(colour)); };
    disc(15.5, 15.5, 13.2, [&](int x, int y) { block(x, y, 0xd9cdee); });
    disc(14, 14.5, 11.6, [&](int x, int y) { block(x, y, 0xfff8ee); });
    for (const auto& [x, y, r] :
         {std::array{11.0, 12.0, 2.2}, std::array{17.5, 17.0, 2.9}, std::array{12.0, 20.0, 1.6}})
        disc(x, y, r, [&](int i, int j) { block(i, j, 0xeee3ee); });
    for (int look = 0; look < 4; look++) {  // from a dim dot to a cross
        const int x = look * 8 + 3, y = 35;
        if (look == 3)
            for (const auto& [dx, dy] : {std::array{1, 0}, std::array{-1, 0}, std::array{0, 1}, std::array{0, -1}})
                block(x + dx, y + dy, 0x8fa0d8);
        block(x, y, look == 0 ? 0x8fa0d8 : look == 1 ? 0xc9d3ff : 0xfff8ee);
    }
    for (int i = 0; i < 64; i++) {  // it stands on the horizon
        const double part = smooth_step(0, 20, std::min(i, 63 - i));
        const int thick = static_cast<int>(part * (9 + 5 * noise(i * 0.15, 0, 3)));
        for (int k = 0; k < thick; k++)
            out.set(64 + i, 79 - k,
                    solid(k >= thick - 2 || (k % 4 == 1 && chance(i / 6, k, 4) > 0.4) ? 0xfff4ea : 0xdfe4ee));
    }
    for (int hour = 0; hour < 3; hour++)
        for (int i = 0; i < 6; i++) out.set(128 + i, hour, solid(sky_colours[hour][i]));
    cloud(out, 60, 124, 17, 4), cloud(out, 150, 112, 8, 6), cloud(out, 300, 126, 19, 9), cloud(out, 392, 106, 9, 12);
    cloud(out, 470, 120, 12, 15);
    return out;
}

namespace {

constexpr int horizon = 128, all_around = 2048;

// Where the city opens: straight ahead, where one sees the clouds on the horizon, and below the moon.
struct Opening {
    int column;
    double height;  // that its houses keep
};
constexpr Opening openings[] = {{0, 0}, {all_around - 137, 0.25}};

double city_height(int column) {
    double height = 1;
    for (const Opening& o : openings) {
        const int away = std::abs(column - o.column) % all_around;
        const double far = smooth_step(24, 48, std::min(away, all_around - away));
        height = std::min(height, o.height + (1 - o.height) * far);
    }
    return height;
}

// Trees that the mist has nearly taken: trunk, shade and light of the green ones and of those in blossom, by day and by
// night.
using FarTree = std::array<std::uint32_t, 3>;
constexpr FarTree far_trees[2][2] = {{{0x7d9a90, 0x86b59f, 0xa3cfa8}, {0xa08a98, 0xdc9fb8, 0xf6c2cf}},
                                     {{0x202f52, 0x263c62, 0x2f4a70}, {0x33305e, 0x463a72, 0x5d4a86}}};

void far_tree(Picture& out, int x, int foot, double size, const FarTree& tones) {
    const double crown = foot - size * 1.75;
    const auto puff = [&](double dx, double dy, double radius, std::uint32_t colour) {
        disc(x + dx * size, crown + dy * size, radius * size, [&](int u, int v) {
            if (v < foot) out.set((u + out.width) % out.width, v, solid(colour));
        });
    };
    if (size > 3) out.fill(x, whole(crown), whole(size / 4), foot - whole(crown), solid(tones[0]));
    for (const auto& [dx, dy, radius] :
         {std::array{-1.0, 0.3, 0.7}, std::array{1.0, 0.25, 0.75}, std::array{0.1, -0.2, 1.0}})
        puff(dx, dy, radius, tones[1]);
    for (const auto& [dx, dy, radius] :
         {std::array{-1.05, 0.1, 0.5}, std::array{-0.15, -0.45, 0.7}, std::array{0.8, 0.0, 0.4}})
        puff(dx, dy, radius, tones[2]);
}

class Skyline {
public:
    // By night its windows are lit. `haze` takes half of its walls.
    explicit Skyline(bool dark, std::optional<std::uint32_t> haze = {})
        : out(2048, horizon), dark_(dark), haze_(haze) {}
    Picture out;

    void draw() {
        constexpr int base[3] = {24, 16, 10}, rise[3] = {36, 26, 13};
        for (int layer = 0; layer < 3; layer++) {
            for (int x = 0, i = 0; x < out.width; i++) {
                const int w = 11 + static_cast<int>(chance(i, layer, 21) * 13);
                const double hill = smooth_step(0.25, 0.75, noise(x / 64.0, layer, 5, 32));
                const double h =
                    (base[layer] + rise[layer] * hill) * (0.6 + 0.5 * chance(i, layer, 22)) * city_height(x + w / 2);
                if (h > 5)
                    building(x, w, static_cast<int>(h), layer, static_cast<int>(chance(i, layer, 24) * 5),
                             i * 3 + layer);
                x += w + (layer ? static_cast<int>(chance(i, layer, 23) * 16) : -2);
            }
            for (int quarter = 0; quarter < 4; quarter++) {  // landmarks: one can tell by them where one looks
                const int x = quarter * 512;
                if (layer == 0)
                    spire(x + 262 - 40 * quarter, 92 - 6 * quarter, 18),
                        twins(x + 130 + 55 * quarter, 74, 13, 0, quarter);
                if (layer == 1)
                    twins(x + 60 + 60 * quarter, 62, 12, 1, quarter + 8), spire(x + 440 - 2 * quarter, 66, 14);
            }
        }
        belt();
    }

private:
    using Tones = std::array<std::uint32_t, 3>;  // shade, light, windows
    Tones tones(int layer) const {
        constexpr Tones all[2][3] = {
            {{0xb7c6e3, 0xcbd3ea, 0xdfe4f2}, {0x9fb0d9, 0xb6c3e3, 0xd5def2}, {0x8398ca, 0x9dafd8, 0xfff3c4}},
            {{0x3b3a76, 0x494686, 0xae8ae2}, {0x272d5e, 0x333970, 0xdfa13c}, {0x171e44, 0x242c5a, 0xf7d271}}};
        Tones own = all[dark_][layer];
        if (haze_) own[0] = mixed(own[0], *haze_, 0.5), own[1] = mixed(own[1], *haze_, 0.5);
        return own;
    }
    // The page closes in itself, so that the view can turn all around.
    void rect(int x, int y, int w, int h, std::uint32_t rgb) {
        for (int i = 0; i < w; i++) out.fill((x + i + out.width) % out.width, y, 1, h, solid(rgb));
    }
    void building(int x, int w, int h, int layer, int roof, int seed) {
        const auto [shade, light, window] = tones(layer);
        constexpr std::uint32_t signs[3] = {0x6be3d4, 0xeb95ae, 0x1fb0b8};
        const int top = horizon - h, lit = std::max(2, w / 4);
        rect(x, top, w, h, shade), rect(x, top, lit, h, light);
        if (roof == 0) rect(x + w / 2, top - 8, 1, 8, shade), rect(x + w / 2 - 1, top - 4, 3, 1, shade);
        if (roof == 1) rect(x + 2, top - 4, w - 5, 4, shade), rect(x + 2, top - 4, lit, 4, light);
        for (int i = 0; i < w && roof == 2; i++) rect(x + i, top - i / 3, 1, i / 3, i < lit ? light : shade);
        for (int wy = top + 3; wy < horizon - 3; wy += 3)
            for (int wx = lit + 1; wx < w - 1; wx += 2)
                if (chance(seed, wx, wy) > (dark_ ? 0.62 : 0.80)) rect(x + wx, wy, 1, 1, window);
        if (layer && chance(seed, 2) > 0.6) rect(x + w - 3, top + 4, 2, std::min(14, h / 3), signs[seed % 3]);
    }
    void spire(int x, int h, int w) {
        const auto [shade, light, window] = tones(w > 15 ? 0 : 1);
        const int top = horizon - h;
        for (int i = 0; i < h; i++) {
            const int half = 1 + i * i * w / (h * h * 2);
            rect(x - half, top + i, half * 2, 1, shade), rect(x - half, top + i, std::max(1, half / 2), 1, light);
        }
        rect(x - 9, top + h / 3, 18, 3, shade), rect(x - 9, top + h / 3, 18, 1, light);
        rect(x - 7, top + h / 3 + 3, 14, 1, 0x6be3d4), rect(x, top - 9, 1, 9, shade);
    }
    void twins(int x, int h, int w, int layer, int seed) {
        building(x, w, h, layer, 0, seed), building(x + w + 9, w, h - 12, layer, 0, seed + 1);
        rect(x + w, horizon - h * 2 / 3, 9, 3, tones(layer)[0]), rect(x + w, horizon - h * 2 / 3 + 3, 9, 1, 0xeb95ae);
    }
    void belt() {  // hides the seam between meadow and city
        for (double x = 0; x < out.width; x += 3 + 3 * chance(static_cast<int>(x), 31)) {
            const int i = static_cast<int>(x);
            FarTree tones = far_trees[dark_][noise(x / 32, 0, 33, 64) > 0.5];
            for (std::uint32_t& tone : tones)
                if (haze_) tone = mixed(tone, *haze_, 0.5);
            far_tree(out, i, horizon + 4, 2.6 + 1.6 * noise(x / 32, 0, 32, 64), tones);
        }
    }

    bool dark_;
    std::optional<std::uint32_t> haze_;
};

}  // namespace

Picture paint_evening_city() {
    Skyline s(true, 0x8a5a8e);
    s.draw();
    return s.out;
}

Picture paint_city() {
    Picture out(2048, horizon * 2);
    for (const bool dark : {false, true}) {
        Skyline s(dark);
        s.draw();
        stamp(out, s.out, 0, dark ? horizon : 0);
    }
    return out;
}

Picture paint_woods(std::uint32_t day_mist, std::uint32_t night_mist) {
    struct Row {
        int foot;      // texels below the horizon; the camera is about as high as a tree
        double open;   // the part without trees
        double faint;  // how much of their colour the mist takes
    };
    constexpr Row rows[] = {{8, 0.3, 0.55}, {15, 0.42, 0.38}, {25, 0.5, 0.2}};
    constexpr int row_height = 32;
    Picture out(2048, row_height * 2 * static_cast<int>(std::size(rows)));
    int ground = 0;
    for (const bool dark : {false, true})
        for (const Row& row : rows) {
            ground += row_height;
            const int grove = row.foot * 8;  // some ten trees wide, and so are the clearings
            for (double x = 0; x < out.width;) {
                const int i = static_cast<int>(x);
                x += row.foot * (0.5 + 0.5 * chance(i, row.foot, 41));
                if (noise(x / grove, 0, 42 + row.foot, out.width / grove) < row.open) continue;
                FarTree tones = far_trees[dark][chance(i, row.foot, 43) > 0.25];
                for (std::uint32_t& tone : tones) tone = mixed(tone, dark ? night_mist : day_mist, row.faint);
                far_tree(out, i, ground, row.foot * (0.24 + 0.14 * chance(i, row.foot, 44)), tones);
            }
        }
    return out;
}

}  // namespace art::place
