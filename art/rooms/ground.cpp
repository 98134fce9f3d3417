/*
 * Paints the ground below one area into a picture: first the tiles, then the foot of solid walls,
 * then the shade under furniture. The order matters, as each colour is laid over what is already
 * there. Everything goes through `cover`, which clips a rectangle to the picture, so a plan can be
 * painted whole for each part of a floor. Positions are texels of the room until `cover` subtracts
 * the picture's corner.
 */
#include "art/rooms/ground.h"

namespace art::rooms {
namespace {

constexpr Colour shade = veil(night, 1, 34), wall_shade = veil(night, 1, 20);

class Ground {
public:
    explicit Ground(const Area& area)
        : out(texels(area.width), texels(area.depth)), left_(texels(area.x)), far_(texels(area.z)) {}

    Picture out;

    void pave(const Plan::Paving& paving) {
        Board board(paving.tile->width, paving.tile->depth);
        paving.tile->paint(board);
        // The pattern starts at the paving's corner and not the picture's, so it runs on unbroken
        // from one part of the ground to the next. `cover` starts no earlier than that corner, so
        // the remainders are not negative.
        const int x0 = texels(paving.area.x), z0 = texels(paving.area.z);
        cover(paving.area,
              [&](int x, int z) { return board.art.at((x - x0) % board.art.width, (z - z0) % board.art.height); });
    }
    // Under a body, a little wider than it is.
    void darken_under(const Plan::Put& put) {
        constexpr double rim = 0.12;
        const Vec3 size = put.size();
        const double half_x = size.x / 2 + rim, half_z = size.z / 2 + rim;
        cover({put.at.x - half_x, put.at.z - half_z, 2 * half_x, 2 * half_z}, [&](int x, int z) {
            // Measured from the middle of the texel; 0 is the middle of the body and 1 its widened
            // edge.
            const double u = std::fabs((x + 0.5) / Board::texels - put.at.x) / half_x,
                         v = std::fabs((z + 0.5) / Board::texels - put.at.z) / half_z;
            // Cubes give a square with round corners: u = v = 0.75 sums to 0.84 and is shaded,
            // where a circle, with 1.125, would leave it out.
            return u * u * u + v * v * v < 1 ? shade : Colour{0};
        });
    }
    // Each panel darkens its foot, and stands on a sill.
    void found(const Plan::Wall& wall) {
        for (std::size_t i = 0; i < wall.panels.size(); i++) {
            if (!wall.panels[i]) continue;
            const Vec3 left = wall.left + ways[wall.turn] * (panel_width * static_cast<double>(i));
            strip(left, wall.turn, 0, -0.25, wall_shade);
            // A thin panel has only the shade on its inner side, where distances are negative.
            if (wall.panels[i]->thin) continue;
            strip(left, wall.turn, 0, 0.3, flat(night, 4));
            // The neon line lies within the dark strip before it and has to be painted after it.
            strip(left, wall.turn, 0.125, 0.25, lit(neon, 2));
            strip(left, wall.turn, 0.3, sill, flat(night, 1));
        }
    }

private:
    static int texels(double metres) { return whole(metres * Board::texels); }

    template <class Paint>
    void cover(const Area& area, Paint&& paint) {
        const int x0 = std::max(left_, texels(area.x)), z0 = std::max(far_, texels(area.z)),
                  x1 = std::min(left_ + out.width, texels(area.x + area.width)),
                  z1 = std::min(far_ + out.height, texels(area.z + area.depth));
        // The end is left out, so areas that touch don't paint a texel twice; one wholly outside
        // the picture runs no loop.
        for (int z = z0; z < z1; z++)
            for (int x = x0; x < x1; x++) {
                Colour& texel = out.at(x - left_, z - far_);
                texel = laid(texel, paint(x, z));
            }
    }

    // Along a panel, so far to so far outside of it.
    void strip(Vec3 left, int turn, double from, double to, Colour colour) {
        // `a` and `b` are opposite corners. Depending on the turn either can be the smaller, hence
        // the minimum and the absolute differences.
        const Vec3 away = ways[(turn + 1) % 4], a = left + away * from, b = left + ways[turn] * panel_width + away * to;
        cover({std::min(a.x, b.x), std::min(a.z, b.z), std::fabs(a.x - b.x), std::fabs(a.z - b.z)},
              [colour](int, int) { return colour; });
    }

    int left_, far_;  // of the picture, in texels from the middle of the room
};

}  // namespace

Picture paint_ground(const Plan& plan, const Area& area) {
    Ground ground(area);
    for (const Plan::Paving& paving : plan.paving)
        if (!paving.tile->paint_by_night) ground.pave(paving);
    for (const Plan::Wall& wall : plan.walls)
        if (wall.solid) ground.found(wall);
    // Only what stands on the floor itself and has a width casts a shade.
    for (const Plan::Put& put : plan.furniture)
        if (put.at.y == 0 && put.size().x > 0) ground.darken_under(put);
    return ground.out;
}

}  // namespace art::rooms
