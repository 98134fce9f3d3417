// The menu shows what can be opened, and to game masters what only they may.
#include "game/ui/side_menu.h"

#include "tests/support/headless_game.h"

namespace game {
namespace {

// The constructor's body runs after all members are built, including those declared below it, so
// it can already add entries to the menu. Each handler notes its own id, which makes opened a
// record of what was called and in which order.
struct SideMenuTest : testing::Test, test::HeadlessGame {
    SideMenuTest() {
        for (const int id : {1, 992, 991}) menu.entries().add(id, [this, id] { opened.push_back(id); });
        menu.entries().add(12345, [] {});  // on no page
    }
    // Toggles, so it opens only a menu that is closed; the tests close it before they call this
    // again.
    void open() {
        menu.toggle();
        player.frame();
    }

    std::unique_ptr<Interface> interface = *Interface::open(services());
    bool game_master = false;
    std::vector<int> opened;
    // The role is passed as a function that reads game_master whenever it is called, so a test can
    // change it while the menu is open.
    SideMenu menu{services().ui, *interface, *SideMenu::Policy::load(package), [this] { return game_master; }};
};

TEST_F(SideMenuTest, AnEntryShowsWithWhatItOpensAndClosesTheMenu) {
    open();
    EXPECT_TRUE(player.sees("Controls"));
    EXPECT_FALSE(player.sees("Radio"));
    EXPECT_FALSE(player.sees("GM tools"));
    player.click("Log out");
    EXPECT_FALSE(player.sees("MENU"));
    EXPECT_EQ(opened, std::vector{992});
    open();
    // A click beside the entries closes the menu as well, and so does escape below.
    player.click(engine::Vec2{20, 20});
    EXPECT_FALSE(player.sees("MENU"));
    open();
    player.tap(engine::Key::escape);
    EXPECT_FALSE(player.sees("MENU"));
}

TEST_F(SideMenuTest, WhoIsNoGameMasterAnyMoreOpensNothingOfTheirs) {
    game_master = true;
    open();
    player.click("GM tools");
    EXPECT_FALSE(player.sees("Log out"));
    // The role is lost between opening the page and clicking on it. The click still closes the
    // menu, but no handler runs.
    game_master = false;
    player.click("Item Lookup");
    EXPECT_FALSE(player.sees("MENU"));
    EXPECT_TRUE(opened.empty());
}

TEST_F(SideMenuTest, ItFitsEveryScreen) {
    for (const engine::Screen& screen :
         {engine::Screen{.width = 1170, .height = 2532, .dots_per_inch = 460, .touch = true},
          engine::Screen{.width = 2532, .height = 1170, .dots_per_inch = 460, .touch = true},
          engine::Screen{.width = 1280, .height = 720}}) {
        player.set_screen(screen);
        open();
        const engine::Rect panel = services().ui.top_window()->global_rect();
        const engine::Vec2 view = services().display.size();
        EXPECT_TRUE(panel.x >= 0 && panel.y >= 0 && panel.right() <= view.x && panel.bottom() <= view.y);
        // Clicking proves that the entry can be reached and also closes the menu, which the next
        // toggle needs.
        player.click("Log out");  // in reach
        EXPECT_FALSE(player.sees("MENU"));
    }
}

}  // namespace
}  // namespace game
