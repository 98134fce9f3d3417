#include "engine/files/pack.h"
#include "game/entry/loading_tips.h"
#include "game/entry/login_gallery.h"
#include "game/entry/sign_in_policy.h"
#include "game/ui/interface.h"
#include "tests/support/headless_game.h"

namespace game {
namespace {

struct GalleryTest : testing::Test {
    static std::string_view after(LoginGallery& gallery, double seconds) {
        for (; seconds > 0; seconds -= 0.1) gallery.update(0.1);
        return gallery.scene_key();
    }
    test::HeadlessGame game;
    engine::Layer& layer = game.services().ui.add<engine::Layer>(0);
};

TEST_F(GalleryTest, GoesRoundAndToWhereItIsSent) {
    const std::string art = "ports/login-art-regeneration-v2/";
    auto& gallery = layer.add<LoginGallery>(game.package, art, "party-dungeon");
    EXPECT_EQ(after(gallery, 14.8), "party-dungeon");
    EXPECT_EQ(after(gallery, 0.5), "breakfast");
    gallery.transition_to_scene("carnival");
    EXPECT_EQ(after(gallery, 3.2), "carnival");
    gallery.transition_to_scene("nowhere");
    EXPECT_EQ(after(gallery, 3.2), "breakfast");
}

TEST_F(GalleryTest, KeepsItsPictureWhileTheNextIsMissing) {
    engine::MemoryPackage package;
    package.files["classroom-v1.png.bin"] = engine::encode_png(engine::Image(4, 3));
    auto& gallery = layer.add<LoginGallery>(package, "", "classroom");
    EXPECT_EQ(after(gallery, 100), "classroom");
    game.player.frame();
}

TEST_F(GalleryTest, ShowsItsFirstPictureAsSoonAsItHasCome) {
    const std::string file = "classroom-v1.png.bin";
    engine::Image white(4, 3);
    std::fill_n(white.at(0, 0), 4 * 4 * 3, std::uint8_t{255});
    engine::MemoryPackage shipped;
    shipped.files[file] = engine::encode_png(white);
    const auto package = *engine::PackedPackage::open(*engine::pack_files(shipped, {}, {{file, "classroom"}}));
    auto& gallery = layer.add<LoginGallery>(*package, "", "classroom");
    const auto brightness = [&] {
        gallery.update(0.1);
        game.player.frame();
        return int(*game.player.picture().at(8, 8));
    };
    EXPECT_LT(brightness(), 50);
    EXPECT_EQ(package->take_orders(), std::vector<std::string>{"classroom"}) << "and no other";
    ASSERT_TRUE(package->add(*engine::pack_files(shipped, {file})));
    EXPECT_GT(brightness(), 200);
}

TEST(LoadingTipsTest, ShowsOneAfterTheOther) {
    test::HeadlessGame game;
    const auto interface = *Interface::open(game.services());
    auto& tips =
        game.services().ui.add<engine::Layer>(0).add<LoadingTips>("Loading Brackenfold…", 19, interface->theme);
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
