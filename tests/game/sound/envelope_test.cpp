/*
 * Plays tones on the music bus in small steps of time and checks what the meter reads from them:
 * energy, bass, pulse and a count of samples. The voices, the bus and the meter hang on one sound
 * system, so a step moves the sound first and the meter after it.
 */
#include "game/sound/envelope.h"

#include "tests/engine/sound/listening.h"

namespace game {
namespace {

using engine::Voice;

struct MusicMeterTest : engine::Listening {
    Envelope pass(double seconds, bool playing = true) {
        for (; seconds > 0; seconds -= 0.01) {
            sound.update(0.01);
            meter.update(0.01, playing, gain_db);
        }
        // A step of no time fetches the reading without moving it on.
        return meter.update(0, playing, gain_db);
    }
    double gain_db = -3;
    engine::Bus& bus = sound.bus("Music");
    MusicMeter meter{bus};
};

TEST_F(MusicMeterTest, TellsTheDrumsFromTheTune) {
    Voice drum(sound, "Music"), tune(sound, "Music");
    EXPECT_EQ(pass(0.3).bass, 0);

    tune.play(engine::clip_of(engine::tone(1000, 10, 0.1)), {.loop = true});
    const Envelope calm = pass(0.3);
    EXPECT_GT(calm.energy, 0.3);
    EXPECT_LT(calm.bass, 0.1);

    drum.play(engine::clip_of(engine::tone(90, 0.2, 0.3)));
    // 0.13 s is just over an eighth of a second (0.125 s), so one more sample falls due.
    const Envelope struck = pass(0.13);
    EXPECT_GT(struck.bass, 0.8);
    EXPECT_GT(struck.pulse, 0.8);
    EXPECT_EQ(struck.samples, calm.samples + 1) << "eight a second";
    EXPECT_LT(pass(0.5).pulse, 0.1);
}

TEST_F(MusicMeterTest, TellsTheSameHoweverLoudItIsPlayed) {
    Voice tune(sound, "Music");
    double energy[2];
    for (const int soft : {0, 1}) {
        // First -3 dB, then -12 dB, told to the meter and set on the voice alike; the meter has to
        // take the gain out again.
        gain_db = -3 - 9 * soft;
        tune.set_volume(gain_db);
        tune.play(engine::clip_of(engine::tone(1000, 10, 0.1)), {.loop = true});
        energy[soft] = pass(0.5).energy;
    }
    EXPECT_GT(energy[0], 0.2);
    EXPECT_NEAR(energy[0], energy[1], 0.02);
}

TEST_F(MusicMeterTest, HearsNothingOfWhatIsMuted) {
    Voice drum(sound, "Music");
    drum.play(engine::clip_of(engine::tone(90, 5)), {.loop = true});
    const Envelope muted = pass(0.5, false);
    EXPECT_FALSE(muted.playing);
    EXPECT_EQ(muted.energy, 0);
    EXPECT_GT(muted.samples, 0);
}

}  // namespace
}  // namespace game
