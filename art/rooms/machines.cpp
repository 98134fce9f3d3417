// Robots and other machines.
#include "art/rooms/things.h"

namespace art::rooms {
namespace {

void screen(Model& m) {
    // A box is given by its centre and its half sizes: centre 0.03 with half height 0.03 puts the
    // foot exactly on the ground. The other machines are measured in the same way.
    m.part().box({0, 0.03, 0}, {0.12, 0.03, 0.08}, iron), m.part().box({0, 0.12, -0.02}, {0.03, 0.1, 0.02}, iron);
    m.part()
        .box({0, 0.32, 0}, {0.28, 0.18, 0.03}, slate, 0.02)
        .box({0, 0.32, 0.03}, {0.24, 0.14, 0.01}, {neon, 0, Finish::glow}, 0);
}
// One round robot waits behind the desk, another sweeps.
void host(Model& m) {
    // The body, head and face plate stay still; what moves with moment is the eyes and one arm.
    m.part().limb({0, 0.3, 0}, {0, 0.75, 0}, 0.22, 0.26, {cloth, 1, Finish::satin}, 0.03);
    m.part().box({0, 0.86, 0.24}, {0.09, 0.035, 0.03}, red, 0.02);
    m.part().box({0, 1.28, 0}, {0.34, 0.26, 0.27}, {cloth, 1, Finish::satin}, 0.12);
    m.part().box({0, 1.28, 0.25}, {0.27, 0.18, 0.035}, iron, 0.03);
    for (const int x : {-1, 1}) {
        // A blink: for the last part of the loop the eyes shrink from a half height of 0.065 to
        // 0.014.
        const double open = m.moment > 0.85 ? 0.014 : 0.065;
        m.part().box({x * 0.12, 1.30, 0.295}, {0.032, open, 0.01}, {neon, 2, Finish::glow}, 0);
        m.part().ball({x * 0.36, 1.28, 0}, {0.07, 0.11, 0.11}, {sakura, 1, Finish::satin});
        // Only the arm on the negative side waves, and only in the middle of the loop, so the
        // robot stands at rest when the loop starts again.
        const bool waves = x < 0 && m.moment > 0.2 && m.moment < 0.7;
        // The waving hand jumps between two places as the tenths of moment turn from even to odd.
        // At 0.42 the step is 4 and x is -0.5; at 0.52 it is 5 and x is -0.62.
        const Vec3 hand =
            waves ? Vec3{-0.5 - 0.12 * (whole(m.moment * 10) % 2), 1.02, 0.12} : Vec3{x * 0.40, 0.62, 0.12};
        m.part().limb({x * 0.27, 0.85, 0}, hand, 0.055, 0.07, {cloth, 1, Finish::satin});
    }
    m.part().limb({0, 1.52, 0}, {0, 1.70, 0}, 0.018, 0.018, iron),
        m.part().ball({0, 1.73, 0}, {0.06, 0.06, 0.06}, {gold, 2, Finish::glow});
}
void sweeper(Model& m) {
    m.part().limb({0, 0.13, 0}, {0, 0.17, 0}, 0.27, 0.25, {cloth, 1, Finish::satin});
    m.part().box({0, 0.2, 0.24}, {0.13, 0.05, 0.04}, iron, 0.02);
    // Taking whole numbers makes the eyes jump and then rest instead of gliding. A quarter through
    // the loop, sine gives 1, times 1.4 is 1.4, whole makes it 1, and both eyes move by 0.045.
    const double looks = 0.045 * whole(sine(m.moment * 360) * 1.4);  // for dust, to both sides
    for (const int x : {-1, 1})
        m.part().box({x * 0.06 + looks, 0.2, 0.285}, {0.022, 0.03, 0.01}, {neon, 2, Finish::glow}, 0);
    m.part().ball({0, 0.43, 0}, {0.05, 0.05, 0.05}, {sakura, 2, Finish::glow});
}
void terminal(Model& m) {
    m.part().box({0, 0.45, 0}, {0.42, 0.45, 0.22}, slate, 0.02),
        m.part().box({0, 0.93, 0.08}, {0.46, 0.035, 0.32}, steel, 0.02);
    m.part()
        .box({0, 1.25, -0.08}, {0.38, 0.26, 0.05}, slate, 0.03)
        .box({0, 1.25, -0.03}, {0.33, 0.21, 0.01}, {neon, 0, Finish::glow}, 0);
    // One line of text stands there from the start and another joins it at each quarter. Odd lines
    // are indented by 0.1 but end at the same right edge, 0.12. Four lines fit; a fifth, at 1.02,
    // would lie below the lit screen, which ends at 1.04, so moment has to stay under 1.
    for (int i = 0; i <= whole(m.moment * 4); i++)
        m.part().box({-0.08 + 0.05 * (i % 2), 1.38 - i * 0.09, -0.015}, {0.2 - 0.05 * (i % 2), 0.018, 0.01}, neon_light,
                     0);
    m.part().box({0, 0.975, 0.18}, {0.3, 0.012, 0.09}, iron, 0);
}

void aquarium(Model& m) {
    m.part().box({0, 0.3, 0}, {0.85, 0.3, 0.26}, {night, 1, Finish::satin}, 0.02);
    m.part().box({0, 0.95, 0}, {0.82, 0.35, 0.23}, {neon, 0, Finish::glow}, 0);
    m.part().box({0, 1.33, 0}, {0.86, 0.05, 0.27}, {night, 1, Finish::satin}, 0.01);
    // The water is one solid glowing box, so fish and plants are set at its front and back faces,
    // at 0.24 against 0.23, where they can be seen. Multiplying x by side makes the two faces
    // mirror each other.
    for (const int side : {-1, 1}) {
        for (int i = 0; i < 5; i++) {
            // Odd fish swim one lap in a loop and even ones two. Whole laps bring each fish back
            // to its starting place, so the loop has no jump. The distance of round from 0.5 sends
            // x from 0.65 to -0.65 and back, and the tail changes sides at the turn to stay behind
            // the fish.
            const double round = std::fmod(i * 0.23 + m.moment * (i % 2 ? 1 : 2), 1),
                         x = side * (std::fabs(round - 0.5) * 2.6 - 0.65), y = 0.8 + 0.4 * chance(i, side + 2, 3),
                         tail = side * (round < 0.5 ? 0.08 : -0.08);
            m.part().ball({x, y, side * 0.24}, {0.075, 0.045, 0.02}, {i % 2 ? ember : gold, 2, Finish::glow});
            m.part().ball({x + tail, y, side * 0.24}, {0.03, 0.05, 0.015}, {i % 2 ? ember : gold, 1, Finish::glow});
        }
        for (int i = 0; i < 4; i++)
            m.part().limb({i * 0.42 - 0.66, 0.62, side * 0.24}, {i * 0.42 - 0.62, 0.78 + 0.2 * (i % 2), side * 0.24},
                          0.03, 0.015, {leaf, 2, Finish::glow});
    }
}
void arcade(Model& m) {  // somebody hid it up here
    m.part().box({0, 0.45, 0}, {0.36, 0.45, 0.3}, {violet, 0, Finish::satin}, 0.02);
    m.part().box({0, 1.3, -0.1}, {0.36, 0.5, 0.2}, {violet, 0, Finish::satin}, 0.02);
    m.part().box({0, 0.95, 0.2}, {0.34, 0.05, 0.2}, slate, 0.01);
    m.part().box({0, 1.3, 0.1}, {0.28, 0.24, 0.015}, {neon, 0, Finish::glow}, 0);
    // Three columns and two rows: i / 3 is a whole-number division, so 0 to 2 share the upper row
    // and 3 to 5 the lower. The whole group steps sideways by 0.06 at half time.
    for (int i = 0; i < 6; i++)
        m.part().box({i % 3 * 0.14 - 0.14 + (m.moment < 0.5 ? 0.03 : -0.03), 1.42 - i / 3 * 0.12, 0.12},
                     {0.035, 0.03, 0.01}, {i % 2 ? sakura : gold, 2, Finish::glow}, 0);
    m.part().box({m.moment * 0.3 - 0.12, 1.14, 0.12}, {0.05, 0.025, 0.01}, {leaf, 2, Finish::glow}, 0);
    m.part().box({0, 1.68, 0.12}, {0.32, 0.08, 0.02}, {sakura, 2, Finish::glow}, 0);
    m.part()
        .limb({-0.16, 1.0, 0.24}, {-0.16, 1.1, 0.24}, 0.018, 0.018, steel)
        .ball({-0.16, 1.13, 0.24}, {0.04, 0.04, 0.04}, red);
    for (const double x : {0.06, 0.18}) m.part().ball({x, 1.01, 0.24}, {0.035, 0.025, 0.035}, {gold, 2, Finish::glow});
}
void core(Model& m) {  // where the tower thinks
    m.part().drum({0, 0, 0}, {0, 0.3, 0}, 1.05, 0.95, slate).drum({0, 0.3, 0}, {0, 0.42, 0}, 0.8, 0.75, {night, 1});
    m.part().drum({0, 0.4, 0}, {0, 2.7, 0}, 0.5, 0.5, {neon, 0, Finish::glow});
    // The rings are wider than the glowing column, 0.62 against 0.5, so they stand out from it as
    // bands.
    for (int i = 0; i < 5; i++)
        m.part().drum({0, 0.62 + i * 0.44, 0}, {0, 0.72 + i * 0.44, 0}, 0.62, 0.62,
                      i % 2 ? slate : Material{violet, 1, Finish::satin});
    // The lights sit on the rims of the five rings, halfway up each: 0.67 is the middle of 0.62 to
    // 0.72. Over a whole loop a light turns by 5 times 77 degrees, which brings it to where light
    // i + 5 began, on the same ring because i % 5 repeats. Changing the 5 or the 77 in one place
    // only would break that.
    for (int i = 0; i < 14; i++)
        m.part().ball(
            {0.63 * cosine(i * 77 + m.moment * 77 * 5), 0.67 + i % 5 * 0.44, 0.63 * sine(i * 77 + m.moment * 77 * 5)},
            {0.045, 0.03, 0.045}, {i % 3 ? neon : sakura, 2, Finish::glow});
    m.part().drum({0, 2.7, 0}, {0, 3.0, 0}, 0.7, 0.85, slate);
    for (int i = 0; i < 6; i++)
        m.part().limb({0.62 * cosine(i * 60), 2.95, 0.62 * sine(i * 60)},
                      {1.5 * cosine(i * 60), 7.5, 1.5 * sine(i * 60)}, 0.05, 0.05,
                      {i % 2 ? violet : neon, 0, Finish::satin});
}
void dozer(Model& m) {  // has worked through the night
    m.part().ball({0, 0.26, 0}, {0.3, 0.26, 0.28}, {gold, 1, Finish::satin});
    m.part().box({0.1, 0.56, 0.06}, {0.28, 0.2, 0.22}, {gold, 1, Finish::satin}, 0.1);
    m.part().box({0.1, 0.56, 0.26}, {0.21, 0.13, 0.03}, iron, 0.03);
    for (const int x : {-1, 1}) {
        m.part().box({0.1 + x * 0.09, 0.55, 0.3}, {0.055, 0.014, 0.01}, {neon, 2, Finish::glow}, 0);
        m.part().limb({x * 0.16, 0.1, 0.2}, {x * 0.18, 0.08, 0.46}, 0.07, 0.08, {gold, 0});
    }
    // The order matters here: the body is placed before this call, the flat letters after it.
    m.toward_viewer();
    // No letter shows in the first quarter, then one more in each, up to three while moment is
    // under 1. Each is larger, higher and further right than the last: the first has a half size
    // of 0.05, the third 0.1.
    for (int i = 0; i < whole(m.moment * 4); i++) {  // Z z z
        const double half = 0.05 + 0.025 * i;
        const Vec3 at{0.4 + i * 0.2, 0.95 + i * 0.26, 0};
        const Material chalk{cloth, 2, Finish::glow};
        // The two level strokes lie at the bottom and the top, and the slanting limb joins lower
        // left to upper right.
        for (const int end : {-1, 1}) m.part().box(at + Vec3{0, end * half, 0}, {half, 0.016, 0.01}, chalk, 0);
        m.part().limb(at + Vec3{-half, -half, 0}, at + Vec3{half, half, 0}, 0.014, 0.014, chalk);
    }
}
void exhibit(Model& m) {  // the first that the company built
    m.part()
        .box({0, 0.4, 0}, {0.4, 0.4, 0.4}, white, 0.02)
        .box({0, 0.82, 0}, {0.44, 0.035, 0.44}, {cloth, 2, Finish::satin}, 0.01);
    m.part().box({0, 0.5, 0.41}, {0.2, 0.08, 0.01}, brass, 0);
    // The old robot stands on the slab, whose top is at 0.855; its body starts a little above
    // that, at 0.88.
    m.part().box({0, 1.05, 0}, {0.17, 0.17, 0.13}, {ember, 1, Finish::satin}, 0.02);
    m.part().box({0, 1.4, 0}, {0.24, 0.16, 0.17}, {stone, 2, Finish::metal}, 0.02);
    for (const int x : {-1, 1}) {
        m.part().ball({x * 0.1, 1.42, 0.18}, {0.05, 0.05, 0.02}, {gold, 2, Finish::glow});
        m.part().limb({x * 0.2, 1.12, 0}, {x * 0.34, 0.96, 0.08}, 0.035, 0.04, steel);
    }
    m.part().limb({0, 1.56, 0}, {0, 1.7, 0}, 0.015, 0.015, iron).ball({0, 1.74, 0}, {0.04, 0.04, 0.04}, red);
}
void tower_model(Model& m) {
    m.part().box({0, 0.35, 0}, {0.7, 0.35, 0.55}, dark_wood, 0.02).box({0, 0.72, 0}, {0.76, 0.03, 0.6}, wood, 0.01);
    m.part().box({0, 0.77, 0}, {0.7, 0.02, 0.54}, {leaf, 1}, 0);
    m.part().box({0, 0.86, -0.05}, {0.44, 0.09, 0.3}, {night, 3, Finish::satin}, 0.01);
    m.part().box({0, 1.04, -0.05}, {0.27, 0.12, 0.22}, {night, 3, Finish::satin}, 0.01);
    m.part().box({0, 1.5, -0.05}, {0.15, 0.4, 0.15}, {night, 3, Finish::satin}, 0.01);
    // The lit storeys are 0.005 wider than the tower on each side, as they would otherwise be
    // hidden inside it.
    for (int i = 0; i < 6; i++)
        m.part().box({0, 1.22 + i * 0.11, -0.05}, {0.155, 0.022, 0.155}, {i % 3 ? gold : neon, 2, Finish::glow}, 0);
    m.part().ball({0, 1.06, 0.18}, {0.09, 0.09, 0.02}, {sakura, 2, Finish::glow});
    // Seven steps of 51 degrees come to 357, close enough to a full round. The ellipse keeps the
    // trees on the green: 0.56 + 0.08 is 0.64 of 0.7, and 0.42 + 0.08 is 0.5 of 0.54.
    for (int i = 0; i < 7; i++)
        m.part().ball({0.56 * cosine(i * 51 + 20), 0.85, 0.42 * sine(i * 51 + 20)}, {0.08, 0.07, 0.08},
                      {sakura, 1, Finish::satin});
}
void slime_guest(Model& m) {  // found the way in, and something to eat
    // The body grows in height as it shrinks in width, and sine brings it back to rest at both
    // ends of the loop. Its top is at 0.37 + breath, which is why the meal on it adds breath too.
    const double breath = 0.02 * sine(m.moment * 360);
    m.part().ball({0, 0.17, 0}, {0.27 - breath, 0.2 + breath, 0.25 - breath}, {leaf, 1, Finish::jelly});
    for (const int x : {-1, 1}) m.part().ball({x * 0.09, 0.2, 0.23}, {0.025, 0.045, 0.02}, iron);
    m.part()
        .ball({0.02, 0.37 + breath, 0}, {0.1, 0.035, 0.1}, white)
        .ball({0.02, 0.41 + breath, 0}, {0.07, 0.03, 0.07}, {gold, 2});
}
void scarecrow(Model& m) {
    m.part().limb({0, 0, 0}, {0, 1.2, 0}, 0.035, 0.035, wood).limb({-0.55, 1.0, 0}, {0.55, 1.0, 0}, 0.03, 0.03, wood);
    m.part().box({0, 0.95, 0}, {0.24, 0.26, 0.13}, red, 0.05);
    m.part().box({0, 1.4, 0}, {0.22, 0.17, 0.18}, {stone, 2, Finish::satin}, 0.05);
    for (const int x : {-1, 1}) m.part().box({x * 0.08, 1.42, 0.19}, {0.03, 0.045, 0.01}, neon_light, 0);
    // The brim starts at 1.56, just under the top of the head at 1.57, so that no gap shows.
    m.part()
        .drum({0, 1.56, 0}, {0, 1.6, 0}, 0.38, 0.36, {gold, 1})
        .drum({0, 1.6, 0}, {0, 1.78, 0}, 0.2, 0.15, {gold, 1});
}

}  // namespace

// The entries that go on after the size are those whose painters read moment; the four that stop
// there stand still. The counts 10 for the host and 4 for the terminal and the dozer equal the
// factors by which those painters multiply moment, so change them together.
std::vector<Thing> machines() {
    return {{"screen", screen, {0, 0.5, 0}},
            {"host", host, {0.7, 1.75, 0.6}, 0, 0, Thing::all, 10, 0.3},
            {"sweeper", sweeper, {0.55, 0.45, 0.55}, 0, 0, Thing::all, 6, 0.5},
            {"terminal", terminal, {0.9, 1.5, 0.6}, 0, 0, Thing::all, 4, 0.7},
            {"aquarium", aquarium, {1.7, 1.38, 0.55}, 0, 0, Thing::all, 12, 0.3},
            {"arcade", arcade, {0.75, 1.8, 0.7}, 0, 0, Thing::all, 4, 0.4},
            {"core", core, {2.1, 3.3, 2.1}, 0, 0, Thing::one, 5, 0.15},
            {"dozer", dozer, {0.6, 0.75, 0.6}, 0, 0, Thing::all, 4, 0.8},
            {"exhibit", exhibit, {0.85, 1.7, 0.85}},
            {"tower-model", tower_model, {1.5, 1.9, 1.2}},
            {"slime", slime_guest, {0.5, 0.4, 0.5}, 0, 0, Thing::all, 6, 0.2},
            {"scarecrow", scarecrow, {0.5, 1.7, 0.4}}};
}

}  // namespace art::rooms
