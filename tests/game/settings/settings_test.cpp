// What the player chose is there again at the next start, and a damaged file harms nobody.
#include <gtest/gtest.h>

#include "game/settings/camera_distance.h"
#include "game/settings/preferences.h"
#include "game/settings/render_quality.h"
#include "game/settings/scenery_switches.h"
#include "game/settings/settings_dialog.h"
#include "tests/support/headless_game.h"

namespace game {
namespace {

struct SettingsTest : testing::Test, test::Machine {
    void save(const char* file, std::string_view text) { ASSERT_TRUE(user_files.write(file, engine::as_bytes(text))); }
};

TEST_F(SettingsTest, TheCameraKeepsItsDistance) {
    CameraDistance::Definition definition{.presets = {{"near", "Near", 3}, {"far", "Far", 0.5}},
                                          .initial = "near",
                                          .least = 0.6,
                                          .most = 2,
                                          .storage = "camera.json"};
    CameraDistance distance(definition, user_files);
    EXPECT_EQ(distance.zoom(), 2);
    distance.choose(1);
    EXPECT_EQ(CameraDistance(definition, user_files).zoom(), 0.6);

    for (const char* foreign : {R"({"schema": "another", "preset": "far"})", R"({"preset": "far"})", "[]", "{",
                                R"({"schema": "brackenfold.camera-preference.v1", "preset": "moon"})"}) {
        save("camera.json", foreign);
        EXPECT_EQ(CameraDistance(definition, user_files).selected(), 0) << foreign;
    }
    definition.initial = "nowhere";
    EXPECT_EQ(CameraDistance(definition, user_files).zoom(), 2);
}

TEST_F(SettingsTest, FewerPixelsAreDrawnAsChosenOrWhereThereAreMany) {
    engine::Display display;
    const auto at = [&](int width, int height) {
        display.set_screen({.width = width, .height = height});
        return display.detail();
    };
    RenderQuality quality(display, user_files);
    EXPECT_EQ(at(1280, 720), 1);
    EXPECT_NEAR(at(1920, 1080), 2.0 / 3, 1e-9);  // so that a pixel of the art is two, not two and a quarter
    EXPECT_NEAR(at(2560, 1440), 0.75, 1e-9);
    quality.choose(3);
    EXPECT_EQ(at(1280, 720), 0.5);
    engine::Display next;
    EXPECT_EQ(RenderQuality(next, user_files).selected(), 3);
    EXPECT_EQ(next.detail(), 0.5);
    save("render-quality-v1.cfg", R"({"display": {"quality": "60"}})");
    EXPECT_EQ(RenderQuality(next, user_files).selected(), 0);
}

TEST_F(SettingsTest, OnlyAClearNoSwitchesSceneryOff) {
    EXPECT_TRUE(sky_wanted(user_files));
    for (const auto& [file, wanted] :
         {std::pair(R"({"enabled": false})", false), std::pair(R"({"enabled": 0})", true), std::pair(R"({})", true),
          std::pair(R"([false])", true), std::pair("no", true)}) {
        save("sky-quality-v1.json", file), save("grass-quality-v1.json", file);
        EXPECT_EQ(sky_wanted(user_files), wanted) << file;
        EXPECT_EQ(grass_wanted(user_files), wanted) << file;
    }
}

TEST_F(SettingsTest, PreferencesAreSavedWithEveryChange) {
    Preferences preferences(user_files);
    Preferences::Values wish = preferences.values();
    wish.music_volume = 0.25;
    wish.muted = true;
    int told = 0;
    const auto heard = preferences.changed.connect([&](const auto& values) { told += values == wish; });
    ASSERT_TRUE(preferences.set(wish));
    EXPECT_EQ(told, 1);
    EXPECT_EQ(Preferences(user_files).values(), wish);

    user_files.full = true;
    wish.muted = false;
    EXPECT_FALSE(preferences.set(wish));
    EXPECT_FALSE(preferences.values().muted);
    EXPECT_TRUE(Preferences(user_files).values().muted);
}

TEST_F(SettingsTest, PreferencesTakeWhatMakesSense) {
    const struct {
        const char* file;
        Preferences::Values values;
    } cases[] = {
        {R"({"resolution": "1080p"})", {.resolution = "1080"}},
        {R"({"resolution": "4k", "master_volume": 1.7, "music_volume": "loud"})", {.master_volume = 1}},
        {R"({"muted_palette": false})", {.render_mode = "toon"}},
        {R"({"muted_palette": false, "render_mode": 3})", {}},
        {R"({"render_mode": "ink"})", {.render_mode = "ink"}},
        {"[1]", {}},
        {"no document", {}},
    };
    for (const auto& [file, values] : cases) {
        save("dor119-preferences-v2.json", file);
        EXPECT_EQ(Preferences(user_files).values(), values) << file;
    }
}

TEST_F(SettingsTest, TheDialogSavesEachChangeAndSaysWhenItCant) {
    test::HeadlessScreen game(*this);
    const auto interface = *Interface::open(game.services());
    Preferences preferences(user_files);
    SettingsDialog dialog(game.services().ui, *interface, preferences);
    dialog.open();
    game.player.frame();
    EXPECT_TRUE(game.player.sees("60%"));
    game.player.click("Music volume");  // in the middle
    EXPECT_TRUE(game.player.sees("50%"));
    game.player.click("Mute all sound");
    EXPECT_EQ(Preferences(user_files).values(), (Preferences::Values{.music_volume = 0.5, .muted = true}));

    user_files.full = true;
    game.player.click("Restore defaults");
    EXPECT_TRUE(game.player.sees("Unable to save preferences on this device."));
    EXPECT_TRUE(game.player.sees("60%"));

    user_files.full = false;
    game.player.click("Music volume");
    EXPECT_FALSE(game.player.sees("Unable to save"));
}

}  // namespace
}  // namespace game
