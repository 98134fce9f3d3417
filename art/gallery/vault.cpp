// The vault over the glow, and its bridge.
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {
namespace {

constexpr double half_width = 40;  // of the bridge

void row_of_arches(Canvas& c, int step, int offset, int wide, int top, Paint wall, Paint edge) {
    for (int y = 0; y < c.height; y++)
        for (int x = 0; x < c.width; x++) {
            const double k = ((x - offset) % step + step) % step - step / 2, dy = std::max(0, top + wide / 2 - y);
            const double out = std::sqrt(k * k + dy * dy) - wide / 2;
            if (out > 0) c.set(x, y, out > 4 ? wall : edge);
        }
}

// How high the blocks of the bridge lie; the heroes hold the top.
double crown(double x) {
    const double d = (x - 108) / 108;
    return std::max(-34.0, std::floor(26 - (x < 108 ? 20 : 9) * d * d + 0.5));
}

// The front is flat art with holes: piers every 200 units, ring stones whose joints run toward the middle.
void bridge_front(Stage& s) {
    constexpr int rise = 20;
    const int top = s.base() + static_cast<int>(bridge_z + half_width) / 2 - rise;
    Canvas front(screen_width, static_cast<int>(-lake_level * s.view().cos_pitch) + rise);
    front.masonry(26, 11, 9);
    for (int y = 0; y < front.height; y++)
        for (int x = 0; x < front.width; x++) {
            const int k = (x + 192) % 200 - 100;
            const double up = (rise - y) / s.view().cos_pitch;
            const double dy = std::max(0.0, up - crown(x - k) + 112), r = std::sqrt(k * k + dy * dy);
            const double slope = dy > std::abs(k) ? k / dy : dy > 0 ? (k > 0 ? 2 : -2) - dy / k : 2 - up / 60;
            const double joint = slope * 4 + 80;
            if (up > crown(x / 24 * 24 + 12.0) - 4 || r < 78)
                front.set(x, y, clear);
            else if (r < 81)
                front.set(x, y, paint(ember, 4));  // the glow catches the edge
            else if (r < 92)
                front.set(x, y,
                          paint(stone, joint - std::floor(joint) < 0.14 ? 0
                                       : static_cast<int>(joint) % 2    ? 3
                                                                        : 2));
        }
    s.wall(front, 0, top, bridge_z + half_width + 1);
}

}  // namespace

Vec3 on_bridge(double x, double z, double above) { return {x, crown(x) + above, bridge_z + z}; }

void bridge(Stage& s) {
    for (int i = -1; i < 27; i++) {
        const double x = i * 24.0 + 12, height = crown(x);
        Thing& t = s.add({x, 0, bridge_z});
        slab(t(), {-12.2, height - 26, -half_width}, {12.2, height, half_width}, {stone, 1})
            .paint()
            .box(here, {0, height, i % 3 * 20.0 - 20}, {20, 1.5, 0.8}, 0, {stone, 0});
        slab(t(), {-12.2, height - 6, half_width - 6}, {12.2, height + 5 + i % 2, half_width + 3}, {stone, 2}, 1);
    }
    bridge_front(s);
}

void vault(Stage& s, const Arches& arches) {
    const int shore = s.base() - static_cast<int>(lake_level * s.view().cos_pitch);  // where the lake meets the vault
    Canvas far(screen_width, shore), vaults(screen_width, shore + 16), lake(screen_width, screen_height - shore);
    arches.beyond(far);
    row_of_arches(far, 106, 20 + arches.shift, 70, 26, paint(night, 2), paint(violet, 1));
    row_of_arches(vaults, 212, 104 + arches.shift, 164, 18, paint(night, 1), paint(ember, 0));
    for (int y = 0; y < lake.height; y++)
        for (int x = 0; x < lake.width; x++) {  // calm shapes with bright hearts
            const double n = noise(x * 0.012, y * 0.055, 3) * 0.8 + noise(x * 0.045, y * 0.16, 4) * 0.2;
            lake.set(x, y,
                     n > 0.69 ? paint(gold, (n > 0.76 ? 3 : 2) + arches.glow)
                              : paint(ember, (n > 0.52 ? 3 : 2) + arches.glow));
        }
    s.wall(far, 0, 0, 0, true);
    s.wall(vaults, 0, 0, 40, true);
    s.floor(lake, 0, shore, lake_level, true);
    for (int i = 0; i < 8; i++)
        s.rig.lamps.push_back({{i * 92.0, lake_level - 6, bridge_z + 70}, {0.60, 0.20, 0}, 120});
}

void quay(Stage& s, double left, double right, double y, double z, double half_depth) {
    constexpr int block = 26;
    const int blocks = static_cast<int>((right - left) / block);
    for (int i = 0; i < blocks; i++) {
        Thing& t = s.add({left + (i + 0.5) * block, 0, z});
        slab(t(), {-13.2, y - 20, -half_depth}, {13.2, y, half_depth}, {stone, 1})
            .paint()
            .box(here, {0, y, i % 3 * half_depth * 0.6 - half_depth * 0.6}, {20, 1.5, 0.8}, 0, {stone, 0});
        slab(t(), {-13.2, y - 6, half_depth - 4}, {13.2, y + 4 + i % 2, half_depth + 3}, {stone, 2}, 1);
    }
    const double edge = z + half_depth + 4;
    Canvas front(blocks * block, static_cast<int>((y - lake_level) * s.view().cos_pitch));
    front.masonry(26, 11, 5);
    s.wall(front, static_cast<int>(left), whole(s.screen({0, y, edge}).y), edge);
}

void embers(Stage& s) {
    s.specks(200, {0, lake_level, 0}, {640, 190, 420}, [&](int i, Vec3 p, int x, int y) {  // few rise far
        if (p.y - lake_level > 300 * chance(i, 4)) return;
        const Light c = shown_as(i % 3 ? paint(ember, 2 + i % 3) : paint(gold, 3));
        s.over(x, y, c);
        if (i % 3) return;
        s.over(x, y - 1, c);
        for (auto [dx, dy] : {std::pair{-1, 0}, {1, 0}, {0, 1}}) s.over(x + dx, y + dy, c, 0.35);
    });
}

}  // namespace art::gallery
