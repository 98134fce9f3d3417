#pragma once
// The one skeleton that every figure and everything it wears is hung on. One unit is one pixel, 48 to the metre.
// Pairs hold the right side first: seen from the front, that is screen left.
#include <array>

#include "art/core/view.h"

namespace art {

inline constexpr double side[2] = {-1, 1};

struct Build {
    double leg = 20, waist = 5.5, chest = 11.5, shoulder = 8.8, hip = 4.8, head = 12.5, arm = 8.2;
};

enum Mood { calm_face, blink, effort, hurt };
enum class Trail : std::uint8_t { weapon, right_hand, left_hand, right_foot };  // what leaves it

// Where hands and feet are; elbows and knees follow. Lengths in pixels, angles in degrees.
struct Pose {
    Vec3 root;                                                  // pelvis, from where it is when standing
    double spin = 0, tumble = 0;                                // all of it: to the left, and forward about the hips
    double lean = 0, twist = 0, tilt = 0;                       // chest forward, turned to the left, bent to the left
    double nod = -12, look = 0, tip = 0;                        // the same for the head
    std::array<Vec3, 2> foot{};                                 // from the standing place
    std::array<double, 2> toe{};                                // + points it down
    std::array<Vec3, 2> hand{{{-5.8, -14, 2}, {5.8, -14, 2}}};  // from the shoulder, in the axes of the chest
    Vec3 blade{-0.5, -0.75, 0.6};                               // where the weapon points, in the axes of the chest
    Vec3 second{0.5, -0.75, 0.6};                               // and a second one in the left hand
    Vec3 sway;                                                  // what wind and speed do to loose ends
    Vec3 arc;  // the trail of a blow: its axis, and the degrees behind the blade
    double sweep = 0;
    Trail trail = Trail::weapon;
    double stretch = 1;  // of arms and legs, for the one frame of a blow
    double flap = 0;     // wings, + up
    double wheel = 0;    // of a cycle, how far it has turned
    Mood mood = calm_face;
    bool both = false;   // the left hand is on the hilt too
    bool flask = false;  // there is a flask in the left hand

    friend bool operator==(const Pose&, const Pose&) = default;
};

inline constexpr double thrust = 20;  // a shorter sweep is a thrust: light runs out along the weapon

struct Skeleton {
    Build build;
    Frame pelvis, chest, head;
    Frame grip, second_grip;  // y leads along the weapon
    std::array<Frame, 2> foot, palm;
    Vec3 neck;
    std::array<Vec3, 2> shoulder, elbow, hand, hip, knee, ankle;
    Frame ground;  // where it stands, turned to the facing
    Pose pose;

    // facing: degrees from the viewer toward the right edge of the picture.
    Skeleton(const Build& build, const Pose& pose, double facing, const View& view);
};

}  // namespace art
