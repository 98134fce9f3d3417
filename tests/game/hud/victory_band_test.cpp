#include "game/hud/victory_band.h"

#include "game/items/card_tile.h"
#include "game/ui/interface.h"
#include "tests/support/feature_test.h"

namespace game {
namespace {

struct VictoryBandTest : FeatureTest {
    VictoryBandTest() {
        band.lay_out(HudSpace::of(game.services().display, interface->theme));
        own(3);
    }
    void pass(double seconds) {
        for (; seconds > 0.001; seconds -= 0.1) band.update(moment(0.1), threatened);
        game.player.frame();
    }
    void own(int potions) {
        band.take({.items = {{.id = "a", .kind = "hp_potion", .record = {{"quantity", potions}}}}});
    }
    std::size_t cards() {
        std::size_t count = 0;
        game.services().ui.root().each([&](engine::Control& control) {
            if (dynamic_cast<CardTile*>(&control) && control.shown()) ++count;
        });
        return count;
    }

    bool threatened = false;
    std::unique_ptr<Interface> interface = *Interface::open(game.services());
    const ItemParts items{.catalog = *ItemCatalog::load(package),
                          .cards = *CardPolicy::load(package),
                          .painter = *CardStyle::load(package)};
    VictoryBand band{game.services().ui, interface->theme, items};
};

TEST_F(VictoryBandTest, EachIsToldForAsLongAsItTakesToReadOnceNothingLiesOverTheWorld) {
    occupied = true;
    band.tell({"Spotless", "Cleared!"});
    band.tell({"Thank you", "The water bill"});
    pass(12);
    EXPECT_FALSE(game.player.sees("Spotless"));
    occupied = false;
    pass(2.4);
    EXPECT_TRUE(game.player.sees("Spotless\nCleared!"));
    pass(0.4);
    EXPECT_TRUE(game.player.sees("Thank you\nThe water bill"));
    pass(2.6);
    EXPECT_FALSE(game.player.sees("Thank you"));
}

TEST_F(VictoryBandTest, WaitsForAFightButNotForever) {
    threatened = true;
    band.tell({"Thank you", ""});
    pass(9);
    EXPECT_FALSE(game.player.sees("Thank you"));
    pass(1.5);
    EXPECT_TRUE(game.player.sees("Thank you"));
}

TEST_F(VictoryBandTest, ALevelSharesTheBandOfWhatItCameWith) {
    const Victory errand{"Thank you", "Sticky business"}, level{"Level 2", "Harder.", false};
    for (const bool level_first : {true, false}) {
        band.tell(level_first ? level : errand);
        pass(level_first ? 0 : 1.5);
        band.tell(level_first ? errand : level);
        pass(1.2);
        EXPECT_TRUE(game.player.sees("Thank you\nSticky business\nLevel 2 · Harder.")) << level_first;
        pass(1.6);
        EXPECT_TRUE(game.player.sees("Level 2")) << "a second line takes a second more";
        pass(0.9);
        EXPECT_FALSE(game.player.sees("Level 2")) << level_first;
    }
}

TEST_F(VictoryBandTest, ShowsWhatCameIntoTheBagAboutThen) {
    own(4);
    pass(4);  // long ago
    band.tell({"Thank you", ""});
    pass(0.5);
    EXPECT_EQ(cards(), 0u);
    own(6);
    pass(0.5);
    EXPECT_EQ(cards(), 1u);
}

TEST_F(VictoryBandTest, ShowsAlsoWhatCameWithTheLevelBefore) {
    band.tell({"Level 2", "Harder.", false});
    pass(0.3);
    own(6);
    pass(0.3);
    band.tell({"Thank you", ""});
    pass(1);
    EXPECT_EQ(cards(), 1u);
}

}  // namespace
}  // namespace game
