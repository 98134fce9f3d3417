#include <gmock/gmock.h>

#include "game/ui/information_viewer.h"
#include "tests/support/headless_game.h"

namespace game {
namespace {

struct InformationTest : testing::Test {
    test::HeadlessGame game;
    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    InformationViewer viewer{game.services(), *interface, *Information::load(game.package)};
    std::vector<std::string>& opened = game.host->opened_links;
};

TEST_F(InformationTest, ShowsADocumentAndItsNeighbours) {
    viewer.open("no such document");
    EXPECT_FALSE(game.player.sees("Close"));
    viewer.open("support");
    game.player.frame();
    EXPECT_TRUE(game.player.sees("Something isn't right?"));
    game.player.click("Your data");
    EXPECT_TRUE(game.player.sees("What we know about you"));
    EXPECT_FALSE(game.player.sees("Project website")) << "only what a document offers";
    game.player.tap(engine::Key::escape);
    game.player.frame();
    EXPECT_FALSE(game.player.sees("What we know about you"));

    viewer.close();  // with all that it consists of
    game.player.frame();
    viewer.open("support");
    game.player.wait(1);  // a key that follows at once on another answers nothing
    game.player.tap(engine::Key::enter);
    game.player.frame();
    EXPECT_FALSE(game.player.sees("Something isn't right?")) << "one key closes it";
}

TEST_F(InformationTest, SaysWhetherALinkWasOpened) {
    viewer.open("support");
    game.player.click("Write to us");
    ASSERT_EQ(opened.size(), 1u);
    EXPECT_THAT(opened[0], testing::StartsWith("mailto:"));
    EXPECT_TRUE(game.player.sees("Opened your email app. Review and send the draft yourself."));

    game.host->opens_links = false;
    game.player.click("Project website");
    EXPECT_TRUE(
        game.player.sees("Could not open an app. Contact " + viewer.information().support_address + " directly."));
    EXPECT_THAT(viewer.information().support_address, testing::HasSubstr("@"));
}

TEST_F(InformationTest, RefusesADocumentThatIsNotThePinnedOne) {
    const auto folder = std::filesystem::temp_directory_path() / "brackenfold-changed-document";
    const auto file = folder / "ports/public-information-v1/about-v1.json";
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << R"({"schema": "brackenfold.public-document.v1", "id": "about"})";
    const auto changed = Information::load(engine::FolderPackage({folder, BAKED_DATA, "data"}));
    std::filesystem::remove_all(folder);
    ASSERT_FALSE(changed);
    EXPECT_THAT(changed.error(), testing::HasSubstr("is not the pinned document"));
}

}  // namespace
}  // namespace game
