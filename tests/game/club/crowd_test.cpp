#include "game/club/crowd.h"

namespace game {
namespace {

constexpr DanceRules rules{
    .least_energy = 0.1, .bass_rise = 0.25, .pulse_rise = 0.5, .pause = 0.5, .lowest = 0.1, .highest = 0.3};

struct CrowdTest : testing::Test {
    // A new measure of the music, and then as many frames as fit into the time.
    void hear(double bass, double seconds, double energy = 0.5, bool playing = true) {
        music = {.energy = energy, .bass = bass, .playing = playing, .samples = music.samples + 1};
        pass(seconds);
    }
    void pass(double seconds) {
        for (int i = 0; i < seconds * 64; ++i) crowd.update(1.0 / 64, music, still);
    }
    bool hops(std::size_t dancer) const { return crowd.step(dancer).pose != Crowd::Pose::rest; }

    Crowd crowd{rules,
                {{.name = "Mop", .number = 0, .delay = 0, .duration = 0.25},
                 {.name = "Kettle", .number = 1, .delay = 0.125, .duration = 0.5}}};
    Envelope music;
    bool still = false;
};

TEST_F(CrowdTest, EachHopsInItsOwnWayAfterABeat) {
    hear(0.25, 0.0625);
    EXPECT_TRUE(hops(0));
    EXPECT_FALSE(hops(1));
    double highest = 0;
    for (int i = 0; i < 16; ++i) {
        pass(1.0 / 64);
        highest = std::max(highest, crowd.step(0).lift);
    }
    EXPECT_GE(highest, rules.lowest * 0.95);
    EXPECT_LE(highest, rules.highest);
    EXPECT_FALSE(hops(0));
    EXPECT_EQ(crowd.step(1).pose, Crowd::Pose::up);
    pass(0.25);
    EXPECT_EQ(crowd.step(1).pose, Crowd::Pose::down);
    pass(0.25);
    EXPECT_FALSE(hops(1));  // and the same measure was no second beat
}

TEST_F(CrowdTest, OnlyABeatMakesThemHop) {
    struct Case {
        const char* what;
        double before, bass, energy;
        bool playing, still, hops;
    };
    constexpr Case cases[] = {{"a rise that just suffices", 0.25, 0.5, 0.5, true, false, true},
                              {"a smaller one", 0.25, 0.45, 0.5, true, false, false},
                              {"too quiet", 0, 0.5, 0.1, true, false, false},
                              {"silence", 0, 0.5, 0.5, false, false, false},
                              {"who wants no motion", 0, 0.5, 0.5, true, true, false}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        still = true;
        hear(each.before, 1);  // whatever was, has ended
        still = each.still;
        hear(each.bass, 0.0625, each.energy, each.playing);
        EXPECT_EQ(hops(0), each.hops);
    }
}

TEST_F(CrowdTest, BeatsInQuickSuccessionAreOneAndSilenceEndsWhatHasNotBegun) {
    hear(0.25, 0.3);
    hear(0.5, 0.0625);
    EXPECT_FALSE(hops(0));
    hear(0, 0.5);
    EXPECT_FALSE(hops(1));
    hear(0.5, 0.0625);
    EXPECT_TRUE(hops(0));
    hear(0, 0.0625, 0, false);
    EXPECT_TRUE(hops(0));  // it can't stay in the air
    pass(0.2);
    EXPECT_FALSE(hops(1));
}

}  // namespace
}  // namespace game
