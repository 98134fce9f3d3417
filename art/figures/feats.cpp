// What happens rarely: the burst that begins the second form, falling, getting up, dodging, the heavy blow.
#include "art/figures/keys.h"

namespace art {

std::vector<Clip> feats(Hold hold) {
    const Vec3 up{0.1, 1, 0.1}, back{-0.4, 0.1, -1};
    const Vec3 side_blade = hold == Hold::gun ? Vec3{-0.4, 0.5, 0.8} : Vec3{-0.6, -0.3, 0.5};
    const Key gather{{0, -9, 0}, 26, 0, {4, -7, 11}, {-4, -7, 11}, up, {-3, 0, 0}, {3, 0, 0}, {0, 6, 0}};
    const Key lift{{0, -4, 0}, 8, 0, {2, -1, 13}, {-2, -1, 13}, up, {-3, 0, 0}, {3, 0, 0}, {0, 9, -2}};
    const Key burst{{0, 3, 0}, -16, 0, {-10, 9, 2}, {10, 9, 2}, {-0.5, 1, 0.1}, {-3, 1, 0}, {3, 1, 0}, {0, 14, -4}};
    const Key settle{{0, -2, 0}, 2, -8, {-7, -9, 5}, {7, -11, 3}, {-0.3, -0.5, 0.8}, {-2, 0, -2}, {2, 0, 3}, {0, 5, -2}};

    const Key hit{{0, -3, -4}, -20, 10, {-9, -3, 5}, {9, -3, 6}, side_blade, {-2, 0, 2}, {2, 2, 7}, {0, 3, 6}};
    const Key sink{{0, -13, -5}, 4, 6, {-9, -8, 0}, {9, -8, 0}, side_blade, {-2, 0, 6}, {3, 0, 8}, {0, 9, 0}};
    const Key sit{{0, -20, -6}, 14, 0, {-7, -13, 2}, {7, -13, 2}, {-0.9, -0.1, 0.4}, {-3, -1, 12}, {3, -1, 13}, {0, 2, -1}};
    const Key kneel{{0, -12, 0}, 30, 0, {-5, -12, 8}, {5, -10, 8}, side_blade, {-2, 0, -7}, {2, 0, 5}, {0, 3, -2}};

    const Key dive{{0, -10, 4}, 44, 0, {-6, -6, 10}, {6, -6, 11}, back, {-1, 0, -10}, {1, 2, 3}, {0, 6, -9}};
    const Key tuck{{0, -16, 2}, 58, 0, {-5, -9, 9}, {5, -9, 9}, back, {-2, 1, -2}, {2, 1, 4}, {0, 10, -6}};
    const Key rise{{0, -9, 2}, 30, 0, {-6, -11, 4}, {6, -9, 7}, back, {-2, 0, -7}, {2, 0, 6}, {0, 4, -6}};

    const Clip heavy = hold == Hold::blade  ? sword_fight()[4]
                       : hold == Hold::gun ? gun_fight()[5]
                                           : fist_fight()[5];
    Pose dazed = posed(sit, hurt), dazed_low = dazed;
    dazed.nod = dazed_low.nod = 4;
    return {{"bankai", "bankai", false, 0.9,
             {{0, posed(gather)}, {0.25, posed(lift)}, {0.4, posed(burst, effort)}, {0.72, posed(settle)}}},
            {"fall", "combat_fall", false, 0.7, {{0, posed(hit, hurt)}, {0.18, posed(sink, hurt)}, {0.36, dazed}}},
            {"getup", "combat_getup", false, 0.5, {{0, dazed}, {0.16, posed(kneel)}, {0.34, posed(settle)}}},
            {"roll", "combat_roll", false, 0.45, {{0, posed(dive)}, {0.1, posed(tuck)}, {0.3, posed(rise)}}},
            {"heavy", "combat_heavy", false, 0.6, {{0, heavy.frames[0].pose}, {0.2, heavy.frames[1].pose}, {0.34, heavy.frames[2].pose}}}};
}

}  // namespace art
