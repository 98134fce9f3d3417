// Floor, walls and light of the hall. Colour belongs to light; walls are nearly black.
#include "art/club/club.h"
#include "art/core/numbers.h"

namespace art::club {
namespace {

// A wall of 52 m has exactly eight bays of 6.5 m; paint_field splits its picture into eight as
// well, and the two have to agree.
constexpr double floor_texel = 1.0 / 16, bay = 6.5, pillar = 0.9;
constexpr double dance_half = 12, dance_end = 11;  // the dance floor lies before the ramp

// Tiles that glow in rings around the middle; some are lit by whoever stands there.
Colour dance_tile(double x, double z) {
    // Rounds down rather than toward zero, or the tiles on both sides of 0 would merge into one of
    // double width. The rings centre on x 0, z -4.
    const int i = static_cast<int>(std::floor(x)), j = static_cast<int>(std::floor(z + 4));
    const double p = x - i, q = z + 4 - j, heart = std::max(std::fabs(p - 0.5), std::fabs(q - 0.5));
    if (p < floor_texel || q < floor_texel) return flat(night, 0);
    // Taking 2i + 1 makes tiles 0 and -1 equally far from the middle: both give 1 / 2 = 0, while 1
    // and -2 give 3 / 2 = 1. The pattern repeats after eight rings.
    const int ring = (std::max(std::abs(2 * i + 1), std::abs(2 * j + 1)) / 2) % 8;
    if (chance(i, j, 77) > 0.955) return lit(ring % 2 ? sakura : neon, heart < 0.3 ? 3 : 2);
    constexpr Ramp ramps[8] = {sakura, sakura, violet, violet, neon, neon, violet, violet};
    // For negative tiles the remainder can be -1, which counts as true too, so the chequers go on
    // unbroken across the middle.
    if ((i + j) % 2) return lit(night, heart < 0.3 ? 2 : 1);
    return lit(ramps[ring], heart < 0.3 ? 1 : 0);
}

Colour stage_board(double x, double z) {
    if (std::fabs(x) > stage_half) return flat(night, 0);
    if (z > stage_edge) {  // the ramp
        // Strips of half a metre, eight on the 4 m of the ramp. At z -20.7 it is 1.3 / 0.5, so
        // strip 2, an even and unlit one.
        const int step = static_cast<int>((z - stage_edge) / 0.5);
        return std::fabs(x) > stage_half - 0.4 ? lit(sakura, 2) : step % 2 ? lit(violet, 1) : flat(violet, 0);
    }
    if (std::fabs(x) > stage_half - 0.4 || z > stage_edge - 0.4) return lit(sakura, 3);
    if (const double d = std::sqrt(x * x + (z - dj_z) * (z - dj_z)); d < 6.5)  // light around the turntables
        return d > 6.2 || (d > 4.4 && d < 4.6) ? lit(neon, 2) : flat(violet, d < 4.4 ? 2 : 1);
    // x is at least -stage_half here, so fmod gets no negative number and the boards keep their
    // width.
    return std::fmod(x + stage_half, 1.5) < floor_texel * 1.5 ? flat(violet, 0) : flat(violet, 1);
}

// Carpets under the sofas along the way in.
Colour lounge(double x, double z, Colour ground) {
    for (const Seat& s : seats) {
        // Both are negative inside the carpet and 0 on its edge. Their sum cuts the corners: 2.2
        // and 1.5 m from the middle give -0.1 - 0.2 = -0.3, which is over -0.6 and so off the
        // carpet.
        const double u = std::fabs(x - s.x) - 2.3, v = std::fabs(z - s.z) - 1.7, out = std::max(u, v);
        if (out > 0 || u + v > -0.6) continue;
        return out > -0.12 || u + v > -0.78 ? flat(sakura, 1) : out > -0.5 ? flat(violet, 0) : flat(violet, 1);
    }
    return ground;
}

}  // namespace

Board paint_floor() {
    Board b(hall_width, hall_depth, 0, whole(1 / floor_texel));
    b.each([](double u, double v, Colour) -> Colour {
        // v grows upward and z toward the door, hence the turned sign: v 0 is the door's wall at z
        // 36. The tests below run in order of precedence; stage and dance floor hide what would
        // lie under them.
        const double x = u - hall_width / 2, z = hall_depth / 2 - v;
        if (z < ramp_end) return stage_board(x, z);
        if (std::fabs(x) < dance_half && z < dance_end) return dance_tile(x, z);
        if (std::fabs(x) < dance_half + 0.4 && z < dance_end + 0.4) return lit(neon, 2);
        // Asks for z > 0, but the dance floor and its lit rim are tested first, so the carpet
        // shows from z 11.4 on.
        if (const double way = std::fabs(x - door_x); way < 1.5 && z > 0) {  // from the door to the dance
            if (way > 1.3) return std::fmod(v, 1.5) < 0.5 ? lit(sakura, 3) : flat(sakura, 0);
            return flat(sakura, way < 1.05 ? 0 : 1);
        }
        // What the lamps of the walls leave on the floor, and large tiles.
        const double wall = std::min(hall_width / 2 - std::fabs(x), v);
        if (wall < 0.25) return lit(sakura, 1);
        if (wall < 1.5) return flat(violet, 0);
        const bool light = (static_cast<int>(u / 2) + static_cast<int>(v / 2)) % 2;
        return lounge(x, z, light ? flat(night, 1) : 0xff121a30);
    });
    return b;
}

Board paint_wall(End end) {
    // The walls along the hall are longer, but their lamps are as many.
    const double width = end == End::plain ? hall_depth : hall_width, wide = width / hall_width;
    Board b(width, hall_height, flat(night, 0), 12);
    b.each([=](double u, double v, Colour) -> Colour {
        // Measures u as if the wall were 52 m long, finds the place within the bay, and stretches
        // it back to metres. A plain wall of 72 m so gets eight bays of 9 m. The lampless place
        // falls at 3.5 bays, midway between two pillars.
        const double at = std::fmod(u / wide, bay) * wide, gap = std::fabs(u - lampless * width);
        if (end == End::door && gap < 1.9 && v < 3.5) {
            if (gap > 1.6 || v > 3.1) return lit(sakura, 3);
            return gap < 0.1 || v > 2.9 ? flat(night, 0) : lit(violet, v < 0.4 ? 1 : gap > 1.3 ? 2 : 3);
        }
        if (at < pillar) return at < 0.25 ? flat(night, 3) : flat(night, 2);
        if (v < 1.0) return v > 0.8 ? lit(sakura, 2) : flat(night, 1);
        if (std::fmod(v, 3.0) < 0.17) return flat(night, 2);
        return flat(night, v < 12 ? 1 : 0);
    });
    const double sign = lampless * width;
    if (end == End::door)  // lamps that lead out
        b.each([=](double u, double v, Colour before) {
            // The height rises with the distance from the middle, so the stripes form a V that
            // points down at the door: three of them, 0.3 m thick and 0.6 m apart.
            const double x = std::fabs(u - sign), arrow = v - 0.55 * x - 3.9;
            return x < 1.1 && arrow > 0 && arrow < 1.5 && std::fmod(arrow, 0.6) < 0.3 ? lit(gold, 3) : before;
        });
    if (end == End::plain) paint_emblem(b, sign, 3.4, 2.1);
    return b;
}

Picture paint_reflections() {
    Board spots(reflections_side, reflections_side, 0, 24);
    spots.each([](double u, double v, Colour) {
        const double p = u - reflections_side / 2, q = v - reflections_side / 2, d = std::sqrt(p * p + q * q);
        // Spots sit midway in rings 2.6 m wide and have a radius of about 0.26 m, so none reaches
        // into the next ring and testing a point's own ring is enough. Ring 2 has 13 spots, 6.5 m
        // out.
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

// Two waves climb the wall between its pillars; loud music fills them.
Picture paint_field(int frame, bool loud) {
    constexpr int bay_side = field_side / 8, lamp_width = 7, lamp_height = 6, sign_rows = 11;
    Picture out(field_side, field_side);
    for (int y = 0; y < field_side; y++)
        for (int x = 0; x < field_side; x++) {
            // Rows count from the floor. The first five pixels of a bay of 32 stay clear for the
            // pillar; after them come four lamps, 5 wide and 7 apart.
            const int up = field_side - 1 - y, in_bay = x % bay_side - 5;
            if (in_bay < 0 || in_bay % lamp_width > 4 || up % lamp_height > 3) continue;
            const bool sign = x / bay_side == static_cast<int>(lampless * 8);
            const int column = x / bay_side * 4 + in_bay / lamp_width, row = up / lamp_height;
            // Both waves fit a whole number of times into the 32 columns and the eight frames, so
            // they join at the picture's sides and from the last frame to the first.
            const double wave =
                9 + 6 * sine(column * 22.5 + frame * 45) + 4 * sine(column * 45 - frame * 90) + (loud ? 7 : 0);
            const double crest = row - wave;
            // In the bay of the door or sign, lamps stay off below row 11, and higher ones light
            // only where the wave reaches at least 14.
            if (crest > 0.5 || row < 2 || (sign && (row < sign_rows || wave < sign_rows + 3))) continue;
            const int colour = (column / 4 + frame) % 3;
            const Ramp ramp = colour == 0 ? sakura : colour == 1 ? neon : violet;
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
