#include <gtest/gtest.h>

#include "game/hud/medallion.h"
#include "game/hud/vitals.h"

namespace game {
namespace {

PortraitPolicy policy() {
    const auto loaded = PortraitPolicy::load(engine::FolderPackage({"data"}));
    EXPECT_TRUE(loaded) << loaded.error();
    return *loaded;
}

TEST(VitalsTest, SayWhatIsLeftAndWhatIsNotKnown) {
    struct Case {
        const char *state, *text;
        double ratio;
    };
    for (const Case& c : std::vector<Case>{{R"({"health":250,"maxHealth":200})", "200", 1},
                                           {R"({"health":0.2,"maxHealth":100})", "1", 0.002},
                                           {R"({"health":-3,"maxHealth":100})", "0", 0},
                                           {R"({"health":5,"maxHealth":0})", "—", 0},
                                           {R"({"health":"5","maxHealth":100})", "—", 0},
                                           {R"({"health":1e9,"maxHealth":1e9})", "999999", 1},
                                           {"null", "—", 0}}) {
        const Vitals vitals = Vitals::read(*engine::parse_json(c.state), {.level = -2, .experience = -1}, policy());
        EXPECT_EQ(label(vitals.hp, policy().largest_number), c.text) << c.state;
        EXPECT_DOUBLE_EQ(vitals.hp.ratio(), c.ratio) << c.state;
        EXPECT_EQ(vitals.level, 1);
        EXPECT_EQ(vitals.experience, 0);
    }
}

TEST(MedallionTest, HealthRisesOnTheLeftAndManaOnTheRight) {
    const PortraitPolicy rules = policy();
    const auto lit = [&](double health, double mana) {
        const engine::Image ring = draw_medallion(rules, health, mana);
        int left = 0, right = 0;
        for (int y = 0; y < ring.height; ++y)
            for (int x = 0; x < ring.width; ++x) {
                const std::uint8_t* pixel = ring.at(x, y);
                const bool red = pixel[0] > pixel[2] + 60, violet = pixel[2] > pixel[1] + 60;
                (x < ring.width / 2 ? left : right) += red || violet;
            }
        return std::pair(left, right);
    };
    const auto [all_left, all_right] = lit(1, 1);
    EXPECT_NEAR(all_left, all_right, 4);
    EXPECT_EQ(lit(0, 0), std::pair(0, 0));
    const auto [half, none_lit] = lit(0.5, 0);
    EXPECT_NEAR(half, all_left / 2, 8);
    EXPECT_EQ(none_lit, 0);
}

}  // namespace
}  // namespace game
