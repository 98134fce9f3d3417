// The four kinds of sakura, all in blossom.
#include "art/place/models.h"

namespace art::place {
namespace {

constexpr Material bark{earth, 1}, furrow{earth, 0};

void branch(Model& m, Vec3 from, Vec3 to, double r1, double r2) { m.limb(from, to, r1, r2, bark, 0.05); }
void bloom(Model& m, Vec3 at, Vec3 size) { m.puff(sakura, at, size); }

void bush(Model& m) {
    branch(m, {0, 0, 0}, {-0.25, 0.5, 0}, 0.05, 0.03);
    branch(m, {0, 0, 0}, {0.28, 0.55, 0.05}, 0.05, 0.03);
    bloom(m, {-0.32, 0.58, 0.05}, {0.40, 0.32, 0.36});
    bloom(m, {0.36, 0.52, 0.10}, {0.38, 0.28, 0.34});
    bloom(m, {0.04, 0.84, -0.10}, {0.40, 0.30, 0.36});
}

void small_tree(Model& m) {
    branch(m, {0, 0, 0}, {0.06, 0.8, 0}, 0.085, 0.06);
    branch(m, {0.06, 0.8, 0}, {-0.3, 1.5, 0}, 0.055, 0.03);
    branch(m, {0.06, 0.8, 0}, {0.35, 1.5, 0.1}, 0.05, 0.03);
    bloom(m, {-0.42, 1.50, 0.10}, {0.46, 0.32, 0.42});
    bloom(m, {0.44, 1.60, 0.12}, {0.44, 0.30, 0.42});
    bloom(m, {0.02, 1.98, -0.05}, {0.50, 0.36, 0.46});
}

void medium_tree(Model& m) {
    branch(m, {0, 0, 0}, {0.12, 1.1, 0}, 0.15, 0.10);
    branch(m, {0, 0.12, 0}, {-0.26, 0, 0.12}, 0.08, 0.03);
    branch(m, {0, 0.12, 0}, {0.24, 0, 0.14}, 0.08, 0.03);
    branch(m, {0.12, 1.1, 0}, {-0.6, 2.0, 0}, 0.085, 0.04);
    branch(m, {0.12, 1.1, 0}, {0.7, 2.1, 0.1}, 0.08, 0.04);
    branch(m, {0.12, 1.1, 0}, {0.1, 2.3, -0.2}, 0.07, 0.04);
    m.streak({-0.06, 0.15, 0.14}, {0.06, 1.0, 0.1}, 0.022, furrow)
        .streak({0.05, 0.3, 0.13}, {0.12, 0.75, 0.11}, 0.02, furrow);
    bloom(m, {-0.95, 1.95, 0.05}, {0.60, 0.36, 0.5});
    bloom(m, {0.95, 2.25, 0.05}, {0.62, 0.38, 0.5});
    bloom(m, {-0.05, 2.35, 0.30}, {0.64, 0.40, 0.5});
    bloom(m, {-0.45, 2.45, -0.1}, {0.50, 0.34, 0.4});
    bloom(m, {-0.45, 2.85, -0.2}, {0.60, 0.40, 0.5});
    bloom(m, {0.40, 3.05, -0.2}, {0.56, 0.38, 0.5});
}

void large_tree(Model& m) {
    branch(m, {0, -0.05, 0}, {0.05, 0.9, 0}, 0.24, 0.17);
    branch(m, {0.05, 0.9, 0}, {0.28, 1.7, 0}, 0.17, 0.13);
    branch(m, {0, 0.15, 0}, {-0.42, -0.02, 0.14}, 0.12, 0.04);
    branch(m, {0, 0.15, 0}, {0.36, -0.02, 0.24}, 0.12, 0.04);
    branch(m, {0.08, 1.15, 0}, {-0.9, 2.3, 0.1}, 0.12, 0.05);
    branch(m, {-0.5, 1.85, 0.05}, {-1.5, 2.2, 0.2}, 0.06, 0.03);
    branch(m, {0.28, 1.7, 0}, {1.15, 2.6, 0.1}, 0.10, 0.05);
    branch(m, {0.28, 1.7, 0}, {0.1, 2.9, -0.2}, 0.10, 0.05);
    for (const auto& [x, low, high] :
         {std::array{-0.13, 0.1, 0.85}, std::array{-0.03, 0.35, 1.3}, std::array{0.06, 0.05, 0.6},
          std::array{0.1, 0.75, 1.5}, std::array{-0.08, 1.0, 1.25}})
        m.streak({x, low, 0.21}, {x + 0.1 * (high - low) + 0.04, high, 0.15}, 0.03, furrow);
    bloom(m, {-1.65, 2.25, 0.1}, {0.72, 0.40, 0.6});
    bloom(m, {-0.65, 2.75, 0.4}, {0.80, 0.46, 0.6});
    bloom(m, {0.55, 2.85, 0.4}, {0.72, 0.42, 0.6});
    bloom(m, {1.55, 2.60, 0.1}, {0.74, 0.42, 0.6});
    bloom(m, {-1.05, 3.25, -0.2}, {0.72, 0.46, 0.6});
    bloom(m, {0.95, 3.40, -0.2}, {0.76, 0.46, 0.6});
    bloom(m, {-0.10, 3.75, -0.3}, {0.78, 0.48, 0.6});
    bloom(m, {0.05, 3.2, 0.1}, {0.70, 0.34, 0.5});
}

}  // namespace

const std::vector<Thing>& trees() {
    static const std::vector<Thing> all = {{"sakura-bush", "Sakura bush", bush, {0.4, 0.35, 1.0}},
                                           {"sakura-small", "Small sakura", small_tree, {0.12, 0.12, 2.2}},
                                           {"sakura-medium", "Sakura", medium_tree, {0.2, 0.2, 3.2}},
                                           {"sakura-large", "Old sakura", large_tree, {0.3, 0.3, 4.0}}};
    return all;
}

}  // namespace art::place
