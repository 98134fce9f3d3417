#pragma once
// Things that stand about in more than one picture.
#include "art/gallery/stage.h"

namespace art::gallery {

inline const Material oak{earth, 1}, dark_oak{earth, 0}, linen{cloth, 2}, china{cloth, 2, Finish::satin},
    brass{gold, 1, Finish::satin}, iron{night, 1};
inline const Frame here{};  // a thing's own frame

Sculpt& slab(Sculpt& s, Vec3 from, Vec3 to, Material m, double round = 0.8);  // from one corner to the other
Sculpt& pot(Sculpt& s, Vec3 foot, double height, double r1, double r2, Material m, double round = 0.8);
void four_legs(Sculpt& s, double x, double z, double height, double radius, Material m);

void pancakes(Sculpt& s, const Frame& at, int count, double radius = 8);
void plate(Sculpt& s, Vec3 at, double radius = 10);
void mug(Sculpt& s, Vec3 at, Ramp ramp);
void jar(Sculpt& s, Vec3 at, Material m, double height = 9);
void stool(Sculpt& s);
void sleeping_cat(Thing& t, int frame = 0);  // its tail taps
void potted_plant(Stage& stage, Vec3 at, Ramp clay);
void snore(Stage& stage, int x, int y);  // z z z, over the developed picture
// A box of paper with a light in it; swims.
void paper_lantern(Stage& stage, Vec3 at, Ramp paper);

}  // namespace art::gallery
