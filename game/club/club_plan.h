#pragma once
// How the club is furnished, and where each thing lies on the baked pages: one page for each eighth of a circle from
// which it can be seen. Metres count from the middle of the hall.
#include <array>

#include "game/club/crowd.h"

namespace game {

struct ClubFrame {
    engine::Rect source;  // pixels of its page
    engine::Vec2 foot;    // the pixel that lies on its place, from the corner
    double density = 48;  // pixels a metre
};

struct ClubPlan {
    static constexpr std::size_t sides = 8, poses = 3, field_frames = 8;

    struct Thing {
        std::string id;
        engine::Vec3 place;
        std::array<std::vector<ClubFrame>, sides> states;
    };
    std::vector<Thing> things;
    Thing ball;  // of mirrors, over the dance floor
    ClubFrame beams;
    double ball_speed = 0, reflections_part = 0;  // radians a second; of that, how fast its light moves

    std::vector<Dancer> dancers;
    std::vector<ClubFrame> figures;                     // the poses of each dancer, then of the one at the turntables
    std::array<engine::Rect, 2 * field_frames> fields;  // of light on a wall: quiet, then loud ones
    struct {
        std::string floor, reflections, north, south, west, east, fields;
    } files;

    DanceRules dance;
    std::size_t labels = 0;     // names to be read at once
    double label_distance = 0;  // metres

    static engine::Result<ClubPlan> load(const engine::Package& package);
};

}  // namespace game
