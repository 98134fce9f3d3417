// What a finger paints, however fast it goes.
#include "game/masters/brush_hand.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace game {
namespace {

struct BrushHandTest : testing::Test {
    const MapCatalog catalog{"view", {"ground-0", "stone"}, {}};
    engine::MemoryUserFiles files;
    engine::ManualClock clock;
    MapDraft draft{catalog, MapDocument(), [] { return true; }, files, clock};
    BrushHand hand{draft};

    BrushHandTest() { hand.brush.asset = "stone"; }
    // Lists the cells whose ground is 1, the index of "stone" in the catalog. Rows are the outer
    // loop, so expected lists are ordered by z first, then x.
    std::vector<std::string> painted() const {
        std::vector<std::string> cells;
        for (int z = 0; z < MapDocument::depth; ++z)
            for (int x = 0; x < MapDocument::width; ++x)
                if (draft.document().ground[MapDocument::cell(x, z)] == 1) cells.push_back(cell_key(x, z));
        return cells;
    }
};

TEST_F(BrushHandTest, LeavesNoGapHoweverFastItGoes) {
    EXPECT_TRUE(hand.press(BrushHand::mouse, {0.5, 0.5}));
    // Joins cell 0:0 to 5:2 with one cell per column: z grows by 2/5 a step, and 0, 0.4, 0.8, 1.2,
    // 1.6, 2 round to 0, 0, 1, 1, 2, 2.
    hand.move({5.9, 2.1});
    EXPECT_THAT(painted(), testing::ElementsAre("0:0", "1:0", "2:1", "3:1", "4:2", "5:2"));
    hand.move({1e12, 2});  // at the horizon
    // Eighteen more than the six before: the stroke ends with the map instead of walking 1e12
    // cells.
    EXPECT_EQ(painted().size(), 24u);
    EXPECT_TRUE(hand.finish_stroke());
    EXPECT_TRUE(draft.undo());
    EXPECT_THAT(painted(), testing::IsEmpty()) << "one press is one step";

    hand.press(BrushHand::mouse, {20.5, 12.5});
    hand.finish_stroke();
    hand.press(BrushHand::mouse, {2.5, 2.5});
    EXPECT_EQ(painted().size(), 2u) << "the next press begins anew";
}

TEST_F(BrushHandTest, OtherFingersDontDisturbIt) {
    EXPECT_TRUE(hand.press(3, {0.5, 0.5}));
    // The second finger is turned away without ending the first one's stroke, and cell 9:9 stays
    // unpainted.
    EXPECT_FALSE(hand.press(4, {9.5, 9.5}));
    EXPECT_TRUE(hand.holds(3));
    EXPECT_FALSE(hand.holds(4));
    EXPECT_THAT(painted(), testing::ElementsAre("0:0"));
}

}  // namespace
}  // namespace game
