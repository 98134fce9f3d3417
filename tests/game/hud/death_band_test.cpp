#include "game/hud/death_band.h"

#include "game/ui/interface.h"
#include "tests/support/feature_test.h"

namespace game {
namespace {

struct DeathBandTest : FeatureTest {
    DeathBandTest() { band.lay_out(HudSpace::of(game.services().display, interface->theme)); }
    void pass(bool fallen, double seconds) {
        band.update(fallen, 0);
        band.update(fallen, seconds);
        game.player.frame();
    }
    // How much darker than its surroundings the middle of the screen is.
    float strength() {
        const engine::Control* words = game.services().ui.find(caption);
        return words ? words->parent()->opacity() : -1;
    }

    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    const DeathPolicy policy = *DeathPolicy::load(package);
    const std::string caption = policy.title + "\n" + policy.caption + "\n" + policy.back;
    DeathBand band{game.services().ui, interface->theme, policy};
};

TEST_F(DeathBandTest, FadesInAfterEachFall) {
    pass(false, 1);
    EXPECT_EQ(strength(), -1) << "not there";
    for (const char* fall : {"first", "second"}) {
        pass(true, policy.fade_delay);
        EXPECT_EQ(strength(), 0) << fall;
        pass(true, policy.fade_seconds / 2);
        EXPECT_FLOAT_EQ(strength(), 0.75f) << fall;
        pass(false, 0);
        EXPECT_EQ(strength(), -1) << fall;
    }
}

TEST_F(DeathBandTest, IsAsHighAsTheWindowAsks) {
    const struct {
        int window;
        double band;  // pixels of the screen
    } cases[] = {{360, 132.6}, {720, 204}, {1080, 275.4}};
    for (const auto& [window, high] : cases) {
        game.player.set_screen({.width = 2 * window, .height = window});
        band.lay_out(HudSpace::of(game.services().display, interface->theme));
        pass(true, 2);
        const engine::Control* words = game.services().ui.find(caption);
        ASSERT_TRUE(words) << window;
        EXPECT_NEAR(words->global_rect().height * game.services().display.scale(), high, 0.1) << window;
    }
}

TEST_F(DeathBandTest, LeavesTheChatInSight) {
    const auto bottom = [this] {
        const engine::Control* words = game.services().ui.find(caption);
        return words ? words->global_rect().bottom() : 0;
    };
    pass(true, 2);
    EXPECT_EQ(bottom(), 462);
    band.end_above(415);
    pass(true, 2);
    EXPECT_EQ(bottom(), 415);
    band.end_above(200);
    pass(true, 2);
    EXPECT_EQ(bottom(), 0) << "there is no room for it";
}

TEST_F(DeathBandTest, SaysWhereOneComesBack) {
    pass(true, 2);
    EXPECT_TRUE(game.player.sees(policy.back));
    band.say_return("Returning to Tamrik Corp…");
    EXPECT_TRUE(game.player.sees("Returning to Tamrik Corp…"));
    EXPECT_FALSE(game.player.sees(policy.back));
}

TEST_F(DeathBandTest, ClosesWhatMayBeClosed) {
    engine::Ui& ui = game.services().ui;
    auto &draft = ui.add<engine::Window>(), &question = ui.add<engine::Window>();
    draft.on_close_request = [&] { question.show(); };
    draft.show();
    pass(true, 0);
    EXPECT_EQ(ui.top_window(), &draft);
}

}  // namespace
}  // namespace game
