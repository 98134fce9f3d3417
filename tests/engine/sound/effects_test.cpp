/*
 * Plays known tones through one effect at a time on a bus and measures what comes out. The fixture
 * owns the bus and a voice that plays into it; a test adds an effect, listens, and removes it by
 * the number that add() gave. Levels are compared in decibels or as peaks, with room for what the
 * measuring itself gets wrong.
 */
#include "tests/engine/sound/listening.h"

namespace engine {

struct Effects : Listening {
    // The level of a tone behind an effect, as a share of what goes in, and the pitch.
    std::pair<double, double> pass(const Effect& effect, double hertz) {
        const int number = bus.add(effect);
        voice.play(clip_of(tone(hertz, 1)));
        // The first 0.3 s are thrown away, so that the effect has settled before it is measured.
        // The tone has a level of 0.5, so dividing by that makes 0 dB mean unchanged.
        listen(0.3);
        const std::vector<float> heard_then = listen(0.3);
        voice.stop();
        bus.remove(number);
        return {to_db(level(heard_then) / 0.5), pitch(heard_then)};
    }

    Bus& bus = sound.bus("Effects");
    Voice voice{sound, "Effects"};
};

TEST_F(Effects, FiltersLetThePitchesPassThatTheyShould) {
    Equalizer bright;
    bright.gain_db = {-12, 0, 0, 0, 0, 0, 0, 5, 0, 0};
    // 4000 Hz lies two octaves above the edge at 1000 and 250 Hz two octaves below, so -24 dB
    // means a slope of 12 dB an octave.
    const struct {
        const char* name;
        Effect effect;
        double hertz, db;
    } rows[] = {
        {"open low-pass", LowPass{}, 1000, 0},
        {"low-pass at its edge", LowPass{1000}, 1000, -3},
        {"low-pass above", LowPass{1000}, 4000, -24},
        {"open high-pass", HighPass{}, 1000, 0},
        {"high-pass below", HighPass{1000}, 250, -24},
        {"flat equaliser", Equalizer{}, 500, 0},
        {"cut band", bright, 31, -12},
        {"raised band", bright, 4000, 5},
        {"band between", bright, 500, 0},
    };
    for (const auto& row : rows) EXPECT_NEAR(pass(row.effect, row.hertz).first, row.db, 0.7) << row.name;
}

TEST_F(Effects, ShiftsThePitchAndKeepsTheSpeed) {
    for (const double factor : {0.5, 0.8, 1.0, 1.25, 2.0}) {
        const auto [db, hertz] = pass(PitchShift{factor}, 440);
        // Over 0.3 s one wave more or less is 3.3 Hz, so the pitch cannot be told much more finely
        // than this.
        EXPECT_NEAR(hertz, 440 * factor, 6) << factor;
        EXPECT_NEAR(db, 0, 1) << factor;
    }
    // No seam is heard, nor the change itself.
    const int shift = bus.add(PitchShift{});
    voice.play(clip_of(tone(440, 9)));
    float last = listen(0.1).back();
    for (const double factor : {1.25, 1.0, 0.8, 2.0}) {
        bus.change(shift, PitchShift{factor});
        const std::vector<float> shifted = listen(0.5);
        // The steepest step of a sine at this pitch, with a fifth to spare. Starting from the last
        // sample heard includes the seam where the factor changed.
        EXPECT_LT(largest_step(shifted, last), 1.2 * 2 * std::numbers::pi * 440 * factor / sound_rate * 0.5) << factor;
        last = shifted.back();
    }
}

TEST_F(Effects, EchoesOnceOrAgainAndAgain) {
    const ClipRef knock = clip_of(tone(500, 0.01, 0.5));
    const auto echoes = [&](double feedback_db) {
        const int echo = bus.add(Echo{.seconds = 0.1, .level_db = -6.02, .feedback_db = feedback_db});
        listen(0.05);
        voice.play(knock);
        const std::vector<float> after = listen(0.35);
        bus.remove(echo);
        std::vector<double> peaks;
        // At 48000 samples a second, 4800 are the 0.1 s between echoes, and 480 cover the 0.01 s
        // that the knock lasts.
        for (const std::size_t at : {0u, 4800u, 9600u, 14400u})
            peaks.push_back(*std::max_element(after.begin() + at, after.begin() + at + 480));
        return peaks;
    };
    using testing::DoubleNear;
    using testing::ElementsAre;
    // -80 dB has to mean no feedback at all, since the later peaks must be exactly 0. Below, -6.02
    // dB halves the echo at every round.
    EXPECT_THAT(echoes(-80), ElementsAre(DoubleNear(0.5, 0.01), DoubleNear(0.25, 0.01), 0, 0));
    EXPECT_THAT(echoes(-6.02), ElementsAre(DoubleNear(0.5, 0.01), DoubleNear(0.25, 0.01), DoubleNear(0.125, 0.01),
                                           DoubleNear(0.0625, 0.01)));
}

TEST_F(Effects, AnAnalyserTellsHowLoudEachPitchIs) {
    const int analyser = bus.add(Analyser{.size = 2048});
    EXPECT_EQ(bus.spectrum(analyser).loudest(20, 20000).left, 0);
    voice.play(clip_of(tone(1500, 1)));
    EXPECT_NEAR(level(listen(0.1)), 0.5, 0.01);  // untouched
    const Spectrum spectrum = bus.spectrum(analyser);
    EXPECT_NEAR(spectrum.loudest(1400, 1600).left, 0.5, 0.01);
    EXPECT_NEAR(spectrum.loudest(1400, 1600).right, 0.5, 0.01);
    EXPECT_LT(spectrum.loudest(20, 1300).left, 0.001);
    EXPECT_LT(spectrum.loudest(1700, 20000).left, 0.001);
    bus.remove(analyser);
    // Asking for an effect that was removed gives a silent spectrum, not an error.
    EXPECT_EQ(bus.spectrum(analyser).loudest(20, 20000).left, 0);
}

}  // namespace engine
