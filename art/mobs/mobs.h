#pragma once
// Every enemy of the world in every movement and facing: slimes, their cousins of the sluice, the Foreman, the King.
// A clip is a row of poses; a pose says how the jelly is squeezed, what the face does, and what hangs in the air.
#include <string>
#include <vector>

#include "art/core/bakery.h"
#include "art/core/render.h"

namespace art::mobs {

enum class Eyes { open, shut, happy, wide, fierce, tight, dazed, crossed, none };  // none: it has melted
enum class Mouth { smile, small, grin, oh, shout, frown, tongue, full };
enum class Air { nothing, mark, stars, sweat, steam, drops, ring, health, spit };

struct Pose {
    int ms = 120;               // how long it is shown
    double wide = 1, high = 1;  // of its usual size
    double lift = 0, lean = 0;  // pixels off the ground; degrees forward
    Eyes eyes = Eyes::open;
    Mouth mouth = Mouth::smile;
    double pride = 0;        // leaves, flower, horns, flame, wrench: −1 hangs, 0 rests, 1 is raised
    Air air = Air::nothing;  // what hangs about the head
    int beat = 0;            // which moment of that
    int glow = 0;            // 0 to 2: light from inside
    double hat = 0;          // pixels that crown or helmet have left the head
    double deep = 1;         // from front to back
    int rage = 0;            // the King's: 0 friendly, 1 awake, 2 angry, 3 furious

    friend bool operator==(const Pose&, const Pose&) = default;
};
inline bool melted(const Pose& pose) { return pose.eyes == Eyes::none; }

struct Clip {
    std::string name;
    std::vector<Pose> frames;
    bool loop = false;  // begins again when it is over; others stay on their last frame
};

enum class Build { meadow, blossom, horn, ember, foreman, king };

struct Mob {
    std::string profile;
    std::string home;  // who lives together shares a page, so that nobody loads what lives elsewhere
    Build build;
    Ramp jelly, trim;  // its body, and leaf, petals, horn tips or flame
    std::vector<Clip> clips;
    std::uint8_t low = 1;  // the darkest tone of its jelly
};

const std::vector<Mob>& mobs();
const Mob& mob(const std::string& profile);
const Clip& clip(const Mob& mob, const std::string& name);

// facing: 0 to 7, front, front_right … as people have them. All pictures of one enemy have the same size and foot.
Sprite draw(const Mob& mob, const Pose& pose, int facing, const View& view);

// The crown is a picture of its own. Its middle lies so many pixels over the point the King stands on; 0: it has left
// his head and is in his own picture.
Sprite crown(const View& view);
int crown_height(const Pose& pose, double facing, const View& view);
// As the game shows him; all others are what draw() gives.
Sprite crowned(const Mob& mob, const Pose& pose, int facing, const View& view);

// Writes path.json, path.png and the depth page that belongs to it.
void write_pages(Tray& tray, const std::string& path, const std::vector<const Mob*>& mobs);
// Every clip in two facings, and the first frame of each in all eight.
void draw_sheet(Tray& tray, const Mob& mob);

// ---- shared by the drawings

// A face is turned a little toward the viewer, or one would hardly see it from the side.
inline double face_turn(double facing) { return cosine(facing) > -0.1 ? -14 * sine(facing) : 0; }
// On a flat or leaning body it sits higher.
inline double face_rise(const Pose& pose) { return std::max(0.0, 0.85 - pose.high) * 45 + std::max(0.0, pose.lean); }

Sprite draw_slime(const Mob& mob, const Pose& pose, double facing, const View& view);
Sprite draw_foreman(const Pose& pose, double facing, const View& view);
Sprite draw_king(const Pose& pose, double facing, const View& view);
// Signs around a head at `crest`, `wide` pixels about it: set pixel by pixel before the ink, or large, as solids.
void draw_air(Sprite& sprite, const Pose& pose, Vec3 crest, double wide, Ramp jelly, Ramp trim, const View& view);
void add_air(Sculpt& sculpt, const Pose& pose, Vec3 crest, double wide, Material jelly);
// What is left of a slime: a puddle, `wide` pixels about its middle.
void add_puddle(Sculpt& sculpt, const Frame& root, double wide, Material jelly);

}  // namespace art::mobs
