// The fair: what stands there by day and by night.
#include "art/gallery/places.h"
#include "art/gallery/props.h"

namespace art::gallery {

void garland(Stage& s, Vec3 from, Vec3 to, double sag, int count, std::initializer_list<Ramp> papers) {
    Thing& t = s.add(from);
    t.casts = false;
    const auto at = [&](double k) { return (to - from) * k - Vec3{0, sag * 4 * k * (1 - k), 0}; };
    t();
    for (int i = 0; i < 24; i++) t.layers[0].limb(at(i / 24.0), at((i + 1) / 24.0), 0.6, 0.6, {night, 0}, 0);
    for (int i = 0; i < count; i++) {
        const Vec3 p = at((i + 0.5) / count) - Vec3{0, 6, 0}, rim{0, 5.2, 0};
        const Ramp paper = papers.begin()[static_cast<std::size_t>(i) % papers.size()];
        t().ball(here, p, {5.4, 5.8, 5.4}, {paper, 3, Finish::glow})
            .paint()
            .box(here, p + rim, {8, 1, 8}, 0, dark_oak)
            .box(here, p - rim, {8, 1, 8}, 0, dark_oak);
        s.rig.lamps.push_back({from + p, blend(shown_as(paint(paper, 3)), lantern_light, 0.75) * 0.66, 290, 11});
    }
}

void big_wheel(Stage& s, Vec3 at, double radius) {
    Thing& t = s.add(at);
    t.casts = false;
    t.least = {0.80, 0.74, 0.95};
    const auto rim = [&](double angle, double k, double z) {
        return Vec3{cosine(angle) * radius * k, sine(angle) * radius * k, z};
    };
    for (double way : {-1, 1}) t().limb({way * radius * 0.5, -at.y, -8}, {0, 0, -8}, 3.4, 2.4, {night, 2});
    for (int i = 0; i < 10; i++) t().limb({0, 0, -4}, rim(i * 36.0 + 10, 1, -4), 1, 1, {violet, 1}, 0);
    for (Ramp tube : {neon, sakura}) {  // two rings of light
        const double k = tube == neon ? 1 : 0.8;
        t();
        for (int angle = 0; angle < 360; angle += 9)
            t.layers[0].limb(rim(angle, k, -3), rim(angle + 9, k, -3), 1.3, 1.3, {tube, 2, Finish::glow}, 0);
    }
    for (int i = 0; i < 10; i++) {  // bulbs and cabins
        const Ramp c = i % 3 == 0 ? ember : i % 3 == 1 ? gold : violet;
        const Vec3 cabin = rim(i * 36.0 + 10, 1, 4) - Vec3{0, 9, 0};
        t().ball(here, rim(i * 36.0 + 28, 0.9, -1), {2.2, 2.2, 2.2}, {gold, 3, Finish::glow});
        t().ball(here, cabin, {8.5, 6, 7}, {c, 1}).cut().box(here, cabin + Vec3{0, 6, 0}, {12, 5, 12}, 0, {c, 1});
        t().cone(here, cabin + Vec3{0, 7, 0}, 5, 9.5, 1, 1, 0.5, {c, 2});
        t().box(here, cabin + Vec3{0, 3.6, 1}, {5, 3, 5}, 0.5, {gold, 3, Finish::glow});
    }
    t().ball(here, {0, 0, 2}, {6, 6, 4}, {gold, 3, Finish::glow})
        .paint()
        .ball(here, {0, 0, 6}, {3, 3, 4}, {sakura, 3, Finish::glow});
}

void tent(Stage& s, Vec3 at) {
    Thing& t = s.add(at);
    t.least = {0.62, 0.54, 0.74};
    t().cone(here, {}, 44, 62, 62, 0.8, 1, {cloth, 1}).cone(here, {0, 44, 0}, 46, 72, 3, 0.8, 1, {cloth, 1}).paint();
    for (int i = 0; i < 12; i++) t.layers[0].box({{}, yaw(i * 30.0)}, {0, 50, 50}, {7.5, 60, 50}, 0, {sakura, 1});
    t.layers[0].box(here, {0, 12, 50}, {13, 24, 30}, 0, {gold, 3, Finish::glow});
    for (int i = 0; i < 16; i++)
        t().ball(here, {sine(i * 22.5) * 70, 43, cosine(i * 22.5) * 57}, {2.4, 2.6, 2.4}, {gold, 3, Finish::glow});
    t().limb({0, 88, 0}, {0, 108, 0}, 1, 1, {night, 3}).box(here, {7, 104, 0}, {7, 3.4, 0.8}, 0, {neon, 2});
    s.rig.lamps.push_back({at + Vec3{0, 30, 90}, lantern_light, 190});
}

void booth(Stage& s, Vec3 at) {
    Thing& t = s.add(at);
    for (double way : {-1, 1}) {
        slab(t(), {way * 50 - 2, 0, 16}, {way * 50 + 2, 98, 20}, dark_oak);
        slab(t(), {way * 50 - 2, 0, -22}, {way * 50 + 2, 110, -18}, dark_oak);
        t().ball(here, {way * 36, 84, 24}, {5, 6, 5}, {gold, 3, Finish::glow});
        s.rig.lamps.push_back({at + Vec3{way * 36, 74, 40}, lantern_light * 0.55, 110});
        for (int k = 0; k < 5; k++)
            t().ball(here, {way * 40 - 6 + k % 3 * 6.0, 38 + k / 3 * 4.0, 18 - k / 3 * 5.0}, {3.4, 3.4, 3.4},
                     {way < 0 ? gold : sakura, 1});
    }
    slab(t(), {-52, 0, 4}, {52, 32, 24}, oak).paint();
    for (int i = 0; i < 4; i++) t.layers[0].box(here, {0, i * 8.0, 20}, {60, 0.7, 8}, 0, dark_oak);
    slab(t(), {-56, 32, 0}, {56, 35, 28}, {earth, 2});
    for (int i = 0; i < 9; i++) {
        const double x = (i - 4) * 13.2;
        const Material m = i % 2 ? linen : Material{ember, 1};
        t().box({{x, 110, 2}, pitch(26)}, {}, {6.7, 1.4, 32}, 0, m).ball(here, {x, 95, 30}, {6.7, 6, 3.4}, m, 0);
    }
}

void balloons(Thing& t, Vec3 hand, Vec3 middle, int count, int first) {
    constexpr Ramp colours[5] = {ember, gold, neon, violet, leaf};
    for (int i = 0; i < count; i++) {
        const double x = i - (count - 1) / 2.0;
        const Ramp c = colours[(i + first) % 5];
        const Vec3 to = middle + Vec3{x * 12, (i % 2 ? 14 : 0) - std::fabs(x) * 3, i % 2 * 6.0};
        t().limb(hand, to - Vec3{0, 9, 0}, 0.9, 0.9, linen);
        t().ball(here, to, {7.5, 9, 7.5}, {c, 1, Finish::jelly})
            .cone(here, to - Vec3{0, 11, 0}, 3, 1.8, 0.6, 1, 0.4, {c, 1}, 0);
    }
}

Canvas paving(int height) {
    Canvas c(screen_width, height, paint(stone, 2));
    for (int y = 0, row = 0; y < height; y += 12, row++) {
        c.fill(0, y, c.width, 1, paint(stone, 1));
        for (int x = row % 2 * 20; x < c.width; x += 40) c.fill(x, y, 1, 12, paint(stone, 1));
    }
    return c;
}

void low_clouds(Canvas& sky, Paint body, Paint edge) {
    for (int i = 0; i < 7; i++) {
        const double x = chance(i, 5) * screen_width, y = 18 + i * 11, w = 26 + chance(i, 6) * 44;
        sky.disc(x, y, w, 3.4, body);
        sky.disc(x + 4, y + 2, w * 0.8, 1.8, edge);
    }
}

void blossoming_tree(Stage& s, Vec3 at) {
    Thing& t = s.add(at);
    t().limb({}, {0, 30, 0}, 4, 3, dark_oak);
    t.puff({-12, 40, 0}, {20, 13, 14}, {sakura, 0})
        .puff({12, 44, 2}, {20, 14, 14}, {sakura, 0})
        .puff({0, 56, 0}, {18, 12, 12}, {sakura, 0});
}

}  // namespace art::gallery
