/*
 * Plays voices, buses and clips into memory and checks what is heard, when voices end and which
 * files can be read. Time passes through listen() alone, so positions and ends can be worked out
 * in advance. Many tests compare the largest step between two samples with that of the pure tone,
 * because a click shows up as a larger one.
 */
#include <fstream>

#include "engine/sound/decoder.h"
#include "tests/engine/sound/listening.h"

namespace engine {

using testing::Each;

// A sine is steepest where it crosses zero; at 48000 samples a second this comes to about 0.029.
const double tone_step = 2 * std::numbers::pi * 440 / sound_rate * 0.5;  // the largest of a half-loud 440 Hz tone

TEST_F(Listening, PlaysAClipAtItsLevelAndPitchOnceAndTellsItsEnd) {
    struct Case {
        int rate;
        double speed, volume, pitch, level;
    };
    // Speed changes the pitch with it, so 440 Hz is heard as 880 at speed 2. -6.02 dB halves the
    // level, and 4 dB raise 0.5 by 1.585 to 0.792. The clip's own rate must not change what is
    // heard.
    for (const Case& row : {Case{48000, 1, 0, 440, 0.5},
                            {24000, 1, 0, 440, 0.5},
                            {48000, 2, -6.02, 880, 0.25},
                            {44100, 0.5, 4, 220, 0.792}}) {
        SCOPED_TRACE(testing::Message() << row.rate << " Hz at speed " << row.speed);
        Voice voice(sound);
        int ends = 0;
        const Connection ending = voice.finished.connect([&] { ++ends; });
        voice.set_speed(row.speed);
        voice.set_volume(row.volume);
        voice.play(clip_of(tone(440, 0.5, 0.5, row.rate), row.rate));
        const std::vector<float> whole = listen(0.2);
        // Leaves out the first 10 ms, in which the voice starts.
        const std::span steady = std::span(whole).subspan(480);
        EXPECT_NEAR(pitch(steady), row.pitch, 10);
        EXPECT_NEAR(level(steady), row.level, 0.01);
        // Positions count seconds of the clip, not of listening: 0.2 s at speed 2 is 0.4.
        EXPECT_NEAR(voice.position(), 0.2 * row.speed, 0.001);
        EXPECT_EQ(ends, 0);
        // Goes 0.02 s past the end. At speed 2 the clip lasts 0.25 s, and 0.2 heard before with
        // 0.07 now make 0.27.
        listen(0.5 / row.speed - 0.18);
        EXPECT_EQ(ends, 1);
        EXPECT_FALSE(voice.playing());
        EXPECT_THAT(listen(0.05), Each(0.f));
    }
}

TEST_F(Listening, NeverClicks) {
    const ClipRef clip = clip_of(tone(440, 0.7003));  // ends in the middle of a wave
    Voice voice(sound);
    // The order matters, since each change acts on what the one before it left: there is nothing
    // to resume without the pause. The odd times fall within a wave, as 0.1234 s is 54.3 waves in,
    // where a bare jump would be heard.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"start", [&] { voice.play(clip); }},
        {"stolen", [&] { voice.play(clip, {.from = 0.1234}); }},
        {"seek", [&] { voice.seek(0.3003); }},
        {"pause", [&] { voice.set_paused(true); }},
        {"resume", [&] { voice.set_paused(false); }},
        {"volume", [&] { voice.set_volume(-20); }},
        {"louder", [&] { voice.set_volume(0); }},
        {"mute", [&] { sound.master().set_muted(true); }},
        {"unmute", [&] { sound.master().set_muted(false); }},
        {"stop", [&] { voice.stop(); }},
        {"start within", [&] { voice.play(clip, {.from = 0.5003}); }},
        {"end", [] {}},
    };
    float last = 0;
    for (const auto& [what, change] : cases) {
        change();
        // From 0.5003 the clip has 0.2 s left, of which the last case hears the remaining 0.15 and
        // then silence.
        const std::vector<float> heard_then = listen(what == std::string_view("end") ? 0.3 : 0.0503);
        EXPECT_LT(largest_step(heard_then, last), 1.4 * tone_step) << what;
        last = heard_then.back();
    }
    EXPECT_EQ(last, 0);
}

TEST_F(Listening, WhatIsTooLoudTogetherBendsInsteadOfBeingCut) {
    // Two clips of one constant value simply add up. 0.35 twice stays 0.7, but 0.55 and 0.9 twice
    // would give 1.1 and 1.8, which must be bent to below 1 and still keep their order.
    const auto together = [this](double each) {
        const ClipRef clip = clip_of(std::vector(4800, static_cast<std::int16_t>(32767 * each)));
        Voice one(sound), other(sound);
        one.play(clip), other.play(clip);
        return listen(0.05).back();
    };
    EXPECT_NEAR(together(0.35), 0.7, 0.001);
    const float loud = together(0.55), louder = together(0.9);
    EXPECT_GT(loud, 0.9);
    EXPECT_GT(louder, loud);
    EXPECT_LT(louder, 1);
}

TEST_F(Listening, LoopsWithoutAGap) {
    Voice voice(sound);
    // The loop from 0.1 to 0.3 s holds 96 whole waves, so its ends fit together and a seam could
    // come only from the playing.
    voice.play(clip_of(tone(480, 0.3)), {.loop = true, .loop_from = 0.1});
    const std::vector<float> looped = listen(1);
    EXPECT_NEAR(pitch(looped), 480, 1);
    EXPECT_LT(largest_step(looped), 1.2 * tone_step);
    // Looks at 10 ms at a time, so that even a short gap shows as a dip.
    for (std::size_t at = 480; at + 480 < looped.size(); at += 480)
        EXPECT_NEAR(level(std::span(looped).subspan(at, 480)), 0.5, 0.02) << at;
    EXPECT_NEAR(voice.position(), 0.2, 0.001);  // 0.3, and then 3.5 rounds of 0.2
    EXPECT_TRUE(voice.playing());
}

TEST_F(Listening, FadesEvenlyInDecibels) {
    Voice voice(sound);
    voice.set_volume(-40);
    voice.play(clip_of(tone(480, 3)));
    voice.set_volume(0, 1);
    listen(0.495);
    // Half way from -40 to 0 dB is -20, a tenth of the tone's level. A fade that was even in
    // amplitude would already be near half of it.
    EXPECT_NEAR(to_db(level(listen(0.01))), to_db(0.5) - 20, 0.5);
    listen(0.51);
    EXPECT_NEAR(level(listen(0.1)), 0.5, 0.01);
    int ends = 0;
    const Connection ending = voice.finished.connect([&] { ++ends; });
    voice.stop(0.2);
    EXPECT_TRUE(voice.playing());
    listen(0.25);
    EXPECT_FALSE(voice.playing());
    EXPECT_EQ(ends, 0);  // it was ended
    EXPECT_THAT(listen(0.05), Each(0.f));
}

TEST_F(Listening, BusesSendToEarlierOnesWithLevelAndMute) {
    Bus& music = sound.bus("Music");
    Bus& deck = sound.bus("Deck");
    deck.send_to(music);
    // The same name gives the same bus, and the reference still holds after another bus was made.
    EXPECT_EQ(&sound.bus("Music"), &music);
    Voice voice(sound, "Deck");
    voice.play(clip_of(tone(480, 9)));
    // The first 0.02 s are left out, while a change of level is still under way.
    const auto now = [&] { return listen(0.02), level(listen(0.05)); };
    EXPECT_NEAR(now(), 0.5, 0.01);
    music.set_volume(-20);
    deck.set_volume(-6.02);
    // Both levels count: 0.5 is divided by 10 for the music and halved for the deck, which gives
    // 0.025.
    EXPECT_NEAR(now(), 0.025, 0.001);
    music.set_muted(true);
    EXPECT_EQ(now(), 0);
    music.set_muted(false);
    EXPECT_NEAR(now(), 0.025, 0.001);
}

TEST_F(Listening, EffectsGoByTheirNumber) {
    Bus& bus = sound.bus("Effects");
    Voice voice(sound, "Effects");
    voice.play(clip_of(tone(480, 9, 0.9)));
    const auto now = [&] { return listen(0.3), level(listen(0.05)); };
    // With a ratio of 1000 hardly anything rises above the threshold, so the level heard tells
    // which compressors are at work. With both, the lower threshold wins.
    const int first = bus.add(Compressor{.threshold_db = -20, .ratio = 1000});
    const int second = bus.add(Compressor{.threshold_db = -40, .ratio = 1000});
    EXPECT_NEAR(to_db(now()), -40, 1.5);
    bus.remove(second);
    // Removing a number that is gone does nothing, and the first effect keeps its number without
    // the second.
    bus.remove(second);
    EXPECT_NEAR(to_db(now()), -20, 1.5);
    bus.change(first, Compressor{.threshold_db = -10, .ratio = 1000});
    EXPECT_NEAR(to_db(now()), -10, 1.5);
    bus.remove(first);
    EXPECT_NEAR(now(), 0.9, 0.01);
}

TEST_F(Listening, ManyVoicesAndNoneLeft) {
    const ClipRef clip = clip_of(tone(480, 0.1, 0.01));
    std::deque<Voice> voices;
    for (int i = 0; i < most_voices + 3; ++i) voices.emplace_back(sound).play(clip);
    // Equal tones started together add up, so this level shows that the three voices beyond the
    // limit are not heard.
    EXPECT_NEAR(level(listen(0.08)), 0.01 * most_voices, 0.02);
    const std::weak_ptr<const Clip> kept = clip;
    // The last listener frees every voice, in the middle of the news.
    const Connection ending = voices.front().finished.connect([&] { voices.clear(); });
    listen(0.05);
    EXPECT_TRUE(voices.empty());
    // Gives the sound time to let go of the clips of voices that are gone.
    listen(0.02);
    EXPECT_EQ(kept.use_count(), 1);  // nothing holds it but this test
}

TEST_F(Listening, ReadsWavAndRefusesTheRest) {
    const auto wav = [](int kind, int channels, int rate, int bits, std::string_view samples) {
        std::string file = "RIFF....WAVEfmt ";
        const auto put = [&](std::uint32_t number, int bytes) {
            // Writes the lowest byte first, as WAV files have their numbers.
            for (; bytes > 0; --bytes, number >>= 8) file += static_cast<char>(number);
        };
        put(16, 4), put(kind, 2), put(channels, 2), put(rate, 4), put(rate * channels * bits / 8, 4);
        put(channels * bits / 8, 2), put(bits, 2);
        // A part that the reader does not know, to be skipped. Its length is 1 but two bytes
        // follow, because parts of such a file are filled up to an even length.
        file += "junk";
        put(1, 4);
        file += std::string(2, 'x') + "data";
        put(static_cast<std::uint32_t>(samples.size()), 4);
        file += samples;
        return Bytes(file.begin(), file.end());
    };
    // Eight bytes are four samples of 16 bits, so two frames of two channels. The length is given
    // because of the zeros.
    const std::string_view samples("\1\0\2\0\3\0\4\0", 8);
    const auto clip = Clip::decode(wav(1, 2, 24000, 16, samples));
    ASSERT_TRUE(clip) << clip.error();
    EXPECT_THAT((*clip)->samples, testing::ElementsAre(1, 2, 3, 4));
    EXPECT_EQ((*clip)->frames, 2);
    EXPECT_EQ((*clip)->rate, 24000);

    Bytes cut = wav(1, 1, 48000, 16, samples);
    // Four of the eight sample bytes are left, which is two frames of one channel.
    cut.resize(cut.size() - 4);  // shorter than it says
    EXPECT_EQ((*Clip::decode(cut))->frames, 2);
    // In turn: 8 bits, a kind other than 1, no channels, three channels, a rate of 5, no samples,
    // an empty file, and an Ogg file that stops after its first bytes.
    for (const Bytes& bad : {wav(1, 1, 48000, 8, samples), wav(3, 1, 48000, 16, samples), wav(1, 0, 48000, 16, samples),
                             wav(1, 3, 48000, 16, samples), wav(1, 1, 5, 16, samples), wav(1, 1, 48000, 16, ""),
                             Bytes{}, Bytes{'O', 'g', 'g', 'S', 0}})
        EXPECT_FALSE(Clip::decode(bad));
}

// Half a second of 480 Hz each.
Result<ClipRef> recording(const std::string& name) {
    // The path is relative, so the tests must run from the folder that holds tests. A missing file
    // reads as empty, which decode() refuses.
    std::ifstream file("tests/fixtures/sound/" + name, std::ios::binary);
    return Clip::decode(Bytes(std::istreambuf_iterator<char>(file), {}));
}

TEST_F(Listening, PlaysOneChannelOnBothSides) {
    // One clip is decoded while it plays and the other beforehand; both must sound alike.
    const ClipRef packed = *recording("mono.ogg"), ready = unpack(packed);
    EXPECT_TRUE(ready->packed.empty());
    for (const ClipRef& clip : {packed, ready}) {
        Voice voice(sound);
        voice.play(clip);
        EXPECT_NEAR(level(listen(0.4)), 0.5, 0.02);
        for (std::size_t i = 0; i < heard.size(); i += 2) ASSERT_EQ(heard[i], heard[i + 1]) << i;
    }
}

TEST_F(Listening, PlaysPackedSongsWhileTheyAreDecoded) {
    // The encoder of the second adds silence before and after.
    for (const auto& [name, frames] : {std::pair("tone.ogg", 24000), {"tone.mp3", 22 * 1152}}) {
        const auto clip = recording(name);
        ASSERT_TRUE(clip) << name << clip.error();
        // An MP3 frame holds 1152 samples, so the second file has 25344 instead of 24000.
        EXPECT_EQ((*clip)->frames, frames) << name;
        EXPECT_EQ((*clip)->rate, 48000) << name;
        Voice voice(sound);
        voice.play(*clip, {.from = 0.1, .loop = true, .loop_from = 0.25});
        const std::vector<float> before = listen(0.3);
        EXPECT_NEAR(pitch(before), 480, 4) << name;
        EXPECT_NEAR(level(before), 0.5, 0.02) << name;
        // Long enough to go round the loop from 0.25 s to the end several times. The tone's own
        // largest step is about 0.031.
        EXPECT_LT(largest_step(listen(1.2), before.back()), 0.04) << name;
        voice.seek(0.4);
        EXPECT_NEAR(level(listen(0.05)), 0.5, 0.03) << name;
        voice.play(*clip, {.from = 0.4});
        listen(0.2);
        EXPECT_FALSE(voice.playing()) << name;

        Bytes cut((*clip)->packed.begin(), (*clip)->packed.begin() + std::ssize((*clip)->packed) * 3 / 4);
        // Whether a cut file is accepted is left open, but a voice that plays one must still come
        // to its end.
        if (const auto part = Clip::decode(cut)) {  // what there is of it, and then silence
            voice.play(*part);
            listen(1);
            EXPECT_FALSE(voice.playing()) << name;
        }
        // The first 600 bytes stay whole, so that the damage falls on what comes after the start
        // of the file.
        for (std::size_t at = 600; at < cut.size(); at += 97) cut[at] ^= 0x55;
        if (const auto damaged = Clip::decode(cut)) {
            voice.play(*damaged);
            listen(1);
            EXPECT_FALSE(voice.playing()) << name;
        }
    }
}

TEST_F(Listening, PlaysWhatComesPieceByPiece) {
    const auto feed = std::make_shared<Feed>(4800);
    Voice voice(sound);
    voice.play(Clip::live(feed));
    // An empty feed is heard as silence and does not end the voice.
    EXPECT_EQ(listen(0.1).back(), 0);
    std::vector<float> tone;
    for (int i = 0; i < 4800; ++i)
        for (int side = 0; side < 2; ++side) tone.push_back(0.5f * std::sin(float(i) * float(std::numbers::pi) / 50));
    for (int round = 0; round < 5; ++round) {
        // Counts frames, not numbers: 4800 frames are 9600 floats. Listening for 0.1 s then uses
        // up just these 4800, which makes room for the next round.
        EXPECT_EQ(feed->give(tone.data(), 4800), 4800);
        EXPECT_EQ(feed->give(tone.data(), 4800), 0) << "it is full";
        EXPECT_NEAR(level(listen(0.1)), 0.5, 0.02);
    }
    listen(0.1);
    EXPECT_EQ(listen(0.1).back(), 0);
    EXPECT_TRUE(voice.playing());
}

}  // namespace engine
