/*
 * Plays a song on a staged radio and checks that the panel names it, and that its button makes the
 * connection ask again at once.
 */
#include "extras/reserve/audio_panel.h"

#include "tests/game/radio/radio_stage.h"

namespace reserve {
namespace {

struct AudioPanelTest : game::RadioStage {
    void pass(double time) {
        // The tuner goes before the panel, so the panel shows the state of this same step.
        for (; time > 0; time -= 0.05) {
            screen->player.wait(0.05);
            connection->update();
            tuner.update(0.05);
            panel.update();
        }
    }

    const std::unique_ptr<game::Interface> interface = *game::Interface::open(screen->services());
    game::SongMarks marks;
    game::MapPlaylist place{screen->services(), *connection, marks};
    game::RadioTuner tuner{screen->services(), *connection, preferences, tuning, place};
    AudioPanel panel{screen->services(), *interface, *connection, preferences, tuner};
};

TEST_F(AudioPanelTest, TellsWhatTheRadioPlaysAndStartsItAnew) {
    panel.open();
    EXPECT_TRUE(screen->player.sees("Connect to hear map music and server radio."));
    tracks[0]["title"] = "First light";
    say({{"decks", {deck(400, 12)}}});
    ASSERT_TRUE(tuner.tune_in());
    pass(0.5);
    EXPECT_TRUE(screen->player.sees("On air · First light"));
    // Counted just before the click: exactly one more request within half a second can only come
    // from the button.
    const int asked = polls;
    screen->player.click("Retry audio");
    pass(0.5);
    EXPECT_EQ(polls, asked + 1) << "without waiting for its turn";
}

}  // namespace
}  // namespace reserve
