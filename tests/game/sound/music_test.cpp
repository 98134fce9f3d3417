/*
 * Checks the music that belongs to a context, from a catalog that the fixture ships before a test
 * builds a player on it. Two tracks serve four contexts with their own gains, so the loudest
 * sample tells which context is heard. The waits are measured against fades of 0.2 s and tracks of
 * 0.5 and 2 s.
 */
#include "game/sound/music_player.h"
#include "tests/game/sound/shipped_sounds.h"

namespace game {
namespace {

struct MusicTest : ShippedSounds {
    MusicTest() {
        Json tracks = Json::object();
        for (const char* name : {"calm", "first"}) {
            ship(name, wav(name == std::string_view("calm") ? 0.5 : 2));
            tracks[name] = {{"local", name}, {"sha256", digest(name)}};
        }
        // -6.02 dB halves the wave, -20 dB leaves a tenth and 0 dB leaves it whole.
        const Json contexts = {{"start", {{"track", "calm"}, {"gainDb", -6.02}}},
                               {"beside", {{"track", "calm"}, {"gainDb", -6.02}}},
                               {"meadow", {{"track", "first"}, {"gainDb", -20}}},
                               {"farewell", {{"track", "first"}, {"gainDb", 0}, {"loop", false}}}};
        ship("ports/music-store-v1/catalog-v1.json", engine::write_json({{"tracks", tracks},
                                                                         {"contexts", contexts},
                                                                         {"preferencePath", "music.cfg"},
                                                                         {"fadeInSeconds", 0.2},
                                                                         {"fadeOutSeconds", 0.2}}));
        EXPECT_TRUE(preferences.set({.master_volume = 1, .music_volume = 1}));
    }

    Preferences preferences{machine.user_files};
    const double full = 8000 / 32768.0;
};

TEST_F(MusicTest, EachPlaceHasItsOwnAndFadesIntoTheNext) {
    MusicPlayer music(services, preferences);
    music.set_context("start");
    // Rising evenly, the wave would after 0.03 of 0.2 s be at 0.15 of a half, 0.075 of full; the
    // bound of 0.02 wants a softer start.
    EXPECT_LT(level(0.03), full / 50);
    player.wait(0.3);
    for (int i = 0; i < 4; ++i) {
        EXPECT_NEAR(level(0.3), full / 2, 0.005) << "a single piece is a loop";
        music.set_context("start");
    }
    music.set_context("meadow");
    player.wait(0.3);
    for (int i = 0; i < 3; ++i) {
        EXPECT_NEAR(level(0.5), full / 10, 0.005);
        player.wait(1.5);
    }
    music.set_context("nowhere");
    player.wait(0.3);
    EXPECT_EQ(level(), 0);
}

TEST_F(MusicTest, GoesOnWhereTwoPlacesShareIt) {
    MusicPlayer music(services, preferences);
    music.set_context("start");
    player.wait(0.3);
    music.set_context("beside");
    // Same track and same gain: the level stays at a half at once, with no new fade.
    EXPECT_NEAR(level(0.1), full / 2, 0.005);
    music.set_context("farewell");
    player.wait(0.5);
    EXPECT_NEAR(level(1), full, 0.005);
    // 0.5, 1 and 0.6 s make 2.1 s, just past the end of the 2 s track that doesn't loop.
    player.wait(0.6);
    EXPECT_EQ(level(), 0) << "it has an end";
}

TEST_F(MusicTest, FollowsTheVolumesAndItsOwnMute) {
    MusicPlayer music(services, preferences);
    music.set_context("start");
    player.wait(0.5);
    ASSERT_TRUE(preferences.set({.master_volume = 0.5, .music_volume = 0.5}));
    player.wait(0.05);
    // Half for the gain, half for the master and half for the music make an eighth.
    EXPECT_NEAR(level(0.2), full / 8, 0.005);
    music.mute.set(true);
    player.wait(0.05);
    EXPECT_EQ(level(), 0);
    EXPECT_TRUE(MusicPlayer(services, preferences).mute.on()) << "after a restart";
}

}  // namespace
}  // namespace game
