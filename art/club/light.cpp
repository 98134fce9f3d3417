// The ball of mirrors and the rays around it.
#include "art/club/club.h"
#include "art/core/numbers.h"

namespace art::club {
namespace {

struct Mirror {
    int band, column;
    Vec3 normal;
};

// The mirror that lies around this direction.
Mirror mirror_at(Vec3 direction) {
    constexpr int bands = 9, around = 15;  // 15: an eighth of a turn looks like a small step
    Mirror best{};
    double nearest = -2;
    for (int band = 0; band < bands; band++) {
        const double high = 180.0 * (band + 0.5) / bands - 90, ring = cosine(high);
        const int columns = std::max(5, whole(ring * around / 5) * 5);
        for (int column = 0; column < columns; column++) {
            const double way = 360.0 * column / columns;
            const Vec3 normal{ring * sine(way), sine(high), ring * cosine(way)};
            if (const double d = dot(normal, direction); d > nearest) nearest = d, best = {band, column, normal};
        }
    }
    return best;
}

}  // namespace

Stand draw_ball(int side, const View& view) {
    constexpr double radius = 0.72;
    const int r = whole(radius * view.pixels_per_metre);
    const Axes turn = yaw(45 * side);
    Stand out{Picture(2 * r + 2, 2 * r + 2), r + 1, r + 1};
    for (int y = -r; y < r; y++)
        for (int x = -r; x < r; x++) {
            const double u = (x + 0.5) / r, v = -(y + 0.5) / r, d = u * u + v * v;
            if (d > 1) continue;
            const Mirror m = mirror_at(turn.into(view.unseen({u, v, std::sqrt(1 - d)})));
            const double light = dot(view.seen(turn * m.normal), view.to_sun), spark = chance(m.band, m.column, side);
            Colour c = flat(stone, light > 0.75 ? 4 : light > 0.35 ? 3 : light > -0.1 ? 2 : 1);
            if (light > 0 && spark > 0.72) c = spark > 0.9 ? lit(cloth, 4) : lit(spark > 0.8 ? neon : sakura, 3);
            out.art.at(x + r + 1, y + r + 1) = c;
        }
    return out;
}

// Seven rays from above the middle of the dance floor: turned by an eighth they seem to move a small step.
Stand draw_beams(int side, const View& view) {
    constexpr double high = 7.5, reach = 6.5, thick = 0.55;
    const double scale = beam_density;
    Stand out{Picture(whole(2 * (reach + 1) * scale), whole((high + reach + 1) * scale)), whole((reach + 1) * scale),
              0};
    out.foot_y = out.art.height - whole((reach / 2 + 1) * scale);
    const auto place = [&](Vec3 p) { return view.seen(p) * scale; };
    for (int ray = 0; ray < 7; ray++) {
        const double way = 360.0 * ray / 7 + 45 * side;
        const Vec3 from = place({0, high, 0}), to = place({reach * sine(way), 0, reach * cosine(way)});
        for (int y = 0; y < out.art.height; y++) {
            const double t = (out.foot_y - y - 0.5 - from.y) / (to.y - from.y), x = mix(from.x, to.x, t);
            if (t < 0.12 || t > 1) continue;  // what would dazzle near the lamp stays out
            const double half = mix(0, thick, t) * scale;
            for (int i = whole(x - half); i < whole(x + half); i++)
                out.art.set(i + out.foot_x, y, veil(ray % 3 == 0 ? sakura : ray % 3 == 1 ? neon : violet, 3, 11));
        }
    }
    return out;
}

}  // namespace art::club
