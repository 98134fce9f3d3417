// What people sit on, eat from and look at.
#include "art/rooms/things.h"

namespace art::rooms {
namespace {

// Places and half sizes are in metres from the middle of the foot. The arms end at 0.93 + 0.12 =
// 1.05 on either side, which makes the width of 2.1 listed in `furniture`.
void sofa(Model& m) {
    m.part().box({0, 0.10, 0}, {0.95, 0.06, 0.32}, dark_wood);
    // The two cushions start at 0.41 - 0.40 = 0.01 from the middle, which leaves a seam of 2 cm
    // between them.
    for (const int x : {-1, 1}) m.part().box({x * 0.41, 0.30, 0.06}, {0.40, 0.15, 0.34}, rose, 0.07);
    // The back ends at 0.62 + 0.28 = 0.90, the listed height.
    for (const int x : {-1, 1})
        m.part().box({x * 0.41, 0.62, -0.26}, {0.40, 0.28, 0.12}, {sakura, 1, Finish::satin}, 0.08);
    for (const int x : {-1, 1}) m.part().box({x * 0.93, 0.38, 0.0}, {0.12, 0.25, 0.38}, {sakura, 1}, 0.08);
    m.part().box({-0.55, 0.55, -0.02}, {0.17, 0.15, 0.07}, {gold, 1, Finish::satin}, 0.05);
}
void armchair(Model& m) {
    m.part().box({0, 0.10, 0}, {0.42, 0.06, 0.32}, dark_wood);
    m.part().box({0, 0.30, 0.06}, {0.34, 0.15, 0.34}, teal, 0.07);
    // The back starts at 0.34, below the seat's upper face at 0.45, and the two also overlap in
    // depth, so no gap shows between them.
    m.part().box({0, 0.62, -0.26}, {0.36, 0.28, 0.12}, {neon, 1}, 0.09);
    for (const int x : {-1, 1}) m.part().box({x * 0.42, 0.38, 0.0}, {0.11, 0.23, 0.36}, {neon, 1}, 0.08);
}
// `at` is the middle of the cup's foot, so callers pass the height of the table's surface. The cup
// widens upwards from 0.05 to 0.06.
void cup(Model& m, Vec3 at, Material m1) { m.part().limb(at, at + Vec3{0, 0.07, 0}, 0.05, 0.06, m1); }
void coffee_table(Model& m) {
    m.part().limb({0, 0.05, 0}, {0, 0.36, 0}, 0.05, 0.05, iron);
    m.part().ball({0, 0.03, 0}, {0.22, 0.04, 0.22}, iron);
    m.part().ball({0, 0.42, 0}, {0.46, 0.045, 0.46}, wood);
    // The top's crown is at 0.42 + 0.045 = 0.465 and falls off outwards; 0.46 lets the cups touch
    // it where they stand.
    cup(m, {0.16, 0.46, 0.1}, white), cup(m, {-0.15, 0.46, -0.05}, white);
    m.part().box({-0.02, 0.47, 0.2}, {0.13, 0.015, 0.09}, {sakura, 2}, 0);
}
void lunch_table(Model& m) {
    for (const int x : {-1, 1}) m.part().box({x * 0.62, 0.33, 0}, {0.05, 0.33, 0.22}, dark_wood);
    // Heights build on one another: the legs end at 0.66, where the top begins, and the top ends
    // at 0.74, where the trays begin. Whoever moves one moves the rest.
    m.part().box({0, 0.70, 0}, {0.85, 0.04, 0.40}, {earth, 2, Finish::satin}, 0.03);
    for (const int x : {-1, 1}) {  // a bowl of noodles each
        m.part().box({x * 0.42, 0.755, 0.05}, {0.24, 0.015, 0.19}, x < 0 ? red : teal, 0);
        m.part().ball({x * 0.42, 0.80, 0.05}, {0.13, 0.08, 0.13}, white);
        // The filling reaches 0.89, one centimetre above the bowl's 0.88, or it would be hidden
        // inside.
        m.part().ball({x * 0.42, 0.86, 0.05}, {0.11, 0.03, 0.11}, {gold, 2});
        m.part().ball({x * 0.42 + 0.04, 0.89, 0.08}, {0.04, 0.02, 0.04}, {x < 0 ? leaf : ember, 1});
    }
    m.part().limb({0, 0.74, -0.12}, {0, 0.90, -0.12}, 0.045, 0.03, red);
}
void stool(Model& m) {
    // Two legs in front and one behind lean inwards, from 0.12 at the foot to 0.07. They end at
    // 0.42, inside the seat, which starts at 0.39.
    for (const int x : {-1, 1}) m.part().limb({x * 0.12, 0.03, 0.08}, {x * 0.07, 0.42, 0}, 0.025, 0.025, iron);
    m.part().limb({0, 0.03, -0.12}, {0, 0.42, -0.03}, 0.025, 0.025, iron);
    m.part().ball({0, 0.46, 0}, {0.22, 0.07, 0.22}, {sakura, 1, Finish::satin});
}
void counter_food(Model& m) {
    constexpr Ramp fruit[3] = {ember, gold, leaf};
    for (int i = 0; i < 3; i++) {
        m.part().box({i * 0.62 - 0.62, 0.03, 0}, {0.27, 0.03, 0.2}, white, 0.01);
        // `k / 3` must stay a whole-number division: fruits 0 to 2 make the lower row, 3 and 4 the
        // upper one, 0.07 higher and 0.12 further back.
        for (int k = 0; k < 5; k++)
            m.part().ball({i * 0.62 - 0.78 + k % 3 * 0.15, 0.11 + k / 3 * 0.07, 0.07 - k / 3 * 0.12},
                          {0.085, 0.08, 0.085}, {fruit[i], 1, Finish::satin});
    }
}
void cake_bell(Model& m) {
    m.part().limb({0, 0.02, 0}, {0, 0.10, 0}, 0.10, 0.04, brass),
        m.part().ball({0, 0.13, 0}, {0.26, 0.03, 0.26}, brass);
    m.part().limb({0, 0.16, 0}, {0, 0.24, 0}, 0.16, 0.16, rose), m.part().ball({0, 0.36, 0}, {0.17, 0.05, 0.17}, white);
    // Angles are in degrees: five steps of 72 close the circle. The berries' middles lie at 0.42,
    // just above the icing, which ends at 0.41.
    for (int i = 0; i < 5; i++)
        m.part().ball({0.11 * cosine(i * 72), 0.42, 0.11 * sine(i * 72)}, {0.035, 0.035, 0.035}, red);
}
void kettle(Model& m) {
    m.part().box({0, 0.05, 0}, {0.22, 0.05, 0.2}, iron, 0.01);
    m.part().limb({0, 0.2, 0}, {0, 0.34, 0}, 0.19, 0.15, steel, 0.02).ball({0, 0.52, 0}, {0.04, 0.04, 0.04}, iron);
    // The spout ends at x 0.32 and height 0.42; the steam below begins close to it and has to move
    // along with it.
    m.part().limb({0.18, 0.25, 0.04}, {0.32, 0.42, 0.06}, 0.035, 0.02, steel);
    for (int i = 0; i < 3; i++) {  // steam
        // The three puffs are a third of the way apart: at moment 0 they are at 0, 0.33 and 0.67.
        // When the moment grows by a third each takes the place of the next, so the loop closes
        // without a jump.
        const double up = std::fmod(m.moment + i / 3.0, 1), r = 0.05 + 0.03 * up;
        // A puff is left out for the last fifth of its way, before it starts again at the spout.
        if (up < 0.8)
            m.part().ball({0.34 + 0.05 * sine(up * 360), 0.5 + 0.4 * up, 0.06}, {r, r, r}, {cloth, 2, Finish::glow});
    }
}
void flowers(Model& m) {
    m.part().limb({0, 0.06, 0}, {0, 0.16, 0}, 0.07, 0.05, teal);
    // Odd blossoms stand 0.05 higher than even ones. Numbers 0 and 3 have no remainder by 3 and
    // are gold, the other four sakura.
    for (int i = 0; i < 6; i++)
        m.part().ball({0.11 * cosine(i * 60), 0.32 + 0.05 * (i % 2), 0.09 * sine(i * 60)}, {0.075, 0.065, 0.075},
                      {i % 3 ? sakura : gold, 2, Finish::satin});
}
void telescope(Model& m) {
    // The legs stand at 30, 150 and 270 degrees and meet at one point, 1.25 high.
    for (int i = 0; i < 3; i++)
        m.part().limb({0.62 * cosine(i * 120 + 30), 0.03, 0.62 * sine(i * 120 + 30)}, {0, 1.25, 0}, 0.055, 0.075, wood);
    m.part().ball({0, 1.36, 0}, {0.19, 0.17, 0.19}, brass);
    m.part()
        .limb({-0.75, 1.05, 0.2}, {0.3, 1.72, -0.1}, 0.13, 0.17, {violet, 2, Finish::satin})
        .limb({0.3, 1.72, -0.1}, {1.12, 2.25, -0.33}, 0.23, 0.25, {violet, 2, Finish::satin});
    // This ring, wider than both halves of the tube, covers the joint at x 0.3 where the radius
    // steps from 0.17 to 0.23.
    m.part().limb({0.26, 1.70, -0.1}, {0.33, 1.745, -0.12}, 0.265, 0.265, brass),
        m.part().limb({1.1, 2.24, -0.33}, {1.17, 2.285, -0.35}, 0.29, 0.29, brass);
    m.part().limb({-0.95, 0.93, 0.25}, {-0.75, 1.05, 0.2}, 0.075, 0.075, iron);
}
void books(Model& m) {
    constexpr Ramp covers[4] = {ember, neon, gold, violet};
    // The books are 0.07 thick and 0.08 apart, which leaves a line of 1 cm between them. The fifth
    // has the first cover again.
    for (int i = 0; i < 5; i++)
        m.part().box({0.03 * (i % 2), 0.04 + i * 0.08, 0}, {0.20 - 0.02 * (i % 3), 0.035, 0.15}, {covers[i % 4], 1},
                     0.01);
}

void ottoman(Model& m) {  // to sit on from both sides
    for (const int x : {-1, 1}) m.part().box({x * 0.7, 0.08, 0}, {0.05, 0.08, 0.24}, brass, 0.01);
    m.part().box({0, 0.30, 0}, {0.85, 0.15, 0.34}, {neon, 0, Finish::satin}, 0.08);
    // The seat's upper face is at 0.45. The streaks run just above it and past both edges, which
    // lie at 0.34.
    for (const int x : {-1, 0, 1}) m.streak({x * 0.42, 0.46, -0.4}, {x * 0.42, 0.46, 0.4}, 0.02, {neon, 0});
}
void long_table(Model& m) {
    for (const int x : {-1, 1}) m.part().box({x * 1.2, 0.34, 0}, {0.07, 0.34, 0.30}, dark_wood);
    m.part().box({0, 0.72, 0}, {1.5, 0.045, 0.45}, wood, 0.03);
    m.part().box({0, 0.775, 0}, {1.35, 0.012, 0.14}, {sakura, 1}, 0);
    // Even bowls stand at z 0.28 and odd ones at -0.24, so they alternate between the two long
    // sides.
    for (int i = 0; i < 5; i++) {
        const double x = i * 0.56 - 1.12;
        m.part().ball({x, 0.80, 0.28 - 0.52 * (i % 2)}, {0.12, 0.07, 0.12}, white);
        m.part().ball({x, 0.85, 0.28 - 0.52 * (i % 2)}, {0.1, 0.03, 0.1}, {i % 3 ? gold : ember, 1, Finish::satin});
    }
    m.part().limb({0.1, 0.77, 0}, {0.1, 0.95, 0}, 0.07, 0.05, teal);
    for (int i = 0; i < 4; i++)
        m.part().ball({0.1 + 0.08 * cosine(i * 90), 1.06, 0.08 * sine(i * 90)}, {0.07, 0.07, 0.07}, {sakura, 2});
}
void round_table(Model& m) {
    m.part().drum({0, 0, 0}, {0, 0.06, 0}, 0.3, 0.28, iron).limb({0, 0.05, 0}, {0, 0.7, 0}, 0.05, 0.05, iron);
    // The tops overlap in height: the coloured one ends at 0.76 and the white one runs from 0.74
    // to 0.78, where the cups stand.
    m.part().drum({0, 0.62, 0}, {0, 0.76, 0}, 0.62, 0.6, {ember, 1});
    m.part().drum({0, 0.74, 0}, {0, 0.78, 0}, 0.5, 0.5, white);
    cup(m, {0.22, 0.78, 0.16}, teal), cup(m, {-0.24, 0.78, 0.1}, rose);
    m.part().ball({0, 0.83, -0.12}, {0.14, 0.05, 0.14}, brass).ball({0, 0.88, -0.12}, {0.1, 0.05, 0.1}, {earth, 1});
}
void bean_bag(Model& m) {
    // It reaches 3 cm below the floor (0.24 - 0.27), so it meets the floor in a patch and not in a
    // single point.
    m.part().ball({0, 0.24, 0.04}, {0.46, 0.27, 0.44}, {violet, 1, Finish::satin});
    m.part().ball({0, 0.46, -0.2}, {0.34, 0.28, 0.2}, {violet, 1, Finish::satin});
}
void bookcase(Model& m) {
    m.part().box({0, 1.05, 0}, {0.9, 1.05, 0.2}, dark_wood, 0.02);
    // Hollows the case from z 0.04 to its front and leaves walls of 8 cm. Without it the shelves
    // and books, which end behind the front at 0.2, would be buried in the wood.
    m.cut().box({0, 1.05, 0.2}, {0.82, 0.97, 0.16}, {earth, 0}, 0).join();
    constexpr Ramp covers[6] = {ember, neon, gold, violet, leaf, sakura};
    for (int j = 0; j < 4; j++) {
        m.part().box({0, 0.1 + j * 0.48, 0.06}, {0.82, 0.025, 0.14}, wood, 0);
        for (int i = 0; i < 9; i++) {
            // The last argument keeps height, gap and cover apart. `chance` must stay below 1, or
            // the index into `covers` would reach 6. A book is then at most 0.36 high and fits
            // under the next shelf.
            const double tall = 0.13 + 0.05 * chance(i, j, 2);
            if (chance(i, j, 4) > 0.14)
                m.part().box({i * 0.175 - 0.7, 0.13 + j * 0.48 + tall, 0.07}, {0.07, tall, 0.1},
                             {covers[static_cast<int>(chance(i, j, 3) * 6)], 1}, 0);
        }
    }
}
void globe(Model& m) {
    for (int i = 0; i < 3; i++)
        m.part().limb({0.3 * cosine(i * 120 + 30), 0.03, 0.3 * sine(i * 120 + 30)}, {0, 0.4, 0}, 0.035, 0.045,
                      dark_wood);
    m.part().ball({0, 0.86, 0}, {0.36, 0.36, 0.36}, {neon, 0, Finish::satin});
    // The tint goes on over two statements and ends with `join`, so the third patch of land has to
    // come before it.
    m.tint()
        .ball({-0.2, 1.0, 0.28}, {0.22, 0.16, 0.2}, {leaf, 1})
        .ball({0.22, 0.78, 0.26}, {0.18, 0.22, 0.2}, {leaf, 1});
    m.ball({0.05, 0.9, -0.34}, {0.26, 0.18, 0.2}, {leaf, 1}).join();
    // The ring leaves 6 cm around the ball. Its lowest point is at 0.86 - 0.42 = 0.44, where the
    // legs meet.
    m.part().ring({0, 0.86, 0}, {1, 0, 0.4}, 0.42, 0.025, 16, brass);
}
void piano(Model& m) {
    for (const int x : {-1, 1}) m.part().limb({x * 0.6, 0, 0.25}, {x * 0.6, 0.6, 0.25}, 0.05, 0.06, iron);
    m.part().limb({0, 0, -0.5}, {0, 0.6, -0.5}, 0.05, 0.06, iron);
    m.part().box({0, 0.74, -0.1}, {0.8, 0.14, 0.55}, {night, 0, Finish::metal}, 0.05);
    m.part().box({0, 0.78, 0.5}, {0.76, 0.05, 0.12}, {night, 0, Finish::metal}, 0.02);
    m.part().box({0, 0.84, 0.52}, {0.7, 0.012, 0.09}, {cloth, 2}, 0);
    // Eleven dark keys run from -0.62 to 0.63, within the white strip that ends at 0.7 on either
    // side.
    for (int i = 0; i < 11; i++) m.part().box({i * 0.125 - 0.62, 0.86, 0.48}, {0.025, 0.01, 0.05}, iron, 0);
    m.part().board({0.55, 0.9, -0.1}, {-0.35, 1.55, -0.15}, {0, 0, 1}, 0.48, 0.02, {night, 1, Finish::metal});
    m.part().box({0, 0.98, 0.28}, {0.26, 0.1, 0.015}, {cloth, 2}, 0);
}
void tea_table(Model& m) {
    m.part().box({0, 0.3, 0}, {0.62, 0.04, 0.42}, wood, 0.02);
    for (const int x : {-1, 1})
        for (const int z : {-1, 1}) m.part().box({x * 0.52, 0.14, z * 0.32}, {0.04, 0.14, 0.04}, dark_wood);
    m.part().ball({0, 0.45, 0}, {0.14, 0.12, 0.14}, teal).limb({0.1, 0.45, 0}, {0.24, 0.54, 0}, 0.03, 0.02, teal);
    m.part().ball({0, 0.58, 0}, {0.03, 0.03, 0.03}, brass);
    for (const int x : {-1, 1}) cup(m, {x * 0.38, 0.34, 0.16}, white);
    // The cushions begin at 0.92 - 0.24 = 0.68, 6 cm clear of the table's edge at 0.62.
    for (const int x : {-1, 1}) m.part().box({x * 0.92, 0.06, 0}, {0.24, 0.06, 0.24}, x < 0 ? rose : purple, 0.05);
}
void parasol(Model& m) {
    m.part().drum({0, 0, 0}, {0, 0.1, 0}, 0.3, 0.26, {stone, 1}).limb({0, 0.1, 0}, {0, 2.35, 0}, 0.03, 0.03, wood);
    // The boards point along the middles of eight slices, 22.5 degrees past each multiple of 45,
    // and are laid across at a right angle to that. An even count keeps two of one colour from
    // meeting where the circle closes.
    for (int i = 0; i < 8; i++) {
        const double a = i * 45, b = a + 22.5;
        m.part().board({0.12 * cosine(b), 2.42, 0.12 * sine(b)}, {1.12 * cosine(b), 2.0, 1.12 * sine(b)},
                       {-sine(b), 0, cosine(b)}, 0.42, 0.02, i % 2 ? white : rose);
    }
    m.part().ball({0, 2.48, 0}, {0.06, 0.08, 0.06}, brass);
}
void picture_stand(Model& m) {  // an easel with somebody's view of the meadow
    for (const int x : {-1, 1}) m.part().limb({x * 0.36, 0, 0.12}, {x * 0.08, 1.5, -0.06}, 0.03, 0.025, wood);
    m.part().limb({0, 0, -0.4}, {0, 1.4, -0.08}, 0.03, 0.025, wood);
    m.part().box({0, 0.98, 0.05}, {0.42, 0.32, 0.02}, {cloth, 2}, 0).tint();
    // Meadow and sky overlap between 0.93 and 0.94, so no bare stripe is left; 6 cm of cloth
    // remain at either side. The tint begun with the panel ends at `join`.
    m.box({0, 0.82, 0.08}, {0.36, 0.12, 0.04}, {leaf, 2}, 0).box({0, 1.08, 0.08}, {0.36, 0.15, 0.04}, {neon, 2}, 0);
    m.ball({0.14, 1.02, 0.08}, {0.13, 0.12, 0.08}, {sakura, 2}).join();
    m.part().box({0, 0.64, 0.07}, {0.44, 0.02, 0.05}, wood, 0);
}

}  // namespace

// Plans and prototypes go by the names here, which can differ from the functions': "easel" is
// `picture_stand`. The three numbers are width, height and depth; what lies on other furniture,
// such as food and cake, has only a height.
std::vector<Thing> furniture() {
    return {outdoor("bench"),
            outdoor("bench-cat"),
            {"sofa", sofa, {2.1, 0.9, 0.8}},
            {"armchair", armchair, {1.0, 0.9, 0.8}},
            {"coffee-table", coffee_table, {0.9, 0.5, 0.9}},
            {"lunch-table", lunch_table, {1.7, 0.9, 0.8}},
            {"stool", stool, {0.4, 0.5, 0.4}},
            {"food", counter_food, {0, 0.2, 0}},
            {"cake", cake_bell, {0, 0.45, 0}},
            {"kettle", kettle, {0, 0.55, 0}, 0, 0, Thing::all, 6, 0.25},
            {"flowers", flowers, {0, 0.4, 0}},
            {"telescope", telescope, {1.3, 2.4, 1.3}},
            {"books", books, {0.4, 0.4, 0.3}},
            {"ottoman", ottoman, {1.7, 0.46, 0.7}},
            {"long-table", long_table, {3, 0.78, 0.9}},
            {"round-table", round_table, {1.2, 0.8, 1.2}},
            {"bean-bag", bean_bag, {0.9, 0.5, 0.9}},
            {"bookcase", bookcase, {1.8, 2.1, 0.42}},
            {"globe", globe, {0.7, 1.25, 0.7}},
            {"piano", piano, {1.6, 0.9, 1.2}},
            {"tea-table", tea_table, {1.3, 0.34, 0.9}},
            {"parasol", parasol, {0.4, 2.4, 0.4}},
            {"easel", picture_stand, {0.8, 1.4, 0.5}}};
}

}  // namespace art::rooms
