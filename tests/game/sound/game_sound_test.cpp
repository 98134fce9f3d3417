/*
 * Builds a game sound on a small catalog of cues and checks which calls get a voice, how loud they
 * are and what is printed when a file is bad. The fixture ships files and policy first, sets the
 * volumes and then builds the sound. The tests ask for cues, let the player run, and judge by the
 * loudest sample or by the event log, where refused calls leave no entry.
 */
#include "game/sound/game_sound.h"

#include "engine/base/output.h"
#include "tests/game/sound/shipped_sounds.h"

namespace game {
namespace {

using testing::ElementsAre;

struct GameSoundTest : ShippedSounds {
    GameSoundTest() {
        for (const char* path : {"a", "b", "c"}) ship(path, wav(0.3));
        const Json cues = {{"step", cue({"a"})},
                           {"blow", cue({"a", "b"}, 1)},
                           {"hit", cue({"b"}, 2, 100)},
                           {"lost", cue({"a", "none"})},
                           {"bed", cue({"c"})}};
        const Json playback = {{"maxVoices", 2}, {"cacheCues", 3}, {"maxDistance", 20}, {"masterGain", 1}};
        ship("ports/soundscape-v1/policy-v4.json", engine::write_json({{"cues", cues}, {"playback", playback}}));
        set({.master_volume = 1, .effects_volume = 1});
        sound.emplace(services, preferences);
    }
    Json cue(const std::vector<std::string>& paths, int priority = 0, int interval = 0) {
        Json variants = Json::array();
        // The digest is taken as the package stands now; a file shipped later under the same path
        // no longer matches it.
        for (const std::string& path : paths) variants.push_back({{"path", path}, {"sha256", digest(path)}});
        return {{"variants", variants}, {"gain", 1}, {"priority", priority}, {"minIntervalMs", interval}};
    }
    // ASSERT_TRUE needs a function that returns void, so it can't stand in the constructor itself.
    void set(const Preferences::Values& values) { ASSERT_TRUE(preferences.set(values)); }
    std::vector<std::string_view> played() const {
        std::vector<std::string_view> cues;
        for (const GameSound::Event& event : sound->event_log()) cues.push_back(event.cue);
        return cues;
    }

    Preferences preferences{machine.user_files};
    // Optional, because the policy has to be shipped before this is built; declared after the
    // preferences, so it is destroyed before them.
    std::optional<GameSound> sound;
};

TEST_F(GameSoundTest, WhatMattersMoreTakesTheOldestVoiceOfWhatMattersLess) {
    EXPECT_TRUE(sound->play_action("step"));
    player.wait(0.02);
    EXPECT_TRUE(sound->play_action("blow"));
    EXPECT_FALSE(sound->play_action("step")) << "no voice of its own rank is taken";
    // Both voices are busy. The hit of rank 2 takes the step's, of rank 0, and the blow of rank 1
    // plays on.
    EXPECT_TRUE(sound->play_action("hit"));
    EXPECT_FALSE(sound->play_action("hit")) << "too soon";
    player.wait(0.12);
    // The interval of 100 ms is over, and the blow is now the one of lower rank. Afterwards both
    // voices have hits, so a blow finds nothing below it.
    EXPECT_TRUE(sound->play_action("hit")) << "from the blow";
    EXPECT_FALSE(sound->play_action("blow"));
    EXPECT_FALSE(sound->play_action("nothing like it"));
    EXPECT_THAT(played(), ElementsAre("step", "blow", "hit", "hit"));
    player.wait(0.5);
    EXPECT_EQ(level(), 0);
}

TEST_F(GameSoundTest, ACrowdLeavesThePlayerAVoice) {
    const auto around = [this](const char* cue) { return sound->play_action(cue, 1, 1, GameSound::By::others); };
    EXPECT_TRUE(around("hit"));
    // One of the two voices is still free, but others don't get the last one.
    EXPECT_FALSE(around("blow"));
    EXPECT_TRUE(sound->play_action("hit")) << "also just after another's";
    EXPECT_THAT(played(), ElementsAre("hit", "hit"));
}

TEST_F(GameSoundTest, DistanceAndPreferencesSetTheLevel) {
    const auto heard = [this](double distance) {
        const bool plays = sound->play_action("step", distance);
        const double loud = level(0.1);
        player.wait(0.4);
        return plays ? loud : -1;
    };
    const double full = heard(0);
    EXPECT_NEAR(full, 8000 / 32768.0, 0.04);  // a little more where it is played at another speed
    // Halfway to a maxDistance of 20 the level is 0.5 to the power of 1.5, or 0.3536. At the limit
    // itself 0.03 is left, and beyond it the cue is refused.
    EXPECT_NEAR(heard(10) / full, 0.3536, 0.01);
    EXPECT_NEAR(heard(20) / full, 0.03, 0.002);
    for (const double nowhere : {20.1, -1.0, std::nan("")}) EXPECT_EQ(heard(nowhere), -1) << nowhere;

    set({.master_volume = 0.5, .effects_volume = 0.5});
    EXPECT_NEAR(heard(0) / full, 0.25, 0.01);
    EXPECT_TRUE(sound->play_action("step"));
    set({.master_volume = 0.5, .effects_volume = 0});
    player.wait(0.02);
    EXPECT_EQ(level(), 0);
    EXPECT_EQ(heard(0), -1);
}

TEST_F(GameSoundTest, ABedGoesOnUntilAnotherIsAskedFor) {
    sound->ambience("bed");
    player.wait(1.5);
    for (int i = 0; i < 5; ++i) {
        // The file lasts 0.3 s, so a level that holds through five rounds of 0.2 s shows that it
        // loops and that asking again doesn't disturb it.
        EXPECT_NEAR(level(0.2), 0.7 * 8000 / 32768.0, 0.01);
        sound->ambience("bed");
    }
    set({.muted = true});
    sound->ambience("bed");
    set({.master_volume = 1, .effects_volume = 1});
    player.wait(0.02);
    // Asking while muted left no bed behind, so unmuting alone brings none back.
    EXPECT_EQ(level(), 0);
    sound->ambience("bed");  // as it is told in every frame
    player.wait(1);
    EXPECT_GT(level(), 0.1);
    sound->ambience("");
    player.wait(1);
    EXPECT_EQ(level(), 0);
}

TEST_F(GameSoundTest, ABedHasItsOwnSpeedWhateverTheLastOneHad) {
    const auto turns = [this] {  // of the wave, in a tenth of a second
        std::vector<float> heard;
        machine.speaker.record_into(&heard);
        player.wait(0.1);
        machine.speaker.record_into(nullptr);
        int count = 0;
        // The samples of two channels alternate, so i - 2 is the one before on the same channel.
        for (std::size_t i = 2; i < heard.size(); i += 2) count += heard[i - 2] < 0 && heard[i] >= 0;
        return count;
    };
    sound->ambience("bed");
    sound->set_ambience_speed(1.5);
    player.wait(1);
    // The wave takes 96 samples at 48000 a second, which is 500 Hz: 50 turns in 0.1 s, and 75 at
    // speed 1.5.
    EXPECT_NEAR(turns(), 75, 1);
    sound->ambience("step");
    player.wait(1);
    EXPECT_NEAR(turns(), 50, 1);
}

TEST_F(GameSoundTest, ADamagedFileIsSilentAndToldOnce) {
    ship("b", wav(0.2));  // another one than its catalog knows
    std::vector<std::string> lines;
    const engine::Connection listening =
        engine::printed().connect([&](std::string_view line) { lines.emplace_back(line); });
    // One bad variant of two silences the whole cue, though "a" is intact.
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(sound->play_action("blow"));
    EXPECT_THAT(lines, ElementsAre("No sound for \"blow\": b: not the file that was shipped"));
    EXPECT_FALSE(sound->play_action("lost"));
    ship("none", wav(0.1));  // arrives later
    EXPECT_FALSE(sound->play_action("lost"));
    EXPECT_TRUE(sound->play_action("step"));
}

}  // namespace
}  // namespace game
