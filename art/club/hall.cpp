// Floor, walls and light of the hall. Colour belongs to light; walls are nearly black.
#include "art/club/club.h"
#include "art/core/numbers.h"

namespace art::club {

// x and y in metres from the lower left corner, which is the near end of the room.
Board paint_floor() {
    Board b(hall_width, hall_depth, flat(night, 1), 16);
    b.each([](double u, double v, Colour) -> Colour {
        const double x = u - hall_width / 2, z = hall_depth / 2 - v;  // the room's own places
        const double texel = 1.0 / 16;
        if (z < -22) {  // stage: boards, and a line of light along its edges
            if (std::fabs(x) > 15) return flat(night, 0);
            if (std::fabs(x) > 14.6 || z > -22.4) return lit(sakura, 3);
            return std::fmod(u, 1.0) < texel ? flat(violet, 0) : flat(violet, static_cast<int>(u) % 2 ? 1 : 1);
        }
        if (z < -18) {  // ramp
            if (std::fabs(x) > 15) return flat(night, 0);
            const int step = static_cast<int>((z + 22) / 0.5);
            return std::fabs(x) > 14.6 ? lit(sakura, 2) : step % 2 ? lit(violet, 1) : flat(violet, 0);
        }
        if (std::fabs(x) < 12 && z < 11) {  // tiles that glow in rings around the middle
            const int i = static_cast<int>(std::floor(x)), j = static_cast<int>(std::floor(z + 4));
            const double p = x - i, q = z + 4 - j, heart = std::max(std::fabs(p - 0.5), std::fabs(q - 0.5));
            if (p < texel || q < texel) return flat(night, 0);
            const int ring = (std::max(std::abs(2 * i + 1), std::abs(2 * j + 1)) / 2) % 8;
            if (chance(i, j, 77) > 0.955) return lit(ring % 2 ? sakura : neon, heart < 0.3 ? 3 : 2);
            constexpr Ramp ramps[8] = {sakura, sakura, violet, violet, neon, neon, violet, violet};
            if ((i + j) % 2) return lit(night, heart < 0.3 ? 2 : 1);
            return lit(ramps[ring], heart < 0.3 ? 1 : 0);
        }
        if (std::fabs(x) < 12.4 && z < 11.4) return lit(neon, 2);
        if (const double way = std::fabs(x - 3.25); way < 1.5 && z > 0) {  // from the door to the dance
            if (way > 1.3) return std::fmod(v, 1.5) < 0.5 ? lit(sakura, 3) : flat(sakura, 0);
            return flat(sakura, way < 1.05 ? 0 : 1);
        }
        return (static_cast<int>(u / 2) + static_cast<int>(v / 2)) % 2 ? flat(night, 1) : 0xff121a30;
    });
    return b;
}

Board paint_wall(End end) {
    Board b(hall_width, hall_height, flat(night, 0), 12);
    b.each([=](double u, double v, Colour) -> Colour {
        const double bay = std::fmod(u, 6.5), x = u - hall_width / 2;
        if (end == End::stage && std::fabs(x) < 13 && v > 5.9 && v < 14.8) {  // the frame that the chart hangs in
            if (std::fabs(x) > 12.6 || v < 6.3 || v > 14.4) return lit(neon, std::fabs(x) > 12.8 || v < 6.1 ? 1 : 3);
            return flat(night, 0);
        }
        if (const double door = std::fabs(x + 3.25); end == End::door && door < 1.9 && v < 3.4) {
            if (door > 1.6 || v > 3.1) return lit(sakura, 3);
            return door < 0.1 || v > 2.9 ? flat(night, 0) : flat(violet, v < 0.4 ? 0 : 1);
        }
        if (bay < 0.9) return bay < 0.25 ? flat(night, 3) : flat(night, 2);  // pillars
        if (v < 1.0) return v > 0.8 ? lit(sakura, 2) : flat(night, 1);
        if (std::fmod(v, 3.0) < 0.17) return flat(night, 2);
        return flat(night, v < 12 ? 1 : 0);
    });
    return b;
}

Picture paint_reflections() {
    Board spots(reflections_side, reflections_side, 0, 24);
    spots.each([](double u, double v, Colour) {
        const double p = u - reflections_side / 2, q = v - reflections_side / 2, d = std::sqrt(p * p + q * q);
        const int ring = static_cast<int>(d / 2.6), count = 5 + ring * 4;
        if (d > reflections_side / 2 - 0.4) return Colour{0};
        for (int k = 0; k < count; k++) {
            const double a = 360.0 * k / count + ring * 17, out = ring * 2.6 + 1.3, s = p - out * cosine(a),
                         t = q - out * sine(a);
            if (s * s + t * t < 0.07) return veil(k % 3 == 0 ? sakura : k % 3 == 1 ? neon : violet, 3, 62);
        }
        return Colour{0};
    });
    return spots.art;
}

Picture paint_field(int frame, bool loud) {
    Picture out(256, 256);
    for (int y = 0; y < 256; y++)
        for (int x = 0; x < 256; x++) {
            const int column = x / 8, row = (255 - y) / 6;
            if (x % 8 > 5 || (255 - y) % 6 > 3) continue;
            // Two waves of lamps that climb the wall; loud music fills them.
            const double wave =
                9 + 6 * sine(column * 22.5 + frame * 45) + 4 * sine(column * 45 - frame * 90) + (loud ? 7 : 0);
            const double crest = row - wave;
            if (crest > 0.5 || row < 2) continue;
            const Ramp ramp = (column / 4 + frame) % 3 == 0 ? sakura : (column / 4 + frame) % 3 == 1 ? neon : violet;
            if (crest > -1)
                out.at(x, y) = lit(ramp, 3);
            else if (crest > -4)
                out.at(x, y) = lit(ramp, 2);
            else if ((column + row) % 2 == 0 || loud)
                out.at(x, y) = lit(ramp, crest > -9 ? 1 : 0);
        }
    return out;
}

}  // namespace art::club
