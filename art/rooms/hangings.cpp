// What hangs from far above.
#include "art/rooms/things.h"

namespace art::rooms {
namespace {

// Hung so high that its cable leaves the picture; `y` of a hanging thing is where its lower end is.
void paper_moon(Model& m) {
    // The cable runs from 2.9 - 2.4 = 0.5, inside the lamp, up to 5.3.
    m.part().box({0, 2.9, 0}, {0.013, 2.4, 0.013}, slate, 0);
    m.part().ball({0, 0.30, 0}, {0.36, 0.30, 0.36}, paper);
    m.part().ball({0, 0.60, 0}, {0.12, 0.035, 0.12}, dark_wood),
        m.part().ball({0, 0.0, 0}, {0.12, 0.035, 0.12}, dark_wood);
}
void pendant(Model& m) {
    m.part().box({0, 2.9, 0}, {0.013, 2.5, 0.013}, slate, 0);
    // The shade ends at 0.4, exactly where the cable begins.
    m.part().drum({0, 0.10, 0}, {0, 0.4, 0}, 0.30, 0.07, teal), m.part().ball({0, 0.08, 0}, {0.24, 0.07, 0.24}, paper);
}
// Many paper lamps on one ring of cables.
void lamp_cloud(Model& m) {
    // Each row holds x, y and z of a lamp's middle and its radius.
    constexpr double lamps[8][4] = {{-1.55, 1.7, -0.3, 0.20}, {-1.05, 0.95, 0.2, 0.27}, {-0.5, 1.55, -0.2, 0.23},
                                    {-0.1, 0.45, 0.1, 0.36},  {0.42, 1.25, 0.3, 0.2},   {0.85, 0.8, -0.2, 0.28},
                                    {1.25, 1.75, 0.1, 0.24},  {1.65, 1.15, -0.1, 0.18}};
    for (const auto& [x, y, z, r] : lamps) {
        m.part().limb({x, y + r, z}, {x, 6, z}, 0.012, 0.012, slate);
        // The three lamps with a radius below 0.21 glow in sakura. All are flattened to 0.86 of
        // their radius, and the caps use the same factor to sit on top and bottom.
        m.part().ball({x, y, z}, {r, r * 0.86, r}, r < 0.21 ? Material{sakura, 2, Finish::glow} : paper);
        m.part().ball({x, y + r * 0.86, z}, {r * 0.35, 0.03, r * 0.35}, dark_wood),
            m.part().ball({x, y - r * 0.86, z}, {r * 0.3, 0.03, r * 0.3}, dark_wood);
    }
}
void banner(Model& m) {  // hangs from far above
    // The cords start at 2.8, the height of the rod, and the cloth ends at 2.77, within the rod's
    // thickness.
    for (const int x : {-1, 1}) m.part().box({x * 0.4, 5.4, 0}, {0.012, 2.6, 0.012}, slate, 0);
    m.part().box({0, 2.8, 0}, {0.52, 0.05, 0.05}, brass, 0.02);
    m.part().box({0, 1.45, 0}, {0.46, 1.32, 0.02}, {sakura, 0, Finish::satin}, 0);
    m.part().box({0, 0.25, 0.02}, {0.46, 0.05, 0.01}, brass, 0);
    m.part().ball({0, 1.7, 0.02}, {0.34, 0.34, 0.03}, {night, 0});
    // The added 90 degrees point the first petal straight up, at height 1.87. At z 0.06 the petals
    // lie before the disc, whose front is at 0.05.
    for (int i = 0; i < 5; i++)
        m.part().ball({0.17 * cosine(i * 72 + 90), 1.7 + 0.17 * sine(i * 72 + 90), 0.06}, {0.1, 0.1, 0.02},
                      {sakura, 2, Finish::satin});
}
void cable_bridge(Model& m) {  // hangs over the racks
    for (const int x : {-1, 1}) m.part().box({x * 1.8, 2.6, 0}, {0.02, 2.4, 0.02}, slate, 0);
    m.part().box({0, 0.2, 0}, {2.0, 0.05, 0.3}, {night, 2}, 0);
    constexpr Ramp cables[4] = {neon, violet, sakura, neon};
    // The cables are 0.11 thick and 0.13 apart, so 2 cm stay free between them.
    for (int i = 0; i < 4; i++)
        m.part().limb({-2, 0.3, i * 0.13 - 0.2}, {2, 0.3, i * 0.13 - 0.2}, 0.055, 0.055, {cables[i], 0, Finish::satin});
    for (int i = 0; i < 5; i++) {  // some lead down to the racks, with a light at their end
        // The ends hang at different depths, from -0.2 down to -0.9 at most while `chance` stays
        // within 0 to 1. So they reach below the height at which the bridge is hung.
        const double x = i * 0.8 - 1.6, low = -0.2 - 0.7 * chance(i, 12);
        m.part().limb({x, 0.2, 0.32}, {x, low, 0.32}, 0.03, 0.03, {cables[i % 4], 0, Finish::satin}),
            m.part().ball({x, low, 0.32}, {0.07, 0.07, 0.07}, {cables[i % 4], 2, Finish::glow});
    }
    for (int i = 0; i < 7; i++) m.part().box({i * 0.5 - 1.5, 0.2, 0.31}, {0.04, 0.025, 0.01}, neon_light, 0);
}
// `kind` picks ramp and size and must be 0 to 3. As a template argument it makes each planet a
// function of its own that takes only the model, as the list in `hangings` needs.
template <int kind>
void planet(Model& m) {
    constexpr Ramp ramps[4] = {gold, neon, sakura, violet};
    constexpr double sizes[4] = {0.62, 0.3, 0.36, 0.46};
    const double r = sizes[kind];
    // The rod's lower end is at 2r, the top of the ball, whatever the size.
    m.part().box({0, 2 * r + 2.2, 0}, {0.013, 2.2, 0.013}, brass, 0);
    m.part().ball(
        {0, r, 0}, {r, r, r},
        {ramps[kind], static_cast<std::uint8_t>(kind == 0 ? 2 : 1), kind == 0 ? Finish::glow : Finish::satin});
    // The ball reaches from 0 to 2r, so one band lies below its middle at r and one above. The
    // glowing sun has none.
    if (kind != 0)
        for (const double y : {0.65, 1.2})
            m.streak({-r, r * y, r * 0.9}, {r, r * y + 0.04, r * 0.9}, r * 0.13, {ramps[kind], 2});
    // Twenty pieces of 18 degrees close the ring. Height follows the same cosine as x, so the ring
    // is flat but tilted, 0.16 up for 0.78 across. Its radius of 0.78 clears the ball's 0.46.
    if (kind == 3)
        for (int i = 0; i < 20; i++)
            m.part().limb({0.78 * cosine(i * 18), r + 0.16 * cosine(i * 18), 0.78 * sine(i * 18)},
                          {0.78 * cosine(i * 18 + 18), r + 0.16 * cosine(i * 18 + 18), 0.78 * sine(i * 18 + 18)}, 0.045,
                          0.045, brass);
}
void garland(Model& m) {  // of lamps, four metres from end to end
    // Point 4 is the lowest, at 0.15; points 0 and 8 hang at 0.15 + 0.5 * 16 / 16 = 0.65, at x -2
    // and 2.
    const auto sag = [](int i) { return Vec3{-2 + i * 0.5, 0.15 + 0.5 * (i - 4) * (i - 4) / 16.0, 0}; };
    constexpr Ramp colours[3] = {gold, sakura, neon};
    for (int i = 0; i < 8; i++) m.part().limb(sag(i), sag(i + 1), 0.014, 0.014, slate);
    // The two ends carry no lamp. At moment 0 lamps 3 and 6 have the lower shade, a third later 2
    // and 5, then 1, 4 and 7, after which it starts over.
    for (int i = 1; i < 8; i++)
        m.part().ball(sag(i) - Vec3{0, 0.12, 0}, {0.095, 0.11, 0.095},
                      {colours[i % 3], static_cast<std::uint8_t>((i + whole(m.moment * 3)) % 3 ? 2 : 1), Finish::glow});
}
void lamp_post(Model& m) {
    // Unlike what hangs here, this stands on the floor, so its measures start at 0.
    m.part().limb({0, 0, 0}, {0, 4.4, 0}, 0.055, 0.04, dark_wood).ball({0, 4.45, 0}, {0.07, 0.07, 0.07}, brass);
}

}  // namespace

// The hanging things are listed with a height but no width or depth, so `paint_ground` draws no
// shade for them; the lamp post has both.
std::vector<Thing> hangings() {
    return {{"paper-moon", paper_moon, {0, 0.6, 0}, 0.8, 0.3, Thing::one},
            {"pendant", pendant, {0, 0.4, 0}, 0.55, 0.1, Thing::one},
            {"lamp-cloud", lamp_cloud, {0, 2.4, 0}, 0, 0, Thing::one},
            {"banner", banner, {0, 2.9, 0}, 0, 0, Thing::front},
            {"cable-bridge", cable_bridge, {0, 0.4, 0}},
            {"sun", planet<0>, {0, 1.2, 0}, 1.1, 0.62, Thing::one},
            {"sea-planet", planet<1>, {0, 0.6, 0}},
            {"rose-planet", planet<2>, {0, 0.7, 0}},
            {"ring-planet", planet<3>, {0, 0.9, 0}},
            {"garland", garland, {0, 0.7, 0}, 0, 0, Thing::one, 3, 0.7},
            {"lamp-post", lamp_post, {0.15, 4.5, 0.15}}};
}

}  // namespace art::rooms
