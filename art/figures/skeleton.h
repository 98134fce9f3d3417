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

// Where hands and feet are; elbows and knees follow. Lengths in pixels, angles in degrees.
struct Pose {
    Vec3 root;                                  // pelvis, from where it is when standing
    double lean = 0, twist = 0;                 // chest forward, chest to the left
    double nod = -12, look = 0;                 // head forward, head to the left
    std::array<Vec3, 2> foot{};                 // from the standing place
    std::array<double, 2> toe{};                // + points it down
    std::array<Vec3, 2> hand{{{-5.8, -14, 2}, {5.8, -14, 2}}};  // from the shoulder, in the axes of the chest
    Vec3 blade{-0.5, -0.75, 0.6};               // where the weapon points, in the axes of the chest
    Vec3 sway;                                  // what wind and speed do to loose ends
    Vec3 arc;                                   // the trail of a blow: its axis, and the degrees behind the blade
    double sweep = 0;
    double flap = 0;                            // wings, + up
    Mood mood = calm_face;

    friend bool operator==(const Pose&, const Pose&) = default;
};

struct Skeleton {
    Build build;
    Frame pelvis, chest, head, grip;  // grip: y leads along the weapon
    std::array<Frame, 2> foot, palm;
    Vec3 neck;
    std::array<Vec3, 2> shoulder, elbow, hand, hip, knee, ankle;
    Frame ground;  // where it stands, turned to the facing
    Pose pose;

    // facing: degrees from the viewer toward the right edge of the picture.
    Skeleton(const Build& build, const Pose& pose, double facing, const View& view);
};

}  // namespace art
