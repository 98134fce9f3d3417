#include "game/ui/hud_space.h"

#include "game/ui/interface.h"
#include "tests/support/headless_game.h"

namespace game {
namespace {

using engine::Rect;

// What lies there at all times, by name.
std::map<std::string, Rect> places(const HudSpace& space) {
    const HudSpace::Quick quick = space.quick();
    const engine::Vec2 stick = space.stick_center(), reach(space.stick_radius(), space.stick_radius());
    std::map<std::string, Rect> places{{"plate", space.plate()},
                                       {"first potion", quick.potions[0]},
                                       {"second potion", quick.potions[1]},
                                       {"bag", quick.bag},
                                       {"mount", quick.mount},
                                       {"turn", space.turn_strip()},
                                       {"stick", {stick.x - reach.x, stick.y - reach.y, 2 * reach.x, 2 * reach.y}}};
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 2; ++row) places[fmt::format("cell {} {}", column, row)] = space.cell(column, row);
    return places;
}

TEST(HudSpaceTest, NothingLiesOverAnythingElse) {
    test::HeadlessGame game;
    const auto interface = *Interface::open(game.services());
    for (const engine::Screen& screen : std::vector<engine::Screen>{
             {1280, 720},
             {960, 540},
             {640, 480},
             {1366, 768},
             {1440, 900},
             {3440, 1000},
             {.width = 1080, .height = 2400, .dots_per_inch = 420, .touch = true, .safe_area = {0, 90, 0, 40}},
             {.width = 2400, .height = 1080, .dots_per_inch = 420, .touch = true, .safe_area = {90, 0, 0, 40}},
             {.width = 750, .height = 1334, .dots_per_inch = 326, .touch = true},
             {.width = 1334, .height = 662, .dots_per_inch = 326, .touch = true},
             {.width = 2048, .height = 1536, .dots_per_inch = 264, .touch = true}}) {
        SCOPED_TRACE(fmt::format("{} x {}", screen.width, screen.height));
        game.player.set_screen(screen);
        const HudSpace space = HudSpace::of(game.services().display, interface->theme);
        const auto all = places(space);
        for (auto one = all.begin(); one != all.end(); ++one) {
            const Rect& place = one->second;
            EXPECT_TRUE(place.x >= 0 && place.y >= 0 && place.right() <= space.size.x && place.bottom() <= space.size.y)
                << one->first << " leaves the screen";
            EXPECT_GE(place.height, (screen.touch ? space.finger : 46) - 1e-6) << one->first << " for a finger";
            for (auto other = std::next(one); other != all.end(); ++other)
                EXPECT_TRUE(place.intersection(other->second).empty()) << one->first << " and " << other->first;
        }
        const double drawn = 2 * space.scale * game.services().display.scale();
        const bool small = screen.height < 540;  // there is no room for whole pixels
        EXPECT_NEAR(drawn, small ? drawn : std::round(drawn), 1e-6) << "pixels of the screen to one drawn";
    }
}

// The King's banner and news below it: between plate, friends and map, or lower.
TEST(HudSpaceTest, FriendsAndBannersLeaveEachOtherRoom) {
    test::HeadlessGame game;
    const auto interface = *Interface::open(game.services());
    for (const auto& [width, height] : {std::pair{1280, 720}, {1024, 768}, {800, 720}, {720, 1280}}) {
        game.player.set_screen({.width = width, .height = height});
        HudSpace space = HudSpace::of(game.services().display, interface->theme);
        const Rect map{space.size.x - 186, 20, 160, 200};
        space.map_left = map.x;
        for (const Rect& friends : {Rect(), Rect{space.plate().right() + 12, 24, 154, 120}}) {
            space.friends = friends;
            Rect middle = space.middle();
            middle.height = 120;
            for (const Rect& other : {space.plate(), friends, map})
                EXPECT_TRUE(middle.intersection(other).empty()) << width << " " << friends.width << " " << other.x;
            EXPECT_GE(middle.width, 400) << width;
        }
    }
}

}  // namespace
}  // namespace game
