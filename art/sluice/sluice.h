#pragma once
// Rudada Sluice: what one instance is made of. Metres: x runs across with 0 in the middle, z toward the way in.
#include "art/core/bakery.h"
#include "art/place/ground.h"
#include "art/place/models.h"

namespace art::sluice {

inline constexpr int left = -14, width = 28, far = -60, depth = 104;  // of the ground, in tiles
inline constexpr int way_half = 10;                                   // paved so far to both sides; then water
inline constexpr double wall_thick = 0.8, wall_high = 1.2;
inline constexpr std::uint32_t mist = 0x172c29;

// Where the game's rules put things; read from the policy, so that the floor follows them.
struct Plan {
    double spawn = 0, boss = 0;
    std::vector<double> gates;

    static Plan read(const engine::Json& policy);
};

// ---- floor

place::Ground paint_floor(const Plan& plan);

// ---- things

const std::vector<place::Thing>& things();  // those that stand nowhere else
const place::Thing& thing(const std::string& id);

struct Placement {
    std::string asset;
    double x, z;
};
std::vector<Placement> furniture(const Plan& plan);

// ---- walls: upright and lying pictures in space

struct Face {
    Vec3 corners[4];  // upper left first, clockwise as seen from its front
    int x, y, width, height;
};
struct Walls {
    Picture page;
    std::vector<Face> faces;
};
Walls build_walls(const Plan& plan);

// ---- the rest

Picture paint_dam(const View& view);
inline constexpr int dam_horizon = 128;  // rows of it above the horizon

// The way in, as it lies on the meadow: 48 texels a metre.
Picture paint_entrance();

struct Bar {
    std::string clip;
    double starts = 0;  // seconds in its clip
    Picture picture;
    int foot_x = 0, foot_y = 0;
};
std::vector<Bar> paint_bars();

void draw_sheet(Tray& tray);

}  // namespace art::sluice
