#include "game/entry/loading_tips.h"
#include "game/entry/login_gallery.h"
#include "game/entry/sign_in_policy.h"
#include "tests/support/headless_game.h"

namespace game {
namespace {

struct GalleryTest : testing::Test {
    // Decoding takes as long as it takes; a picture that never comes ends the test by its time limit.
    static void update_until(LoginGallery& gallery, std::string_view key) {
        while (gallery.scene_key() != key) {
            gallery.update(0.1);
            std::this_thread::yield();
        }
    }
    test::HeadlessGame game;
    engine::Layer& layer = game.services().ui.add<engine::Layer>(0);
};

TEST_F(GalleryTest, GoesRoundAndToWhereItIsSent) {
    const std::string art = "ports/login-art-regeneration-v2/";
    auto& gallery = layer.add<LoginGallery>(game.package, art, "party-dungeon");
    update_until(gallery, "breakfast");
    gallery.transition_to_scene("carnival");
    update_until(gallery, "carnival");
    gallery.transition_to_scene("nowhere");
    update_until(gallery, "breakfast");
}

TEST_F(GalleryTest, KeepsItsPictureWhileTheNextIsMissing) {
    engine::MemoryPackage package;
    package.files["classroom-v1.png.bin"] = engine::encode_png(engine::Image(4, 3));
    auto& gallery = layer.add<LoginGallery>(package, "", "classroom");
    for (int i = 0; i < 1000; ++i) gallery.update(0.1);
    EXPECT_EQ(gallery.scene_key(), "classroom");
    game.player.frame();
}

TEST(LoadingTipsTest, ShowsOneAfterTheOther) {
    test::HeadlessGame game;
    auto& tips = game.services().ui.add<engine::Layer>(0).add<LoadingTips>("Loading Brackenfold…", 19);
    EXPECT_TRUE(game.player.sees("For fewer rendered pixels"));
    tips.update(15);  // one at most, and a second of the next has passed
    EXPECT_TRUE(game.player.sees("Move with WASD"));
    tips.update(5.9);
    EXPECT_TRUE(game.player.sees("Move with WASD"));
    tips.update(0.2);
    EXPECT_TRUE(game.player.sees("Drag the turn strip"));
}

TEST(SignInPolicyTest, KnowsAnEmailAddress) {
    std::string too_long(250, 'a');
    too_long.append("@b.cd");
    const std::pair<std::string, bool> cases[] = {
        {" mira@meadow.example ", true},
        {"m@a..b", true},
        {"m@a.b", true},
        {"mira@meadow", false},
        {"mira@.example", false},
        {"mira@meadow.", false},
        {"mi ra@meadow.ex", false},
        {"@meadow.example", false},
        {"a@b@c.d", false},
        {"", false},
        {too_long, false},
    };
    for (const auto& [text, valid] : cases) EXPECT_EQ(is_email_address(text), valid) << text;
}

}  // namespace
}  // namespace game
