// What people put on the meadow, and what lay there before them.
#include "art/place/models.h"
#include "engine/base/check.h"

namespace art::place {
namespace {

constexpr Material wood{earth, 1, Finish::satin}, dark_wood{earth, 0}, iron{night, 0}, slate{night, 2},
    granite{stone, 1, Finish::satin}, linen{cloth, 2}, brass{gold, 1}, teal{neon, 1, Finish::satin}, fur{gold, 1},
    paper{gold, 2, Finish::glow}, neon_light{neon, 1, Finish::glow};

void lantern_on(Model& m, double post) {
    m.box({0, 0.06, 0}, {0.17, 0.07, 0.17}, granite, 0.03);
    m.part().box({0, post / 2 + 0.05, 0}, {0.045, post / 2, 0.045}, dark_wood);
    if (post > 1) m.part().box({0, post - 0.2, 0}, {0.06, 0.022, 0.06}, neon_light, 0);
    m.part().box({0, post + 0.05, 0}, {0.20, 0.03, 0.20}, wood);
    m.part().box({0, post + 0.30, 0}, {0.155, 0.22, 0.155}, paper, 0);
    m.part();
    for (const int x : {-1, 1})
        for (const int z : {-1, 1}) m.box({x * 0.16, post + 0.30, z * 0.16}, {0.022, 0.22, 0.022}, dark_wood, 0.005);
    m.roof({0, post + 0.53, 0}, 0.30, 0.30, 0.22, slate);
    m.part().ball({0, post + 0.75, 0}, {0.05, 0.05, 0.05}, brass);
}
void lantern(Model& m) { lantern_on(m, 1.5); }
void low_lantern(Model& m) { lantern_on(m, 0.2); }

void bench(Model& m) {
    for (int i = 0; i < 3; i++) m.part().box({0, 0.46, i * 0.17 - 0.17}, {0.85, 0.03, 0.06}, wood);
    for (int i = 0; i < 2; i++) m.part().box({0, 0.70 + i * 0.17, -0.27 - i * 0.03}, {0.85, 0.065, 0.025}, wood);
    for (const int x : {-1, 1}) {
        m.part().box({x * 0.68, 0.22, 0.1}, {0.035, 0.22, 0.04}, iron);
        m.part().box({x * 0.68, 0.45, -0.30}, {0.035, 0.47, 0.03}, iron);
        m.part().box({x * 0.80, 0.66, -0.02}, {0.035, 0.03, 0.24}, dark_wood);
        m.part().box({x * 0.80, 0.55, 0.18}, {0.03, 0.10, 0.03}, iron);
    }
}

// Somebody sleeps on it.
void cat_bench(Model& m) {
    bench(m);
    const Vec3 at{-0.3, 0.48, 0.02};
    m.part()
        .ball(at + Vec3{0, 0.10, 0}, {0.20, 0.11, 0.12}, fur)
        .ball(at + Vec3{-0.17, 0.12, 0.05}, {0.09, 0.085, 0.085}, fur);
    for (const double x : {-0.22, -0.12}) m.roof(at + Vec3{x, 0.18, 0.04}, 0.035, 0.03, 0.07, fur);
    m.part().limb(at + Vec3{0.18, 0.05, 0.04}, at + Vec3{0, 0.04, 0.13}, 0.035, 0.03, {gold, 2});
}

void fence(Model& m) {
    for (const double y : {0.30, 0.60}) m.part().box({0, y, 0}, {0.5, 0.045, 0.025}, wood);
    for (const int x : {-1, 1}) {
        m.part().box({x * 0.44, 0.38, 0}, {0.055, 0.40, 0.055}, wood, 0.02);
        m.part().box({x * 0.44, 0.80, 0}, {0.075, 0.025, 0.075}, {earth, 2, Finish::satin});
    }
}

void sign(Model& m) { signpost(m, 1); }

void stall(Model& m) {
    for (const int x : {-1, 1}) {
        m.part().box({x * 1.05, 0.98, 0.42}, {0.04, 0.98, 0.04}, dark_wood);
        m.part().box({x * 1.05, 1.10, -0.42}, {0.04, 1.10, 0.04}, dark_wood);
        m.part().ball({x * 0.8, 1.72, 0.5}, {0.09, 0.11, 0.09}, paper);
    }
    m.part().box({0, 0.42, 0.30}, {1.10, 0.40, 0.20}, wood).seams({0, 0.42, 0.30}, {1.10, 0.40, 0.20}, 5, dark_wood);
    m.part().box({0, 0.86, 0.32}, {1.18, 0.04, 0.28}, {earth, 2, Finish::satin});
    for (int i = 0; i < 9; i++) {  // the awning, one strip of cloth at a time: long before the ridge, short behind it
        const double x = (i - 4) * 0.285;
        const Material cloth = i % 2 ? linen : teal;
        m.part()
            .box({x, 2.22, 0.12}, {0.146, 0.03, 0.56}, cloth, 0, 24)
            .box({x, 2.31, -0.54}, {0.146, 0.03, 0.20}, cloth, 0, -40);
        for (const double z : {0.62, -0.68}) m.ball({x, z > 0 ? 1.97 : 2.14, z}, {0.145, 0.12, 0.08}, cloth);
    }
    constexpr Ramp fruit[4] = {ember, gold, leaf, sakura};
    for (int i = 0; i < 4; i++) {
        const double x = i * 0.55 - 0.85;
        m.part().box({x, 0.98, 0.34}, {0.22, 0.08, 0.18}, dark_wood);
        for (int k = 0; k < 5; k++)
            m.part().ball({x - 0.13 + k % 3 * 0.13, 1.07 + k / 3 * 0.05, 0.42 - k / 3 * 0.12}, {0.075, 0.075, 0.075},
                          {fruit[i], 1, Finish::satin});
    }
}

void rock(Model& m) { m.boulder({0, 0.10, 0}, 0.44, 1, granite).boulder({-0.44, 0.04, 0.2}, 0.18, 10, granite); }
void stones(Model& m) { m.boulder({-0.12, 0.06, 0}, 0.30, 5, granite).boulder({0.26, 0.04, 0.12}, 0.2, 12, granite); }

void green_bush(Model& m) {
    m.puff(leaf, {-0.30, 0.28, 0}, {0.36, 0.28, 0.32});
    m.puff(leaf, {0.32, 0.24, 0.05}, {0.34, 0.25, 0.30});
    m.puff(leaf, {0.02, 0.22, 0.26}, {0.32, 0.22, 0.26});
    m.puff(leaf, {-0.04, 0.26, -0.28}, {0.32, 0.26, 0.28});
    m.puff(leaf, {0.02, 0.46, -0.04}, {0.36, 0.27, 0.34});
}

void planter(Model& m) {
    m.box({0, 0.17, 0}, {0.46, 0.17, 0.2}, wood).seams({0, 0.17, 0}, {0.46, 0.17, 0.2}, 3, dark_wood);
    m.part().box({0, 0.35, 0}, {0.49, 0.025, 0.23}, {earth, 2, Finish::satin});
    for (int i = 0; i < 3; i++) m.puff(leaf, {i * 0.3 - 0.3, 0.44, 0}, {0.2, 0.12, 0.17});
    for (int i = 0; i < 7; i++) {
        const Ramp ramp = i % 3 == 0 ? cloth : i % 3 == 1 ? sakura : gold;
        m.part().ball({i * 0.13 - 0.39, 0.56 + 0.05 * (i % 2), 0.1 - 0.14 * (i % 2)}, {0.055, 0.05, 0.05},
                      {ramp, 2, Finish::satin});
    }
}

void stepping_stones(Model& m) {
    for (int i = 0; i < 3; i++)
        m.part().ball({i % 2 ? 0.34 : -0.3, -0.05, 0.28 + i * 0.52}, {0.32, 0.055, 0.22}, {stone, 2, Finish::satin});
}

}  // namespace

const std::vector<Thing>& props() {
    static const std::vector<Thing> all = {{"lantern", "Lantern", lantern, {0.17, 0.17, 2.4}},
                                           {"lantern-low", "Low lantern", low_lantern, {0.2, 0.2, 1.1}},
                                           {"bench", "Bench", bench, {0.85, 0.3, 0.5}},
                                           {"bench-cat", "Cat on a bench", cat_bench, {0.85, 0.3, 0.5}},
                                           {"fence", "Fence", fence, {0.5, 0.07, 0.85}},
                                           {"sign", "Signpost", sign, {0.56, 0.1, 1.6}, 1, 0, "SLUICE"},
                                           {"stall", "Market stall", stall, {1.15, 0.5, 2.4}},
                                           {"planter", "Flower box", planter, {0.48, 0.22, 0.5}},
                                           {"rock", "Rock", rock, {0.4, 0.4, 0.4}},
                                           {"stones", "Stones", stones, {0.35, 0.2, 0.25}},
                                           {"bush", "Bush", green_bush, {0.5, 0.3, 0.7}},
                                           {"stepping-stones", "Stepping stones", stepping_stones, {}}};
    return all;
}

const Thing& thing(const std::string& id) {
    for (const auto* kind : {&props(), &landmarks(), &trees()})
        for (const Thing& t : *kind)
            if (t.id == id) return t;
    engine::check(false, "nothing is called " + id);
    return props().front();
}

}  // namespace art::place
