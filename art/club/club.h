#pragma once
// The club: a hall of 52 × 72 m with a dance floor, a stage, walls of light and a crowd of robots, and its building in
// the meadow. Metres; x runs across with 0 in the middle, z from the stage at the far end toward the door.
#include "art/core/atlas.h"
#include "art/core/bakery.h"
#include "art/interface/board.h"
#include "art/place/models.h"
#include "art/place/stands.h"

namespace art::club {

using place::Stand;

inline constexpr double hall_width = 52, hall_depth = 72, hall_height = 24;
inline constexpr double server_x = -650, server_z = -400;  // of its middle
inline constexpr double stage_height = 1.2, stage_half = 15, stage_edge = -22, ramp_end = -18, dj_z = -31;
inline constexpr double door_x = 3.25;
// All walls share their lamps. At this share of a wall's length they leave room for the door, or for a sign.
inline constexpr double lampless = (hall_width / 2 - door_x) / hall_width;

// Where one sits along the way in: middles of the carpets.
struct Seat {
    double x, z;
};
inline constexpr Seat seats[] = {{-1.8, 16}, {8.3, 16}, {-1.8, 22}, {8.3, 22}, {-1.8, 28}, {8.3, 28}};
inline constexpr int sides = 8;  // from which everything that turns is baked

// ---- the hall

Board paint_floor();  // its upper edge lies at the far end
enum class End { stage, door, plain };
Board paint_wall(End end);
Picture paint_reflections();  // what the ball throws on the floor around the middle; it turns
inline constexpr double reflections_side = 40;

// Lamps that climb a wall; eight frames that follow one another.
inline constexpr int field_frames = 8, field_side = 256;
Picture paint_field(int frame, bool loud);

// ---- things

Picture in_the_dark(Picture picture);  // as the hall's violet light shows it; what shines stays as it is

struct Prop {
    std::string id;
    void (*build)(place::Model&, int state);
    int states;
    Vec3 at;
    int turn = 0;  // quarters that its front looks past the door, toward the east
};
const std::vector<Prop>& props();
Stand draw(const Prop& prop, int state, int side, const View& view);

inline constexpr Vec3 ball_at{0, 5.2, -14};
Stand draw_ball(int side, const View& view);   // the ball of mirrors
Stand draw_beams(int side, const View& view);  // rays around the middle of the hall
inline constexpr int beam_density = 24;        // pixels a metre

// ---- the chart on the wall above the stage

struct Stamps {
    Picture page;
    std::map<char, Cell> glyphs;
    std::map<std::string, Cell> pieces;  // "green/wick" and so on
};
inline constexpr int glyph_advance = 12;
Picture paint_chart_ground();
Stamps paint_stamps();

// ---- the building

enum class Face { front, west, back, east };
inline constexpr double front_width = 14, side_width = 12, roof_height = 6.4;
inline constexpr Vec3 building_at{-11, 0, 20};  // in the starting area; its front looks toward the tower
Board paint_outside(Face face);
void paint_emblem(Board& board, double x, double y, double size = 1);  // a robot cat with headphones
inline constexpr double forecourt_depth = 3.6;                         // before the front
Board paint_forecourt();
inline constexpr double night_light_rim = 2;  // by which it is wider than the front, on both sides
Board paint_night_light();                    // what falls on the ground there
Picture paint_roof();

void draw_sheet(Tray& tray);

}  // namespace art::club
