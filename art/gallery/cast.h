#pragma once
// Who plays in the gallery: six heroes, slimes, and a robot that takes any job.
#include "art/figures/skeleton.h"
#include "art/gallery/stage.h"

namespace art::gallery {

enum class Mood { calm, hurt, joy, asleep, shock, fierce };

// ---------------------------------------------------------------- heroes
enum Layer { body, clothes, armour, hair, weapon, back, layer_count };

// A person put together layer by layer, before the light falls on it.
struct Hero {
    const Skeleton& bones;
    const View& view;
    std::vector<Sculpt> layers = std::vector<Sculpt>(layer_count);
    Paint iris = paint(earth, 1), mouth = paint(skin, 1), cheek = paint(ember, 3);
};

enum class Who { leaf_girl, old_knight, street_kid, blade_boy, flyer, angel };
struct Acting {
    Mood mood = Mood::calm;
    bool armed = false;
    std::function<void(Hero&)> extra;  // something special in the hands
};
Thing& person(Stage& stage, Who who, const Pose& pose, double facing, Vec3 at, const Acting& acting = {});
Pose seated(Vec3 right_hand = {-5, -9, 9}, Vec3 left_hand = {5, -9, 9});

Pose napping();  // with the head on a desk

void dress(Hero& hero, Who who);
Build build_of(Who who);

// ---------------------------------------------------------------- slimes
enum class Squash { rest, pressed, stretched, aloft, hit };
struct SlimeLook {
    Squash squash = Squash::rest;
    double size = 1;  // above 2 it is the king
    Mood mood = Mood::calm;
    std::function<void(Sculpt&, const Frame& top)> hat;  // instead of the ornament of its colour, or of the crown
    std::uint8_t low = 1;                                // its darkest tone
};
Thing& slime(Stage& stage, Ramp ramp, double facing, Vec3 at, const SlimeLook& look = {});

void kings_crown(Sculpt& sculpt, const Frame& top);
inline void bare(Sculpt&, const Frame&) {}  // a hat for a slime that wears nothing on its head

// ---------------------------------------------------------------- the robot
enum class Job { teacher, seller, sweeper };  // with a pointer and a square cap, with balloons to come, with a broom
Thing& robot(Stage& stage, Job job, double facing, Vec3 at, double arm);

// Draws a face of whole pixels onto the part that has number 0.
struct Face {
    Paint eye = paint(night, 1), iris, mouth, cheek;
};
void stamp_mood(Sprite& sprite, const Frame& head, double radius, const Face& face, Mood mood, const View& view);

}  // namespace art::gallery
