// Pillars that carry nothing any more, machinery that still runs, and what the Foreman left in the way.
#include "art/sluice/sluice.h"

namespace art::sluice {
namespace {

using place::Model;

constexpr Material old_stone{stone, 1, Finish::satin}, pale_stone{stone, 2}, dark_stone{stone, 0},
    wood{earth, 1, Finish::satin}, dark_wood{earth, 0}, iron{night, 1, Finish::satin}, brass{gold, 1, Finish::satin},
    copper{earth, 1, Finish::metal}, red{ember, 1, Finish::satin}, seal{neon, 1, Finish::glow}, water{neon, 2},
    foam{cloth, 3}, linen{cloth, 2}, fire{gold, 2, Finish::glow};

void bloom(Model& m, Vec3 at, Vec3 size) { m.puff(sakura, at, size); }
void moss(Model& m, Vec3 at, Vec3 size) { m.puff(leaf, at, size); }

// Higher than the horizon, so it belongs beside the way, never on it.
void pillar_of(Model& m, double high) {
    m.box({0, 0.25, 0}, {0.72, 0.27, 0.60}, old_stone, 0.03);
    m.part().box({0, 0.62, 0}, {0.60, 0.12, 0.50}, pale_stone, 0.03);
    m.part()
        .box({0, high / 2 + 0.7, 0}, {0.46, high / 2, 0.38}, old_stone, 0.03)
        .seams({0, high / 2 + 0.7, 0}, {0.46, high / 2, 0.38}, static_cast<int>(high / 0.62), dark_stone);
    m.part();
    for (const int side : {-1, 1}) {  // light runs up all four sides
        m.box({0, high / 2 + 0.5, side * 0.38}, {0.07, high / 2 - 0.5, 0.015}, seal, 0);
        m.box({side * 0.46, high / 2 + 0.5, 0}, {0.015, high / 2 - 0.5, 0.07}, seal, 0);
    }
}
void pillar(Model& m) {
    pillar_of(m, 3.9);
    m.part().box({0, 4.72, 0}, {0.62, 0.13, 0.52}, pale_stone, 0.03);
    m.part().box({0, 4.98, 0}, {0.76, 0.15, 0.64}, old_stone, 0.03);
    bloom(m, {-0.55, 5.30, 0.1}, {0.74, 0.40, 0.6});
    bloom(m, {0.50, 5.42, 0}, {0.72, 0.42, 0.6});
    bloom(m, {0.0, 5.80, -0.1}, {0.62, 0.38, 0.5});
    bloom(m, {-0.78, 4.70, 0.30}, {0.34, 0.40, 0.3});
    bloom(m, {-0.62, 4.12, 0.36}, {0.20, 0.34, 0.2});
    bloom(m, {0.84, 4.86, 0.28}, {0.30, 0.36, 0.3});
    moss(m, {0.55, 0.30, 0.5}, {0.34, 0.20, 0.2});
}
void broken_pillar(Model& m) {
    pillar_of(m, 1.7);
    m.part().boulder({0.02, 2.42, 0}, 0.50, 7, old_stone);
    moss(m, {-0.34, 2.50, 0.25}, {0.34, 0.20, 0.28});
    moss(m, {-0.52, 2.10, 0.34}, {0.18, 0.34, 0.18});
    moss(m, {0.62, 0.34, 0.45}, {0.32, 0.22, 0.2});
}

// Stands in the channel. Water from a wooden trough, which comes over the wall on that side, turns it.
void wheel(Model& m, int wall_side) {
    constexpr double hub = 1.52, r = 1.45;
    const double turn = -36 * m.moment * wall_side;  // to the next paddle
    for (const double z : {-0.34, 0.34}) {
        m.part().ring({0, hub, z}, {0, 0, 1}, r, 0.07, 20, wood);
        if (z < 0) continue;  // spokes behind spokes are only a tangle
        m.part().ring({0, hub, z}, {0, 0, 1}, r * 0.55, 0.045, 14, wood);
        for (int i = 0; i < 5; i++) {
            const double a = i * 36 + 9 + turn;
            const Vec3 arm = Vec3{sine(a), cosine(a), 0} * r;
            m.part().board(Vec3{0, hub, z} - arm, Vec3{0, hub, z} + arm, {cosine(a), -sine(a), 0}, 0.05, 0.03, wood);
        }
    }
    for (int i = 0; i < 10; i++) {
        const Vec3 out{sine(i * 36 + 27 + turn), cosine(i * 36 + 27 + turn), 0};
        m.part().board(Vec3{0, hub, 0} + out * (r - 0.26), Vec3{0, hub, 0} + out * (r + 0.17), {0, 0, 1}, 0.34, 0.035,
                       dark_wood);
    }
    m.part().drum({0, hub, -0.6}, {0, hub, 0.52}, 0.17, 0.17, iron);
    m.part().drum({0, hub, 0.50}, {0, hub, 0.57}, 0.10, 0.10, brass);
    for (const int x : {-1, 1}) m.part().board({x * 0.75, 0, -0.62}, {0, hub, -0.62}, {1, 0, 0}, 0.09, 0.08, dark_wood);
    m.part().ball({0.02, 0.01, 0.10}, {1.02, 0.03, 0.44}, {neon, 0}).tint();  // where it dips in
    const double ripple = 0.42 + 0.36 * m.moment;
    m.ball({0.02, 0.01, 0.12}, {ripple + 0.14, 0.2, 0.4 * ripple + 0.06}, {neon, 1, Finish::glow})
        .ball({0.02, 0.01, 0.12}, {ripple, 0.2, 0.4 * ripple}, {neon, 0})
        .join();
    const double s = wall_side;
    m.part()
        .box({s * 1.35, 3.22, 0}, {1.05, 0.10, 0.30}, wood)
        .seams({s * 1.35, 3.22, 0}, {1.05, 0.10, 0.30}, 2, dark_wood);
    m.part().box({s * 2.1, 1.6, 0}, {0.08, 1.55, 0.08}, dark_wood);
    m.part().ball({s * 0.30, 3.26, 0}, {0.10, 0.10, 0.24}, water);  // over the lip, onto the paddles
    m.limb({s * 0.24, 3.24, 0.05}, {s * 0.10, 2.95, 0.1}, 0.11, 0.09, water)
        .limb({s * 0.10, 2.95, 0.1}, {s * 0.06, 2.86, 0.12}, 0.12, 0.16, foam);
    moss(m, {s * 2.0, 3.36, 0.15}, {0.42, 0.18, 0.3});
    bloom(m, {s * 1.55, 3.46, 0.1}, {0.40, 0.20, 0.3});
}
void left_wheel(Model& m) { wheel(m, -1); }
void right_wheel(Model& m) { wheel(m, 1); }

void valve(Model& m) {
    m.drum({0, 0, 0}, {0, 0.10, 0}, 0.30, 0.28, iron);
    m.part().drum({0, 0.10, 0}, {0, 0.92, 0}, 0.13, 0.13, brass);
    m.part().drum({0, 0.46, 0}, {0, 0.54, 0}, 0.19, 0.19, iron);
    m.part().drum({0, 0.92, -0.12}, {0, 0.92, 0.24}, 0.15, 0.13, brass);
    m.part().ring({0, 0.92, 0.30}, {0, 0, 1}, 0.40, 0.055, 14, red);
    for (int i = 0; i < 3; i++) {
        const Vec3 arm = Vec3{sine(i * 60 + 20), cosine(i * 60 + 20), 0} * 0.38;
        m.limb(Vec3{0, 0.92, 0.30} - arm, Vec3{0, 0.92, 0.30} + arm, 0.035, 0.035, red);
    }
    m.part().ball({0, 0.92, 0.34}, {0.09, 0.09, 0.06}, brass);
}

// Comes out of the ground and goes back; something always drips.
void pipe(Model& m) {
    for (const int x : {-1, 1}) {
        m.part().drum({x * 0.85, 0, 0}, {x * 0.85, 0.62, 0}, 0.21, 0.21, copper);
        m.limb({x * 0.85, 0.62, 0}, {x * 0.62, 0.86, 0}, 0.21, 0.21, copper, 0.1);
        m.part().drum({x * 0.85, 0, 0}, {x * 0.85, 0.09, 0}, 0.30, 0.30, iron);
        m.part().drum({x * 0.85, 0.48, 0}, {x * 0.85, 0.57, 0}, 0.27, 0.27, iron);
    }
    m.part().drum({-0.62, 0.86, 0}, {0.62, 0.86, 0}, 0.21, 0.21, copper);
    m.part().drum({-0.06, 0.86, 0}, {0.06, 0.86, 0}, 0.28, 0.28, iron);
    const double drop = 0.66 - 0.6 * m.moment;
    m.part().limb({0.3, drop, 0.12}, {0.3, std::max(0.05, drop - 0.14), 0.14}, 0.035, 0.03, water);
    m.part().ball({0.3, 0.03, 0.16}, {0.16 + 0.08 * (m.moment < 0.5), 0.03, 0.13}, water);
    moss(m, {-0.42, 1.06, 0.02}, {0.30, 0.12, 0.2});
}

// The horn section: brass that somebody fitted to the overflow.
void horns(Model& m) {
    m.box({0, 0.16, -0.05}, {0.98, 0.16, 0.34}, old_stone, 0.03)
        .seams({0, 0.16, -0.05}, {0.98, 0.16, 0.34}, 2, dark_stone);
    const double high[4] = {1.75, 2.15, 1.55, 1.15};
    for (int i = 0; i < 4; i++) {
        const double x = i * 0.47 - 0.70, top = high[i];
        m.part().drum({x, 0.3, -0.1}, {x, top, -0.1}, 0.085, 0.085, brass);
        m.limb({x, top, -0.1}, {x, top + 0.14, 0.06}, 0.085, 0.085, brass, 0.04);
        m.part().drum({x, top + 0.12, 0.02}, {x, top + 0.20, 0.40}, 0.09, 0.27, brass);
        m.part().drum({x, top + 0.195, 0.375}, {x, top + 0.20, 0.41}, 0.22, 0.22, {gold, 0});
        m.part().drum({x, 0.56, -0.1}, {x, 0.64, -0.1}, 0.125, 0.125, iron);
    }
    moss(m, {0.80, 0.34, 0.1}, {0.30, 0.14, 0.22});
    bloom(m, {-0.86, 0.34, 0.16}, {0.24, 0.14, 0.2});
}

// Keeps the water warm for whoever lives here. The fire is seen from the front alone.
void boiler(Model& m) {
    for (const int x : {-1, 1}) m.part().box({x * 0.5, 0.10, 0}, {0.14, 0.12, 0.46}, old_stone, 0.03);
    m.part().drum({0, 0.2, 0}, {0, 1.65, 0}, 0.74, 0.70, copper).ball({0, 1.65, 0}, {0.70, 0.42, 0.70}, copper);
    for (const double y : {0.34, 1.02, 1.60}) m.part().drum({0, y, 0}, {0, y + 0.09, 0}, 0.775, 0.77, iron);
    m.part().box({0, 0.66, 0.70}, {0.30, 0.25, 0.09}, iron, 0.04);
    m.part().box({0, 0.66, 0.79}, {0.22, 0.17, 0.02}, fire, 0);
    m.tint();
    for (const int x : {-1, 0, 1}) {  // flames
        const double high = 0.10 + 0.12 * chance(x + 1, static_cast<int>(m.moment * 8 + 0.5), 371);
        m.box({x * 0.14, 0.50 + high / 2, 0.80}, {0.06, high / 2, 0.05}, {ember, 1, Finish::glow}, 0);
    }
    for (const int x : {-1, 0, 1}) m.box({x * 0.12, 0.66, 0.80}, {0.02, 0.2, 0.05}, iron, 0);
    m.join();
    m.part().drum({0, 2.0, -0.1}, {0, 2.75, -0.1}, 0.17, 0.17, iron);
    m.part().drum({0, 2.72, -0.1}, {0, 2.84, -0.1}, 0.25, 0.25, iron);
    for (int i = 0; i < 2; i++) {  // steam, thinner as it rises
        const double up = (m.moment + i) / 2, size = 0.20 * sine(180 * std::min(1.0, up * 0.9 + 0.1));
        if (size > 0.06) m.part().ball({0.25 * up * up, 2.98 + 1.0 * up, -0.1}, {size, size * 0.8, size}, {cloth, 1});
    }
    m.part().drum({0.36, 1.32, 0.60}, {0.39, 1.33, 0.68}, 0.15, 0.15, linen);  // tells how warm
    m.part().limb({0.40, 1.33, 0.70}, {0.47, 1.41, 0.70}, 0.02, 0.02, red);
    m.part()
        .limb({-0.70, 1.3, 0.1}, {-1.06, 1.1, 0.1}, 0.11, 0.11, copper)
        .limb({-1.06, 1.1, 0.1}, {-1.06, 0, 0.1}, 0.11, 0.11, copper);
}

// A sakura that came over the wall.
void wall_sakura(Model& m) {
    constexpr Material bark{earth, 1};
    m.limb({0, 0, -0.1}, {0.1, 1.3, 0}, 0.14, 0.12, bark, 0.05)
        .limb({0.1, 1.3, 0}, {-0.7, 2.2, 0.1}, 0.10, 0.05, bark, 0.05);
    m.limb({0.1, 1.3, 0}, {0.8, 2.1, 0.1}, 0.10, 0.05, bark, 0.05);
    bloom(m, {-1.0, 2.00, 0.2}, {0.62, 0.36, 0.5});
    bloom(m, {0.95, 2.05, 0.2}, {0.64, 0.36, 0.5});
    bloom(m, {0, 2.35, 0.2}, {0.70, 0.40, 0.5});
    bloom(m, {-0.4, 2.80, 0}, {0.60, 0.36, 0.5});
    bloom(m, {0.5, 2.85, 0}, {0.56, 0.34, 0.5});
    bloom(m, {-1.35, 1.50, 0.32}, {0.26, 0.38, 0.24});
    bloom(m, {1.30, 1.55, 0.32}, {0.24, 0.34, 0.24});
}

void barrier(Model& m) {
    for (const int x : {-1, 1}) {
        m.part().board({x * 0.62, 0, 0.18}, {x * 0.62, 0.86, 0}, {1, 0, 0}, 0.04, 0.04, dark_wood);
        m.part().board({x * 0.62, 0, -0.18}, {x * 0.62, 0.86, 0}, {1, 0, 0}, 0.04, 0.04, dark_wood);
    }
    m.part().box({0, 0.70, 0.07}, {0.84, 0.13, 0.035}, {gold, 2}, 0).tint();
    for (int i = -2; i <= 2; i++)
        m.board({i * 0.36 - 0.10, 0.50, 0.1}, {i * 0.36 + 0.10, 0.90, 0.1}, {1, 0, 0}, 0.07, 0.2, {night, 1});
    m.join();
    m.part()
        .box({0.62, 0.90, 0}, {0.07, 0.05, 0.07}, iron)
        .ball({0.62, 1.02, 0}, {0.10, 0.11, 0.10}, m.moment < 0.5 ? Material{ember, 2, Finish::glow} : red);
}

// What the party finds in its bags afterwards: two potions of health, one of mana and a stone of the elements.
void hoard(Model& m) {
    m.box({0, 0.24, 0}, {0.62, 0.24, 0.36}, wood, 0.02).cut().box({0, 0.46, 0}, {0.55, 0.14, 0.29}, wood);
    m.join().seams({0, 0.24, 0}, {0.62, 0.24, 0.36}, 3, dark_wood);
    for (const int x : {-1, 1}) m.part().box({x * 0.46, 0.24, 0.02}, {0.06, 0.245, 0.37}, brass);
    m.part().box({0, 0.36, 0.38}, {0.09, 0.09, 0.03}, brass);
    m.part()
        .box({0, 0.78, -0.42}, {0.62, 0.30, 0.06}, wood, 0.02, -14)
        .seams({0, 0.78, -0.42}, {0.62, 0.3, 0.1}, 3, dark_wood);
    const Ramp juice[3] = {ember, violet, ember};
    for (int i = 0; i < 3; i++) {
        const double x = i * 0.27 - 0.40, z = i == 1 ? 0.02 : 0.06;
        m.part().ball({x, 0.50, z}, {0.13, 0.14, 0.13}, {juice[i], 1, Finish::jelly});
        m.part().drum({x, 0.61, z}, {x, 0.72, z}, 0.05, 0.05, linen).ball({x, 0.74, z}, {0.06, 0.04, 0.06}, wood);
    }
    m.part().boulder({0.40, 0.46, 0.04}, 0.20, 3, {neon, 2, Finish::satin});
}

}  // namespace

const std::vector<place::Thing>& things() {
    static const std::vector<place::Thing> all = {
        {"sluice-pillar", "Sluice pillar", pillar, {0.75, 0.62, 5.4}},
        {"sluice-pillar-broken", "Broken pillar", broken_pillar, {0.75, 0.62, 2.8}},
        {"sluice-sakura", "Sakura over the wall", wall_sakura, {0.2, 0.2, 2.6}},
        {"sluice-wheel-left", "Water wheel on the left", left_wheel, {1.7, 0.6, 3.2}, 6, 0.1},
        {"sluice-wheel-right", "Water wheel on the right", right_wheel, {1.7, 0.6, 3.2}, 6, 0.1},
        {"sluice-valve", "Valve", valve, {0.32, 0.32, 1.3}},
        {"sluice-pipe", "Pipe", pipe, {1.1, 0.28, 1.1}, 5, 0.12},
        {"sluice-horns", "Horns", horns, {1.0, 0.4, 2.4}},
        {"sluice-boiler", "Boiler", boiler, {0.78, 0.78, 2.8}, 6, 0.16},
        {"foreman-barrier", "Barrier", barrier, {0.84, 0.2, 0.9}, 2, 0.6},
        {"foreman-hoard", "Foreman's chest", hoard, {0.62, 0.44, 0.8}}};
    return all;
}

const place::Thing& thing(const std::string& id) {
    for (const place::Thing& t : things())
        if (t.id == id) return t;
    return place::thing(id);
}

}  // namespace art::sluice
