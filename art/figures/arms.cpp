// What a hand holds.
#include "art/figures/wardrobe.h"

namespace art {

void sew_tamrik(Tailor& t) {
    const Frame& grip = t.b.grip;
    const Material light{neon, 3, Finish::glow};
    t.part()
        .limb(grip({0, -4, 0}), grip({0, 3, 0}), 1.5, 1.5, {stone, 0})
        .ball(grip, {0, 4, 0}, {2.8, 1.2, 2.8}, {gold, 1});
    t.part().limb(grip({0, 5, 0}), grip({0, 31, 0}), 1.8, 1.3, light);
    t.trail(neon, 12, 31);
}

}  // namespace art
