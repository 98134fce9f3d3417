#include "art/place/foliage.h"

#include <array>

namespace art::place {
namespace {

constexpr double spacing = 4.2;  // pixels between leaves

struct Leaf {
    double x = 0, y = 0, radius = 0;
    Pixel pixel;
};

Vec3 divided(Vec3 a, Vec3 b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }

int leaf_tone(double light) { return light < 0.26 ? 1 : light < 0.50 ? 2 : light < 0.76 ? 3 : 4; }

// Gaps between leaves that are narrower than a leaf look like dirt.
void close_gaps(Sprite& s) {
    for (int pass = 0; pass < 2; pass++) {
        const Sprite in = s;
        for (int y = 0; y < s.height; y++)
            for (int x = 0; x < s.width; x++) {
                int leaves = 0;
                Pixel last;
                for (const Pixel q : {in.get(x - 1, y), in.get(x, y - 1), in.get(x + 1, y), in.get(x, y + 1)})
                    if (q.solid() && q.part == leaves_part) leaves++, last = q;
                if (leaves >= 3 && in.at(x, y).part != leaves_part) s.at(x, y) = last;
            }
    }
}

}  // namespace

double Clump::far_side(Vec3 from, Vec3 way) const {
    const Vec3 o = divided(from - at, size), d = divided(way, size);
    const double a = dot(d, d), b = dot(o, d), root = b * b - a * (dot(o, o) - 1);
    return root < 0 ? -1e9 : (std::sqrt(root) - b) / a;
}

void Foliage::puff(Ramp ramp, Vec3 at, Vec3 size) {
    const int seed = static_cast<int>(clumps.size());
    clumps.push_back({ramp, at, size});
    for (int i = 0; i < 5; i++) {
        const double turn = i * 72 + 50 * chance(seed, i, 2);
        const Vec3 rim{cosine(turn) * size.x * 0.85, (sine(turn) * 0.75 - 0.12) * size.y,
                       0.35 * size.z * chance(seed, i, 3)};
        clumps.push_back({ramp, at + rim, size * (0.30 + 0.22 * chance(seed, i, 1))});
    }
}

bool Foliage::shades(Vec3 p, Vec3 to_sun, double at_least) const {
    return std::any_of(clumps.begin(), clumps.end(), [&](const Clump& c) { return c.far_side(p, to_sun) > at_least; });
}

void render_leaves(Sprite& out, const Foliage& foliage, const View& view) {
    if (foliage.clumps.empty()) return;
    const Vec3 to_sun = view.unseen(view.to_sun), near = view.unseen({0, 0, 1});
    Vec3 low{1e9, 1e9, 1e9}, high = low * -1;
    for (const Clump& c : foliage.clumps) {
        const Vec3 a = c.at - c.size, b = c.at + c.size;
        low = {std::min(low.x, a.x), std::min(low.y, a.y), std::min(low.z, a.z)};
        high = {std::max(high.x, b.x), std::max(high.y, b.y), std::max(high.z, b.z)};
    }
    Grid<Leaf> leaves(static_cast<int>(out.width / spacing) + 2, static_cast<int>(out.height / spacing) + 2);
    for (int j = 0; j < leaves.height; j++)
        for (int i = 0; i < leaves.width; i++) {
            Leaf& l = leaves.at(i, j);
            l = {(i + 0.15 + 0.7 * chance(i, j, 1)) * spacing,
                 (j + 0.15 + 0.7 * chance(i, j, 2)) * spacing,
                 spacing * (0.72 + 0.25 * chance(i, j, 3)),
                 {}};
            const Vec3 from = view.unseen({l.x - out.foot_x, out.foot_y - l.y, 0});
            double depth = -1e9;
            for (const Clump& c : foliage.clumps) {
                const double here = c.far_side(from, near);
                if (here <= depth) continue;
                depth = here;
                const Vec3 p = from + near * depth, n = unit(divided(divided(p - c.at, c.size), c.size));
                const Vec3 in_crown = divided(p - (low + high) * 0.5, (high - low) * 0.5);
                double light =
                    0.40 + 0.34 * dot(n, to_sun) + 0.22 * dot(in_crown, to_sun) + 0.14 * (chance(i, j, 4) - 0.5);
                if (foliage.shades(p + n * 2.4, to_sun, 4.8)) light -= 0.20;
                l.pixel = {paint(c.ramp, leaf_tone(light)), leaves_part, static_cast<std::int16_t>(depth * 16)};
            }
        }
    for (int y = 0; y < out.height; y++)
        for (int x = 0; x < out.width; x++)
            for (int j = static_cast<int>(y / spacing) - 2; j <= y / spacing + 2; j++)
                for (int i = static_cast<int>(x / spacing) - 2; i <= x / spacing + 2; i++) {
                    const Leaf l = leaves.get(i, j);
                    const double dx = x + 0.5 - l.x, dy = y + 0.5 - l.y;
                    const bool covers = l.pixel.solid() && dx * dx + dy * dy < l.radius * l.radius;
                    if (covers && l.pixel.depth > out.at(x, y).depth) out.at(x, y) = l.pixel;
                }
    close_gaps(out);
}

Sprite inked_plant(const Sprite& in) {
    constexpr int step = 107;  // leaves overlap by some centimetres everywhere; a line needs 14 of them
    Sprite out = in;
    for (int y = 0; y < in.height; y++)
        for (int x = 0; x < in.width; x++) {
            const Pixel p = in.at(x, y);
            const std::array<Pixel, 4> around{in.get(x + 1, y), in.get(x, y + 1), in.get(x - 1, y), in.get(x, y - 1)};
            int over = -1;
            for (int i = 0; i < 4; i++) {
                const bool line = around[i].solid() && (!p.solid() || around[i].depth - p.depth > step);
                if (line && (over < 0 || around[i].depth > around[over].depth)) over = i;
            }
            if (over < 0) continue;
            const Pixel nearer = around[over];
            if (p.part == leaves_part && nearer.part == leaves_part)
                out.at(x, y).paint = paint(ramp_of(p.paint), std::max(1, tone_of(p.paint) - 1));
            else
                out.at(x, y) = {
                    paint(ramp_of(nearer.paint), std::clamp(tone_of(nearer.paint) - 2, 0, over < 2 ? 1 : 0)),
                    nearer.part, nearer.depth};
        }
    return out;
}

}  // namespace art::place
